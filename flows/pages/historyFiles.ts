/*
 * Walks through the export and the import of history files. An export is begun inside `savedFile`,
 * then the dialog's message for that format is awaited and the dialog closed; an import hands
 * bytes from memory to the browser's file chooser. `LABELS` ties each format to the text found
 * both in its button's test id and in that message.
 */
import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { savedFile } from '../support/savedFile'
import { mainLayout } from './mainLayout'

const LABELS = { hst: en.t3854, csv: en.t416, pdf: en.t921 }
type Form = keyof typeof LABELS

export function historyExport(page: Page) {
  const box = page.getByRole('dialog')
  const openButton = page.getByTestId('export-history')
  const closeButton = box.getByTestId('export-cancel-ok-button')
  const choice = (form: Form) => box.getByTestId(`historyExport-${LABELS[form]}-button`)

  async function start(form: Form) {
    await openButton.click()
    await choice(form).click()
  }

  return {
    box,
    openButton,
    closeButton,
    choice,
    start,
    failure: box.getByTestId('export-failed-message'),

    /** From opening the dialog to closing it. */
    async save(form: Form) {
      // The clicks are passed as a function, which leaves it to `savedFile` when they are made.
      const file = await savedFile(page, () => start(form))
      await box.getByText(`${LABELS[form]} ${en.t3853}`).waitFor()
      await closeButton.click()
      return file
    },
  }
}

export function historyImport(page: Page) {
  const { tab } = mainLayout(page)
  return {
    importTab: tab(en.t3847),
    liveTab: tab(en.t153),
    fileName: page.getByTestId('info-Alert'),
    emptyPageButton: page.getByRole('button', { name: en.t3846 }),

    async open(
      file: { name: string; bytes: Buffer },
      button = page.getByTestId('history-import-button'),
    ) {
      // The wait begins before the click, since a chooser that opened first would go unnoticed.
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button.click()])
      const mimeType = 'application/octet-stream'
      await chooser.setFiles({ name: file.name, mimeType, buffer: file.bytes })
    },
  }
}
