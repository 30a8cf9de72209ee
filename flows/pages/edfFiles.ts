/*
 * Gives locators into the update wizard's dialog: a virtualized table with its rows and tick
 * boxes, the search field, the error and the tabs.
 */
import type { Page } from 'playwright'
import { updateWizard } from './system'

/** The update wizard's step in which device files are chosen. */
export function edfSelection(page: Page) {
  const { dialog } = updateWizard(page)
  const table = dialog.getByTestId(/-tableVirtualizedInfinite$/)
  const rows = table.locator('.virtual-grid').getByRole('row')
  // By a part of the row's text, so a name that another row also contains matches both.
  const row = (name: string) => rows.filter({ hasText: name })
  return {
    rows,
    row,
    box: (name: string) => row(name).getByRole('checkbox'),
    allBox: table.locator('thead').getByRole('checkbox'),
    search: dialog.getByRole('textbox', { name: 'Search' }),
    error: dialog.getByTestId('error-Alert'),
    openTab: (name: string) => dialog.getByRole('tab', { name }).click(),
  }
}
