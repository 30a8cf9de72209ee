import type { Page } from 'playwright'

const WIDGET_IDS = { alarms: 'alarms', refrig: 1, hvac: 2, lights: 3, meter: 13, misc: 4 }

export type TileName = keyof typeof WIDGET_IDS

/** The home dashboard, in either layout. */
export function dashboardOf(page: Page) {
  const tiles = page.getByTestId(/^device-widget-/)
  return {
    titles: tiles.getByTestId('baseTile-header'),
    unreadUnits: page.getByTestId('homePage-unreadUnits'),
    tile: (name: TileName) => tileOf(page, name),

    /** Until every tile has its first answer, good or bad. */
    async waitUntilFilled() {
      await tiles.first().waitFor()
      await tiles.locator('[aria-busy=true]').first().waitFor({ state: 'detached' })
    },

    /** Needs `page.clock.install()` before the page is loaded. */
    async skipToNextPoll() {
      // In one leap, the poll could still be handed the answer to the last one.
      await page.clock.fastForward(1000)
      await page.clock.fastForward(15_000)
    },
  }
}

function tileOf(page: Page, name: TileName) {
  const widget = page.getByTestId(`device-widget-${WIDGET_IDS[name]}`)
  const button = (name: string) => widget.getByRole('button', { name })
  /** Only those in view, and a few beyond, are in the page. */
  const rows = widget.locator('.virtual-grid [role=row]')
  return {
    box: widget.getByRole('region'),
    title: widget.getByTestId('baseTile-header'),
    updated: widget.getByText(/^Updated: /),
    placeholder: widget.getByTestId('contentEmpty-title-header'),
    staleWarning: widget.getByRole('alert'),
    scroller: widget.locator('.virtual-grid'),
    /** Only in the flexible layout. */
    resizeHandle: page
      .locator('.react-grid-item', { has: widget })
      .locator('.react-resizable-handle'),
    rows,
    row: (text: string) => rows.filter({ hasText: text }),
    refreshButton: button('Refresh'),
    maximizeButton: button('Maximize'),
    restoreButton: button('Restore'),
  }
}
