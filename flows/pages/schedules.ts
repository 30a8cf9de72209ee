import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { configurationPage } from './configuration'

/** The schedules page: unit selector and tree, and the chosen item as table or calendar. */
export function schedulesPage(page: Page) {
  const tree = page.getByTestId('schedules-treeView')
  const content = page.getByTestId('schedules-content')
  const bar = page.getByTestId('schedules-commandBar')
  const dialog = page.getByRole('dialog')
  const tab = (name: string) => bar.getByRole('tab', { name })
  const { chooseUnit, retryButton } = configurationPage(page)

  /** A row of the tree, named by the groups that lead to it. */
  const node = (...path: string[]) =>
    path
      .reduce(
        (within, name) =>
          within.getByTestId('schedules-treeViewContentDiv').filter({
            has: page.locator(':scope > [role=button]').getByText(name, { exact: true }),
          }),
        tree,
      )
      .locator(':scope > [role=button]')

  return {
    tree,
    content,
    node,
    tab,
    chooseUnit,
    retryButton,
    caption: page.getByTestId('schedules-caption'),
    emptyState: content.getByText(en.t457),
    backButton: bar.getByRole('button', { name: en.t116 }),
    exportButton: bar.getByRole('button', { name: en.t917 }),
    csvButton: dialog.getByTestId('schedule-exportCSV-button'),
    pdfButton: dialog.getByTestId('schedule-modalSubmit-button'),
    closeButton: dialog.getByTestId('schedule-closeModal-button'),

    /** Opens the groups on the way that are shut, and then the item; ends when that is shown. */
    async open(...path: string[]) {
      for (let depth = 1; depth < path.length; depth++) {
        const group = node(...path.slice(0, depth)).and(page.locator('[aria-expanded]'))
        if ((await group.getAttribute('aria-expanded')) === 'false') await group.click()
      }
      const item = node(...path)
      await item.click()
      // Its bar, whose tabs move, is drawn together with its mark in the tree. A phone's tree goes.
      await item.and(page.locator(':not([aria-current])')).waitFor({ state: 'detached' })
    },

    /** The rows of the table, as "cell|cell", with a comma between the lines of a cell. */
    rows: () =>
      content
        .locator('tbody tr')
        .evaluateAll((rows) =>
          rows.map((row) =>
            [...row.children].map((cell) => cell.textContent?.replaceAll('\n', ',')).join('|'),
          ),
        ),

    /** The bars in a day's column (0 is Monday), as "06:00-22:00" by where they are drawn. */
    bars: (column: number) =>
      content
        .locator('.week-calendar_grid-column')
        .nth(column)
        .locator('.event')
        .evaluateAll((bars) => {
          const clock = (percent: number) =>
            new Date(Math.min(Math.round(percent * 14.4), 1439) * 60_000)
              .toISOString()
              .slice(11, 16)
          return bars
            .map(({ style }) => [style.top, style.height].map(Number.parseFloat))
            .map(([top = 0, height = 0]) => `${clock(top)}-${clock(top + height)}`)
            .sort()
        }),
  }
}
