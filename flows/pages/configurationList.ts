import type { Locator, Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { configurationRows } from './configurationRows'

/** A configuration list with the selectors above it. */
export function configurationList(page: Page) {
  const { all: rows, row: editor } = configurationRows(page)
  const liveRows = rows.and(page.locator(':not([inert])'))
  const named = (name: string) => ({ has: page.getByText(name, { exact: true }) })
  const selectorOf = (box: Locator) => ({
    box,
    shows: (text: string) => box.getByText(text, { exact: true }).waitFor(),
    async choose(option: string) {
      await box.click()
      await page.getByRole('option', { name: option, exact: true }).click()
    },
  })
  const row = (name: string) => liveRows.filter(named(name))

  return {
    rows,
    /** Placeholders, and the rows of the list shown before. */
    staleRows: rows.and(page.locator('[inert]')),
    liveRows,
    /** Once it has been read for what the selectors show. */
    row,
    editor,
    scroller: page.getByTestId('configuartion-alarm-list'),
    spinner: page.getByTestId('item-content-spinner'),
    staleWarning: page.getByText(en.t4100),
    retryButton: page.getByTestId('contentError-retry-button'),

    toolbar: page.getByTestId('commandBar'),
    searchBox: page.getByPlaceholder(en.t3342),
    device: selectorOf(page.getByTestId('deviceSelect-commandBarItem')),
    group: selectorOf(page.getByTestId('deviceGroupSelect-commandBarItem')),
    subgroup: selectorOf(page.getByTestId('deviceSubgroupSelect-commandBarItem')),
    page: selectorOf(page.getByTestId('configuration-page-selectInput')),
    foodGroup: selectorOf(page.getByTestId('configuration-menu-food groups-selectInput')),
  }
}
