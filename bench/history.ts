/*
 * Times one continuous visit to the history page: filtering its points, drawing a chart of 20 of
 * them over 30 days, paging and zooming. A small warm-up draw comes first, then a heap reading
 * with the page left; a second reading after the same way out gives the growth. Key and pointer
 * responses are timed inside the page, while a draw is timed from the last finished data request.
 */
import type { Page } from 'playwright'
import { historyPage, historyRoute } from '../flows/pages/history'
import { enter } from '../flows/support/enter'
import type { App } from '../flows/support/fixtures'
import type { Figure } from './figures'
import { measureHeap } from './heap'

const POINT_COUNT = 20
const DRAW_COUNT = 10
const MONTH_MS = 30 * 86_400_000

/** On the large site. */
export async function measureHistory(app: App): Promise<Figure[]> {
  const { page } = app
  const history = historyPage(page)
  const analog = history.chart('Analog')
  const route = historyRoute({ from: Date.now() - MONTH_MS, to: Date.now() })
  // Changing only the hash keeps the document alive. A full load would drop what the draws left
  // behind, and the two heap readings could not be compared.
  const goTo = (route: string) => page.evaluate((route) => location.assign(`#${route}`), route)
  async function leave() {
    await goTo('/')
    await history.filter.waitFor({ state: 'detached' })
  }

  // A first small draw loads and compiles the code, which is no leak.
  await enter(app, '/history')
  await tickTemperatures(page, 1)
  await history.draw()
  await leave()
  const heapBefore = await measureHeap(page)

  await goTo(route)
  await history.filter.focus()
  // Every name has a letter e, or nearly: all groups open.
  const filter = await timeResponse(page, 'keydown', () => page.keyboard.press('e'))
  await tickTemperatures(page, POINT_COUNT)

  const draws: number[] = []
  for (let turn = 0; turn < DRAW_COUNT; turn++) draws.push(await timeDraw(page))
  const paging = await timeResponse(page, 'pointerup', () => history.nextPage.click())
  const zoom = await timeResponse(page, 'pointerup', () => analog.zoom(0.2, 0.8))

  await leave()
  const growth = ((await measureHeap(page)) - heapBefore) / 1024
  // Index 5 of ten sorted values, so a single slow draw does not decide the figure.
  const draw = draws.sort((a, b) => a - b)[DRAW_COUNT / 2] ?? 0
  // biome-ignore format: a table reads best with one row to a line
  return [
    { name: "A key in the filter of a unit's 1,000 history points", value: filter, unit: 'ms', aim: 100 },
    { name: "20 points over 30 days: from the file's last piece to the chart", value: draw, unit: 'ms', aim: 1500 },
    { name: 'Its next page', value: paging, unit: 'ms', aim: 400 },
    { name: 'A zoom into it', value: zoom, unit: 'ms', aim: 400 },
    { name: `Growth of the heap after ${DRAW_COUNT} such draws and leaving`, value: growth, unit: 'KB', aim: 10 * 1024 },
  ]
}

/** The first in view, one case after another. */
async function tickTemperatures(page: Page, count: number) {
  const { filter, tree } = historyPage(page)
  await filter.fill('u17 Ther air')
  // The locator is resolved anew at each click and matches unticked boxes only, so its first match
  // moves on once a box is ticked.
  const unticked = tree.getByRole('checkbox', { name: 'u17', checked: false })
  for (let ticked = 0; ticked < count; ticked++) await unticked.first().click()
}

async function timeDraw(page: Page) {
  const { drawButton, progress } = historyPage(page)
  let lastPieceAt = 0
  const note = (request: { postData(): string | null }) => {
    if (request.postData()?.includes('history.pge')) lastPieceAt = Date.now()
  }
  page.on('requestfinished', note)
  await drawButton.click()
  // A canvas left from the draw before would satisfy the next wait at once, so the progress
  // display is awaited first.
  await progress.waitFor()
  await page.waitForFunction(() => document.querySelector('[id$="-chart"] canvas'), null, {
    timeout: 120_000,
  })
  const drawnAt = await page.evaluate(async () => {
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    return Date.now()
  })
  page.off('requestfinished', note)
  return drawnAt - lastPieceAt
}

/** From the event that `act` causes to the end of the second frame after it, which has the canvas. */
async function timeResponse(page: Page, type: string, act: () => Promise<void>) {
  const watch = await page.evaluateHandle((type) => {
    const duration = new Promise<number>((resolve) => {
      const measure = ({ timeStamp }: Event) =>
        requestAnimationFrame(() =>
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - timeStamp))),
        )
      addEventListener(type, measure, { once: true, capture: true })
    })
    // Wrapped in an object, the promise is handed back still pending. Returned bare, it would be
    // awaited here, before `act` has caused the event.
    return { duration }
  }, type)
  await act()
  return watch.evaluate(({ duration }) => duration)
}
