import type { Page } from 'playwright'
import { savedFile } from '../support/savedFile'

export const DEVICE_INTEGRATION = '/device-integration'
export const WITH_EDITORS = {
  flags: { DeviceIntegration: true },
  settings: { EXPERIMENTAL: 'true' },
}

/** A text is typed, `true` ticks a box, and each text of a list is chosen in a select. */
type Entries = Record<string, string | true | string[]>

/** Any of the three editors. A field goes by its path in the form: "alarms.0.bit". */
export function deviceEditor(page: Page) {
  const field = (path: string) =>
    page.locator(`input[id="${path}"], input[type=checkbox][name="${path}"]`)
  const row = (path: string) => page.getByTestId(path)
  const button = (name: string) => page.getByRole('button', { name, exact: true })

  async function fill(entries: Entries, rowPath?: string) {
    for (const [name, entry] of Object.entries(entries)) {
      const input = field(rowPath ? `${rowPath}.${name}` : name)
      if (entry === true) await input.check()
      else if (typeof entry === 'string') await input.fill(entry)
      else {
        for (const option of entry) {
          await input.press('ArrowDown')
          await page.getByRole('option', { name: option, exact: true }).click()
        }
      }
    }
  }

  return {
    field,
    row,
    button,
    fill,
    scroller: page.getByTestId('editor-scroller'),
    summary: page.getByTestId('edf-summary'),
    explanation: page.getByTestId('edf-explanation'),
    parseError: page.getByTestId('edf-parse-error'),
    dialog: page.getByRole('dialog'),
    section: (title: string) =>
      page.locator('[data-component=AccordionSectionHeader]').filter({ hasText: title }),
    /** The message under a field. */
    errorOf: (path: string) =>
      field(path).locator('xpath=ancestor::div[div[@role="alert"]][1]/div[@role="alert"]'),
    /** `path` is that of the row to come: "alarms.0". */
    async add(path: string, entries: Entries = {}) {
      await page.getByTestId(`add-${path.split('.')[0]}`).click()
      await row(path).waitFor()
      await fill(entries, path)
    },
    remove: (path: string) => row(path).getByRole('button', { name: 'Remove' }).click(),
    open: (name: string, text: string | Buffer) =>
      page
        .locator('input[accept=".ed3"]')
        .setInputFiles({ name, mimeType: 'text/plain', buffer: Buffer.from(text) }),
    async save(buttonName = 'Export EDF') {
      const { name, bytes } = await savedFile(page, () => button(buttonName).click())
      return { name, text: bytes.toString() }
    },
  }
}
