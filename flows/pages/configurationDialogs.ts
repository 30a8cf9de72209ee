import type { Locator, Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { configurationRows } from './configurationRows'

/** The form that a row opens, by its title. */
export function editorDialog(page: Page, title: string) {
  const box = page.getByRole('dialog', { name: title, exact: true })
  return {
    box,
    save: box.getByRole('button', { name: en.t266 }),
    cancel: box.getByRole('button', { name: en.t45 }),
    check: (label: string) => box.getByRole('checkbox', { name: label, exact: true }),
    field: (label: string) => box.getByLabel(label, { exact: true }),
    choose: (label: string, option: string) => choose(box, label, option),
  }
}

/** By its title: the name of its device, or of the row that opened it. */
export function subView(page: Page, title: string) {
  const box = page.getByRole('dialog', { name: title, exact: true })
  return {
    box,
    row: configurationRows(page, box).row,
    tab: (name: string) => box.getByRole('tab', { name }),
    close: box.getByRole('button', { name: en.t3236 }),
    choose: (label: string, option: string) => choose(box, label, option),
  }
}

export function stagingDialog(page: Page) {
  const box = page.getByRole('dialog', { name: en.t3791 })
  return {
    box,
    count: box.getByRole('spinbutton', { name: en.t806 }),
    ok: box.getByRole('button', { name: en.t44, exact: true }),
    cancel: box.getByRole('button', { name: en.t45 }),
    /** Of the steps in view, and a few beyond. */
    capacities: box.getByTestId('step-capacity'),
    /** All count from 1, but the steps from 0. */
    button: (step: number, compressor: number, unloader?: number) =>
      box.locator(`[aria-rowindex="${step + 2}"]`).getByRole('button', {
        name: `Compressor ${compressor}${unloader ? `, unloader ${unloader}` : ''}`,
        exact: true,
      }),
  }
}

async function choose(box: Locator, label: string, option: string) {
  await box.getByRole('combobox', { name: label, exact: true }).press('ArrowDown')
  await box.page().getByRole('option', { name: option, exact: true }).click()
}
