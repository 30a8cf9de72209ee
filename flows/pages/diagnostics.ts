import type { Page } from 'playwright'

export function diagnosticsPage(page: Page) {
  const table = page.getByTestId('diagnostics-log-table')
  const rows = table.locator('tbody tr:not(.veltrona-table-placeholder)')
  return {
    rows,
    search: page.getByRole('textbox', { name: 'Search' }),
    exportButton: page.getByTestId('diagnosticlog-export-button'),
    refreshButton: page.getByTestId('refresh-commandBarItem'),
    emptyText: page.getByTestId('contentEmpty-title-header'),
    heading: (name: string) => table.getByRole('columnheader', { name }),
    messages: () => rows.locator('td:nth-child(3)').allTextContents(),
    eventTypes: () => rows.locator('td:nth-child(4)').allTextContents(),
    timestamps: () => rows.locator('td:nth-child(5)').allTextContents(),

    turnTo: (number: number) =>
      page.getByRole('list').getByText(`${number}`, { exact: true }).click(),

    async switchDebug() {
      await page.getByTestId('diagnostics-filter-button').click()
      await page.getByText('Show debug entries').click()
      await page.keyboard.press('Escape')
    },
  }
}

export function diagnosticReports(page: Page) {
  const dialog = page.getByTestId('diagnostic-reports-modal')
  return {
    box: (name: string) => dialog.getByRole('checkbox', { name }),
    exportButton: dialog.getByRole('button', { name: 'Export' }),
    notice: page.getByTestId('diagnosticsReport-notification').first(),
    open: () => page.getByRole('main').getByText('Diagnostic reports').click(),
  }
}
