import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'

/** The configuration page around its list: unit selector, menu and header. */
export function configurationPage(page: Page) {
  const menu = page.getByRole('navigation', { name: en.t4200 })
  const unitSelect = page.getByTestId('configurationMenu-unit-select')
  const entry = (name: string) => menu.getByRole('button', { name, exact: true })
  const link = (name: string) => menu.getByRole('link', { name, exact: true })
  const tabs = page.getByTestId(/^configurationItemHeader-.*-tabs$/).getByRole('tab')

  return {
    menu,
    entry,
    link,
    /** The labels of the entries, once all of them have been read. */
    entries: menu.getByRole('button').and(page.locator('[aria-busy=false]')),
    current: menu.locator('[aria-current=page]'),
    unitSelect,
    tabs,
    activeTab: tabs.and(page.locator('[aria-selected=true]')),
    tab: (name: string) => tabs.filter({ hasText: name }),
    backButton: page.getByTestId('configurationItemHeader-backButton-commandBarItem'),
    helpButton: page.getByRole('button', { name: en.t4201 }),
    nothingSelected: page.getByTestId('unitConfig-baseStale-emptySate'),
    suspensionWarning: page.getByTestId('warning-Alert').filter({ hasText: en.t3798 }),
    retryButton: page.getByTestId('contentError-retry-button'),
    /** The menu ids in the address, such as "20091-2/20085-0". */
    path: () => new URL(page.url()).hash.replace(/^#\/configuration\/?/, ''),

    /** Opens an entry of the menu and, when one is named, follows a link below it. */
    async open(entryName: string, linkName?: string) {
      await entry(entryName).and(page.locator('[aria-busy=false]')).click()
      if (linkName) await link(linkName).click()
    },

    async chooseUnit(name: string) {
      await unitSelect.click()
      await page.getByRole('option', { name }).click()
    },
  }
}
