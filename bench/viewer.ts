/*
 * Measures graphic views of 300 points: opening, polling, changing values, switching views and
 * dragging a label, and separately the processor time that blinking alarms cost. The steps of the
 * first measure share one page, and each builds on the state that the one before it left. A view
 * counts as filled once the expected number of elements is marked live.
 */
import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { graphicViewer, viewRoute } from '../flows/pages/graphicViewer'
import { logIn } from '../flows/pages/loginPage'
import { mainLayout } from '../flows/pages/mainLayout'
import { enter } from '../flows/support/enter'
import type { App } from '../flows/support/fixtures'
import { storedIdOf } from '../simulator/graphics/storedViews'
import type { Figure } from './figures'
import { measureHeap } from './heap'
import { countRedrawn, findLongestTask } from './inPage'

const POINTS = 300
const SMALL_VIEW_POINTS = 30
const ONE_POLL_MS = 6000
const WATCHED_MS = 10_000

/** On the still large site with its view of 300 points. */
export async function measureViewer(app: App): Promise<Figure[]> {
  const { page, site } = app
  const viewer = graphicViewer(page)
  await page.goto(app.url)
  await logIn(app)
  await page.waitForTimeout(2000)

  // Started before the click, so that its listener is there to catch it.
  const filled = timeFilling(page)
  await mainLayout(page).tab('Graphic views').click()
  const opening = await filled

  // Lets the first poll pass, so that the filling of the labels is not counted as a redraw.
  await page.waitForTimeout(ONE_POLL_MS)
  const redrawn = await countRedrawn(viewer.selector, ONE_POLL_MS)

  const names = await viewer.labels.evaluateAll((all) => all.map((it) => it.getAttribute('title')))
  for (const [position, name] of names.entries()) {
    // Shares the labels out evenly in their order: with ten units, positions 0 to 29 fall to the
    // first and 30 to 59 to the second. This holds only while the plan lists its points unit by
    // unit.
    const unit = site.units[Math.floor((position * site.units.length) / POINTS)]
    if (unit && name) unit.device(name).value = 33.3
  }
  const longestTask = await findLongestTask(page, ONE_POLL_MS)
  // Confirms that the new value has reached all 300 labels.
  await waitForLabels(page, POINTS, '33.3')

  const heapBefore = await measureHeap(page)
  for (let change = 1; change <= 50; change++) {
    // Odd turns show the small view, even ones the large. The fiftieth ends on the large view,
    // which was also open at the first heap reading, so both readings see the same state.
    const isSmall = change % 2 === 1
    await viewer.tab(isSmall ? 'First aisle' : 'Whole store').click()
    await waitForLabels(page, isSmall ? SMALL_VIEW_POINTS : POINTS)
  }
  // Reads that are still under way hold on to the views that sent them.
  await page.waitForTimeout(ONE_POLL_MS)
  const growth = ((await measureHeap(page)) - heapBefore) / 1000

  // The small view has points of the first unit only.
  await viewer.tab('First aisle').click()
  await waitForLabels(page, SMALL_VIEW_POINTS)
  const countOthers = () => site.units[1].commands('read_val').length
  // Read only after the small view is filled, so that earlier polls for the large one do not
  // count.
  const othersBefore = countOthers()
  await page.waitForTimeout(ONE_POLL_MS)
  const strayPolls = countOthers() - othersBefore

  // The drag is timed last, while this table is being built, because it leaves the viewer for the
  // editor.
  return [
    { name: 'Click on "Graphic views" to 300 live labels', value: opening, unit: 'ms', aim: 1500 },
    { name: '  elements that an equal poll redraws', value: redrawn, aim: 0 },
    { name: '  longest task when all values change', value: longestTask, unit: 'ms', aim: 100 },
    { name: '  growth of the heap in 50 changes of view', value: growth, unit: 'KB', aim: 10_000 },
    { name: '  polls for a view that is no longer shown', value: strayPolls, aim: 0 },
    { name: '  longest frame of a dragged label', value: await timeDrag(app), unit: 'ms', aim: 50 },
  ]
}

/** Half of the points are in alarm. With still icons the page does all the same, but for the blinking. */
export async function measureBlinking(app: App): Promise<Figure[]> {
  const { page } = app
  await enter(app, viewRoute('Whole store'))
  const watch = async (reducedMotion: 'reduce' | 'no-preference') => {
    // Set before the reload, so the page starts with this preference.
    await page.emulateMedia({ reducedMotion })
    await page.reload()
    await waitForLabels(page, POINTS)
    // Counted from 0, so at least 141 alarm icons must be there before the watch begins.
    await graphicViewer(page).labels.getByAltText(en.t160).nth(140).waitFor()
    await page.waitForTimeout(ONE_POLL_MS)
    const shares: number[] = []
    while (shares.length < 3) {
      const before = await readProcessorTime(page)
      await page.waitForTimeout(WATCHED_MS)
      shares.push((await readProcessorTime(page)) - before)
    }
    // The browser tidies up now and then, which has nothing to do with the plan.
    return Math.min(...shares)
  }
  const still = await watch('reduce')
  // Relative to the plan with still icons: 3 seconds against 2 give 150 %.
  const value = (100 * (await watch('no-preference'))) / still
  return [{ name: 'Processor time of a plan with 150 blinking alarms', value, unit: '%', aim: 200 }]
}

/** Of what draws pages, in seconds. */
async function readProcessorTime(page: Page) {
  // Process figures come from the browser as a whole, so a session on the page would not do.
  const session = await page.context().browser()?.newBrowserCDPSession()
  const { processInfo = [] } = (await session?.send('SystemInfo.getProcessInfo')) ?? {}
  await session?.detach()
  // The times add up since each process started, so a caller has to subtract an earlier reading.
  return processInfo
    .filter(({ type }) => type === 'renderer' || type === 'GPU')
    .reduce((sum, { cpuTime }) => sum + cpuTime, 0)
}

function timeFilling(page: Page) {
  return page.evaluate(async (count) => {
    const click = await new Promise<Event>((resolve) => addEventListener('click', resolve, true))
    while (document.querySelectorAll('[data-state=live]').length < count) {
      await new Promise(requestAnimationFrame)
    }
    return performance.now() - click.timeStamp
  }, POINTS)
}

function waitForLabels(page: Page, count: number, text = '') {
  // The number must match exactly. When the view changes, labels of the old one still in the page
  // therefore keep the wait going, whether the new view has more points or fewer.
  return page.waitForFunction(
    ({ count, text }) =>
      [...document.querySelectorAll('[data-state=live]')].filter(({ textContent }) =>
        textContent.includes(text),
      ).length === count,
    { count, text },
  )
}

/** In the editor. The first move opens the properties panel, and is not counted. */
async function timeDrag({ page, url }: App) {
  await page.goto(`${url}#/graphic-editor/edit/${storedIdOf('Whole store')}`)
  await waitForLabels(page, POINTS)
  await page.waitForTimeout(1000)
  const { x = 0, y = 0 } = (await graphicViewer(page).labels.nth(100).boundingBox()) ?? {}
  // A few pixels inside the corner, so that the press lands on the label and not on its edge.
  await page.mouse.move(x + 3, y + 2)
  await page.mouse.down()
  await page.mouse.move(x + 30, y, { steps: 3 })
  await page.waitForTimeout(500)

  // Begins after the pause, when the panel has opened, and runs alongside the hundred small moves.
  const longest = findLongestTask(page, 3000)
  await page.mouse.move(x + 130, y + 100, { steps: 100 })
  await page.mouse.up()
  return longest
}
