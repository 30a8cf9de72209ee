import type { Locator, Page } from 'playwright'
import en from '@/runtime/messages/en.json'

/** The rows of a configuration list, on the page or `within` a dialog. */
export function configurationRows(page: Page, within: Page | Locator = page) {
  const all = within.getByTestId('configuration-row')
  const question = page.getByRole('dialog', { name: en.t214 })
  return {
    /** Only those in view, and a few beyond, are in the page. */
    all,
    /** By its whole label; `nth` tells namesakes apart. */
    row: (label: string, nth = 0) =>
      rowOf(page, all.filter({ has: page.getByText(label, { exact: true }) }).nth(nth)),
    /** What a row asks before a write. */
    question: {
      box: question,
      ok: question.getByRole('button', { name: en.t44 }),
      cancel: question.getByRole('button', { name: en.t45 }),
    },
  }
}

function rowOf(page: Page, line: Locator) {
  /** The box of a text, number or time that is not being edited, or an action's button. */
  const button = line.getByRole('button').first()
  const input = line.locator('input')
  return {
    line,
    button,
    input,
    switch: line.getByTestId('toggle-wrapper'),
    undo: line.getByRole('button', { name: en.t964 }),
    saved: line.getByRole('img', { name: en.t4222 }),
    failed: line.getByRole('img', { name: en.t4223 }),

    /** Leaves the text in the field, unsaved. */
    async fill(text: string) {
      await button.click()
      await input.fill(text)
    },
    /** Types and presses Enter. */
    async enter(text: string) {
      await this.fill(text)
      await input.press('Enter')
    },
    async choose(option: string) {
      await line.getByTestId('configuration-select').click()
      await page.getByRole('option', { name: option, exact: true }).click()
    },
  }
}
