/*
 * Finds the report tiles with their dialog and the HACCP table with its buttons, and offers the
 * few steps that tests take on them. Both functions return locators, which look an element up only
 * when used, so one made before a dialog opens still works afterwards. Labels come from the
 * English messages, so the page must be shown in English.
 */
import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { savedFile } from '../support/savedFile'

export function reportsPage(page: Page) {
  const tiles = page.getByRole('main').getByRole('button').and(page.getByTestId('tile-button'))
  const box = page.getByTestId(/^(refrigeration|system)-report-modal$/)
  return {
    tiles,
    open: (title: string) => tiles.filter({ hasText: title }).click(),
    dialog: {
      box,
      downloadButton: box.getByRole('button', { name: en.t2269 }),
      unit: (label: string) => box.getByRole('checkbox', { name: label }),
      /** Clicks units and outputs, in this order. */
      async choose(...labels: string[]) {
        // Exact, since a label that is part of another would match both, and Playwright refuses to
        // click two elements.
        for (const label of labels) await box.getByText(label, { exact: true }).click()
      },
    },
  }
}

export function haccpPage(page: Page) {
  const main = page.getByRole('main')
  const button = (name: string) => main.getByRole('button', { name, exact: true })
  const table = page.getByTestId('haccp-table')
  const exportButton = main.getByTestId('commandBarItem')
  const pdfButton = page.getByTestId('haccp-pdf-export')
  return {
    table,
    dayField: main.getByRole('combobox', { name: en.t647 }),
    backButton: button(en.t4420),
    forwardButton: button(en.t4421),
    configurationButton: button(en.t3149),
    exportButton,
    exportDialog: page.getByTestId('haccp-export-modal'),
    pdfButton,

    /** A point's 24 cells. A defrost ends in "*", or in "?" if only the eye or only the ear is told. */
    hours: (point: string) =>
      table
        .getByRole('row')
        .filter({ has: page.getByText(point, { exact: true }) })
        .locator('td')
        .evaluateAll(
          (cells, defrost) =>
            cells.map((cell) => {
              const isYellow = getComputedStyle(cell).backgroundColor === 'rgb(255, 255, 0)'
              // The callback runs in the browser, where the imported messages do not exist, so the
              // text is handed in.
              const isTold = cell.getAttribute('aria-description') === defrost
              // Counts the signs: a yellow cell "3.1" without the description has one and reads
              // "3.1?".
              return `${cell.textContent}${['', '?', '*'][Number(isYellow) + Number(isTold)]}`
            }),
          en.t403,
        ),

    async savePdf() {
      await exportButton.click()
      return savedFile(page, () => pdfButton.click())
    },
  }
}
