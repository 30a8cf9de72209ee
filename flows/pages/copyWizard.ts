import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { configurationRows } from './configurationRows'
import { quickSetup, wizardWindow } from './wizards'

const STEP_IDS = {
  source: 'source-controller-div',
  settings: 'settings-page-div',
  sourceAlarms: 'source-alarm-page-div',
  sourceGraph: 'source-graph-page-div',
  files: 'file-flow-content',
  parameters: 'parameters-flow-page-div',
  alarms: 'alarms-flow-page-div',
  graph: 'graph-flow-page-div',
  devices: 'device-page-div',
  copy: 'copy-flow-page-div',
}

export type CopyStepName = keyof typeof STEP_IDS

export const COPY_STEPS = Object.keys(STEP_IDS) as CopyStepName[]

export function copyWizard(page: Page) {
  const window = wizardWindow(page)
  const { box } = window
  const { row: line } = configurationRows(page, box)
  const step = (name: CopyStepName) => box.getByTestId(STEP_IDS[name])
  const enabledNext = window.next.and(page.getByRole('button', { disabled: false }))
  const rows = box.locator('.virtual-grid [role=row]')
  const option = (name: string | RegExp) => page.getByRole('option', { name, exact: true })
  const tick = (name: string) =>
    box.getByRole('checkbox', { name: en.t4772.replace('{{name}}', name), exact: true })
  const groups = step('settings').locator('[data-component=AccordionSectionHeader]')
  const sourceSelect = line('Source controller').line.getByTestId('configuration-select')

  return {
    ...window,
    ...{ line, step, enabledNext, rows, tick, sourceSelect },
    row: (name: string) => rows.filter({ has: page.getByText(name, { exact: true }) }),
    groups,
    openGroup: groups.and(page.getByRole('button', { expanded: true })),
    tickAll: box.getByRole('checkbox', { name: en.t3154, exact: true }),
    search: box.getByPlaceholder(/^Search for/),
    pageSelect: box.getByTestId('configuration-page-selectInput'),
    failure: box.getByTestId('copy-failure-alert'),
    copied: box.getByRole('img', { name: en.t4817 }),
    saveButton: box.getByRole('button', { name: en.t266 }),
    saveDialog: page.getByTestId('refrigCopy-saveFile-modal'),

    async open(kind: 'refrigeration' | 'hvac' = 'refrigeration') {
      await quickSetup(page)
        .tile(kind === 'hvac' ? en.t87 : en.t150, en.t486)
        .click()
    },
    /** Does not wait for the unit to load the controller. */
    async chooseSource(name: string) {
      await sourceSelect.click()
      await option(new RegExp(`^\\d+ ${name} \\S+$`)).click()
    },
    /** Presses Next until that step shows. */
    async goTo(name: CopyStepName) {
      while (!(await step(name).isVisible())) await enabledNext.click()
    },
    async goBackTo(name: CopyStepName) {
      while (!(await step(name).isVisible())) await window.back.click()
    },
    /** In the first or second select of a table's row. */
    async choose(name: string, select: number, text: string) {
      await this.row(name).getByTestId('configuration-select').nth(select).click()
      await option(text).click()
    },
    async turnTo(number: number) {
      await this.pageSelect.click()
      await option(String(number)).click()
    },
    async loadFile(name: string, content: Buffer) {
      const chooser = page.waitForEvent('filechooser')
      await box.getByText(en.t834).click()
      await (await chooser).setFiles({ name, mimeType: 'text/plain', buffer: content })
    },
  }
}
