/*
 * Steers the page on which points are ticked in a tree and drawn as charts, and reads back what
 * the legend says. `draw` runs the whole path: it ticks through the filter, clicks the button and
 * waits for a canvas. After that, `chart` can point and zoom with the mouse, at places given as
 * shares of the canvas's width. The legend is read in one go inside the browser, so its rows
 * belong to the same moment.
 */
import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'

type ChartName = 'Analog' | 'Status'
type Field = 'startDate' | 'endDate'

export function historyRoute({ from, to }: { from: number; to: number }) {
  return `/history?s=${from}&e=${to}`
}

/** The live view, the import view and a device's Graph tab. */
export function historyPage(page: Page) {
  const main = page.getByRole('main')
  const filter = main.getByRole('textbox', { name: en.t600 })
  const tree = page.getByTestId('treeview-container')
  const tickBox = (name: string) => tree.getByRole('checkbox', { name, exact: true })
  const drawButton = page.getByTestId('draw-history')
  const charts = page.locator('[id$="-chart"]')
  const legendRows = page.locator('#legendTable tbody tr[data-row-key]')

  function chart(name: ChartName) {
    // `Analog` becomes `#analog-chart`, an id that the pattern of `charts` matches too.
    const box = page.locator(`#${name.toLowerCase()}-chart`)
    const canvas = box.locator('canvas').first()
    /** Shares of the canvas' width. */
    async function pointAt(share: number) {
      // The mouse takes places within the window, so the canvas must be in view before it is
      // measured.
      await canvas.scrollIntoViewIfNeeded()
      const { x = 0, y = 0, width = 0, height = 0 } = (await canvas.boundingBox()) ?? {}
      // With the canvas at 50 and 800 wide, a share of 0.25 points at 50 + 200 = 250. The height
      // stays at a third of the way down.
      await page.mouse.move(x + share * width, y + height / 3, { steps: 2 })
    }
    return {
      box,
      canvas,
      pointAt,
      tooltip: page.locator('.chart-tooltip').filter({ visible: true }),
      resetButton: box.getByTestId('chart-reset-slider-button'),
      line: (point: string) => box.getByRole('button', { name: point, exact: true }),
      // A drag across the canvas, from the first share to the second. Each end is measured on its
      // own, so the second still fits if the canvas has moved meanwhile.
      async zoom(from: number, to: number) {
        await pointAt(from)
        await page.mouse.down()
        await pointAt(to)
        await page.mouse.up()
      },
    }
  }

  async function tick(...points: string[]) {
    for (const point of points) {
      await filter.fill(point)
      // Where several boxes bear the name, the lowest in the tree is taken. The click flips the
      // box, so a point given twice ends as it began.
      await tickBox(point).last().click()
    }
    await filter.fill('')
  }

  return {
    filter,
    tree,
    /** Only those in view, and a few beyond, are in the page. */
    rows: page.getByTestId('history-treeViewContentDiv'),
    tickBox,
    /** Or unticks them. Through the filter, which is left empty. */
    tick,
    selectAll: main.getByRole('checkbox', { name: en.t3889 }),
    date: (field: Field) => page.locator(`[name=datetime-date-${field}]`),
    time: (field: Field) => page.locator(`[name=datetime-time-${field}]`),
    warning: page.getByTestId('warning-Alert'),
    panelButton: page.getByTestId('panel-toggle-button'),
    drawButton,
    progress: main.getByRole('progressbar'),
    emptyPage: main.getByText(en.t3126),
    clearButton: page.getByTestId('clear-history'),
    charts,
    chart,
    pageNumber: main.getByText(/^\d+ \/ \d+$/),
    nextPage: main.getByRole('button', { name: en.t4002 }),
    previousPage: main.getByRole('button', { name: en.t4001 }),
    drawerButton: page.getByTestId('drawer-toggler'),

    /** Ticks the points, draws, and waits for a chart. */
    async draw(...points: string[]) {
      await tick(...points)
      await drawButton.click()
      // Waits for the first canvas only; a second chart may still be on its way.
      await charts.locator('canvas').first().waitFor()
    },

    /** What the disabled Draw button says under the pointer. */
    async drawObstacle() {
      // A disabled button may fire no mouse events, so the pointer goes to the element around it.
      await page.getByTestId('history-treeview-draw-button-div').hover()
      return main.getByRole('tooltip').innerText()
    },

    async chooseUnit(name: string) {
      await page.getByTestId('configurationMenu-unit-select').click()
      await page.getByRole('option', { name }).click()
    },

    async setView(setting: string, option: string) {
      await main.getByRole('button', { name: en.t830 }).click()
      const dialog = page.getByRole('dialog')
      await dialog.getByTestId(`history-modal-${setting}-selectInput`).first().click()
      await page.getByRole('option', { name: option, exact: true }).click()
      await dialog.getByRole('button', { name: en.t44 }).click()
    },

    /** Also while the drawer is shut. */
    legend: () =>
      legendRows.evaluateAll((rows) =>
        rows.map((row) => {
          const cells = Array.from(row.children, ({ textContent }) => textContent ?? '')
          // Counted from the end, so that cells in front of the name do not matter: of seven
          // cells, the third to the seventh are used.
          const [name, interval, min, max, avg] = cells.slice(-5)
          return { name, interval, min, max, avg }
        }),
      ),
  }
}
