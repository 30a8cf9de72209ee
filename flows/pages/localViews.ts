/*
 * Works the panel of local views and the dialogs that belong to it. A dialog is a box with a
 * finder for its buttons, and the import dialog adds the file input of `zipPicker`. What is done
 * to a row goes through its menu: `choose` ends at the click on the entry, and `change` also
 * answers the question that follows.
 */
import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { zipPicker } from './graphicMigration'

/** The lower panel of the graphic editor's list page, with its dialogs. */
export function localViews(page: Page) {
  const panel = page.getByTestId('graphic-local-view')
  const rows = panel.getByTestId('local-view-row')
  const button = (name: string) => panel.getByRole('button', { name, exact: true })
  const dialog = (testId: string) => {
    const box = page.getByTestId(testId)
    return { box, button: (name: string) => box.getByRole('button', { name, exact: true }) }
  }
  const question = dialog('graphic-confirm-modal')
  const importer = dialog('local-import-modal')
  const picker = zipPicker(importer.box)
  const menuEntry = (label: string) => panel.getByTestId('row-menu').getByText(label)
  // The file is part of the button's exact name, so the row need not be found first.
  const openMenu = (file: string) => button(`${en.t2218}: ${file}`).click()

  async function choose(file: string, label: string) {
    await openMenu(file)
    await menuEntry(label).click()
  }

  async function openFileStep() {
    await button(en.t3027).click()
    // The same label once more, now on the dialog's own button, which leads to the file step.
    await importer.button(en.t3027).click()
  }

  return {
    ...{ panel, rows, button, question, menuEntry, openMenu, choose },
    count: panel.getByTestId('local-view-count'),
    // By a part of the name and without regard to case, whereas the menu's button needs the name
    // in full.
    link: (file: string) => rows.getByRole('link', { name: file }),
    // Does not wait: a list that is still loading gives the links there at that moment.
    names: () => rows.getByRole('link').allTextContents(),
    work: dialog('local-view-work-modal'),
    exportAll: dialog('local-export-all-modal'),
    importer: {
      ...{ ...importer, ...picker, openFileStep },
      tick: (name: string) => importer.box.getByRole('checkbox', { name, exact: true }),
      /** From the panel to the list of the archive's files. */
      async open(files: Record<string, string | Uint8Array>) {
        await openFileStep()
        await picker.pickZip(files)
        await importer.button(en.t3027).click()
      },
    },

    /** Duplicates or deletes, and answers the question with Yes. */
    async change(file: string, label: string) {
      await choose(file, label)
      await question.button(en.t298).click()
    },
  }
}
