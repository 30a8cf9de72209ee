/*
 * Takes the migration dialog from its start screen to the list of an archive's files, with the
 * archive zipped in memory from names and contents. `zipPicker` knows only the box it is given, so
 * it serves other dialogs with the same file input.
 */
import { zipSync } from 'fflate'
import type { Locator, Page } from 'playwright'
import en from '@/runtime/messages/en.json'

export function graphicMigration(page: Page) {
  const box = page.getByTestId('graphic-migration-modal')
  const button = (name: string) => box.getByRole('button', { name, exact: true })
  const { pickFile, pickZip } = zipPicker(box)

  return {
    ...{ box, pickFile, pickZip },
    import: button(en.t3027),
    fromUnit: button(en.t3032),
    ok: button(en.t44),
    cancel: button(en.t45),
    finish: button(en.t430),
    close: button(en.t3236),
    alert: box.getByRole('alert'),
    displayOptions: box.getByRole('group', { name: en.t3152 }),
    tick: (name: string) => box.getByRole('checkbox', { name, exact: true }),
    /** From the start screen to the list. */
    async importZip(files: Record<string, string | Uint8Array>) {
      // Two buttons in turn bear this label: the first leads to the file step, the second goes on
      // with the picked file.
      await button(en.t3027).click()
      await pickZip(files)
      await button(en.t3027).click()
    },
  }
}

export function zipPicker(box: Locator) {
  const pickFile = (name: string, buffer: Buffer) =>
    box.getByTestId('inputFile').setInputFiles({ name, buffer, mimeType: 'application/zip' })
  const pickZip = (files: Record<string, string | Uint8Array>) => {
    // `Buffer.from` encodes text as UTF-8 and copies bytes, so `zipSync` gets bytes from both
    // kinds of content.
    const entries = Object.entries(files).map(([name, content]) => [name, Buffer.from(content)])
    return pickFile('views.zip', Buffer.from(zipSync(Object.fromEntries(entries))))
  }
  return { pickFile, pickZip }
}
