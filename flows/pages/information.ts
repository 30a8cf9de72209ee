import type { Locator, Page } from 'playwright'

/** The panel of the site's units, on its own page or within the unit information. */
export function siteInformation(page: Page) {
  return {
    connected: linesOf(page.getByTestId('unit-min-software-info')),
    sections: page.getByRole('main').getByRole('region'),
    /** By a part of its title. */
    section: (name: string) => linesOf(page.getByRole('main').getByRole('region', { name })),
  }
}

function linesOf(root: Locator) {
  const items = root.getByTestId('data-item')
  return {
    root,
    /** The sign and the text of the first line: "success: Online". */
    async status() {
      const line = root.locator('> div').first()
      return `${await line.getAttribute('data-status')}: ${await line.innerText()}`
    },
    /** By label. */
    async values(): Promise<Record<string, string>> {
      return Object.fromEntries((await items.allInnerTexts()).map((text) => text.split('\n')))
    },
    /** The rows that carry this warning. */
    warnedOf: (message: string) =>
      items.filter({ has: root.page().getByRole('img', { name: message }) }),
  }
}

export function aboutPage(page: Page) {
  const list = page.getByTestId('information-splitView-list')
  return {
    list,
    entry: (name: string) => list.getByRole('link', { name }),
    current: list.locator('[aria-current=page]'),
    text: page.getByTestId('mark-down-full-page'),
    failure: page.getByTestId('markDownPage-error-header'),
    dismissButton: page.getByTestId('informationSplitView-commandbar').getByRole('button'),
  }
}
