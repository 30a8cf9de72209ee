/*
 * Measures the dashboard: the time from login to filled tiles, what polls redraw, whether polling
 * lasts on a site of many units, and how scrolling a large tile performs. timeLogin is the shared
 * stopwatch, also used to compare two languages. The measures read both sides, the page through
 * scripts run inside it and the simulated units through their logs of commands. Where a result of
 * zero could also come from polls that never ran, an error is thrown instead.
 */
import { dashboardOf } from '../flows/pages/dashboard'
import { type LoginOptions, logIn } from '../flows/pages/loginPage'
import type { App } from '../flows/support/fixtures'
import { FOREIGN_USERS } from '../simulator/sites/users'
import type { Figure } from './figures'

const TILE_COUNT = 6
/** One turn of the dashboard's polls, and the time to answer and draw it. */
const POLL_TURN_MS = 18_000

export async function measureLogin(app: App): Promise<Figure[]> {
  const name = 'Login to filled dashboard (4 units, 1,000 devices, 500 alarms)'
  return [{ name, value: await timeLogin(app), unit: 'ms' }]
}

/** One login differs from the next by more than a catalogue costs, so the best of five counts. */
export async function measureGermanLogin(app: App): Promise<Figure[]> {
  // Infinity lets the first login of each language replace it. With bests of 850 and 900 ms the
  // figure is 50.
  const best = { English: Infinity, German: Infinity }
  for (let turn = 0; turn < 5; turn++) {
    for (const language of ['English', 'German'] as const) {
      // The blank page unloads the app, so that every login starts from a freshly loaded page. The
      // languages take turns, which spreads a slow spell of the machine over both.
      await app.page.goto('about:blank')
      await app.page.goto(app.url)
      const user = language === 'German' ? FOREIGN_USERS.german : undefined
      best[language] = Math.min(best[language], await timeLogin(app, { user }))
    }
  }
  const name = 'Login to filled dashboard: German longer than English by'
  return [{ name, value: best.German - best.English, unit: 'ms', aim: 100 }]
}

/** Timed inside the page, from the click to the frame in which every tile has rows. */
export async function timeLogin(app: App, options?: LoginOptions): Promise<number> {
  // Left pending until after logIn, because the submit listener has to be in place before the form
  // is sent.
  const filled = app.page.evaluate(async (tileCount) => {
    const { timeStamp } = await new Promise<Event>((resolve) => addEventListener('submit', resolve))
    // Row index 2 is the first row below a table's header, so six matches stand for six tiles with
    // data.
    while (document.querySelectorAll('[role=row][aria-rowindex="2"]').length < tileCount) {
      await new Promise(requestAnimationFrame)
    }
    return performance.now() - timeStamp
  }, TILE_COUNT)
  await logIn(app, options)
  return filled
}

/**
 * Does not load the page or log in: the app must already be on its way to the dashboard when this
 * is called.
 */
export async function measureEqualPoll({ page, site }: App): Promise<Figure[]> {
  await dashboardOf(page).waitUntilFilled()
  // Takes the pointer to the corner, so that a hover effect elsewhere is not counted as a redraw.
  await page.mouse.move(0, 0)
  await page.waitForTimeout(1000)
  const countPolls = () => site.units[0].commands('read_devices').length
  const pollsBefore = countPolls()

  const { elsewhere, inAlarmHeader } = await page.evaluate(async (duration) => {
    const changed = new Set<Node>()
    new MutationObserver((changes) => {
      // A node that is added counts along with its parent, the target. A removed one counts only
      // through its parent.
      for (const { target, addedNodes } of changes) {
        for (const node of [target, ...addedNodes]) changed.add(node)
      }
    }).observe(document.body, {
      subtree: true,
      childList: true,
      attributes: true,
      characterData: true,
    })
    await new Promise((resolve) => setTimeout(resolve, duration))

    const header = document.querySelector('[data-testid=baseTile-commandBar]')
    // A changed node that has since left the header is no longer contained in it and so counts as
    // elsewhere. Without a header, all of them do.
    const inAlarmHeader = [...changed].filter((node) => header?.contains(node)).length
    return { inAlarmHeader, elsewhere: changed.size - inAlarmHeader }
  }, POLL_TURN_MS)
  if (countPolls() === pollsBefore) throw new Error('The dashboard did not poll')

  return [
    { name: 'Elements redrawn when the polls bring the same data', value: elsewhere, aim: 0 },
    {
      name: "  apart from the alarm tile's clock and buttons, which show each poll",
      value: inAlarmHeader,
    },
  ]
}

/** On a site of units that are all alike, so that each poll goes to all of them but the first. */
export async function measureManyUnits(app: App): Promise<Figure[]> {
  const { page, site } = app
  let errorCount = 0
  page.on('pageerror', () => errorCount++)
  await page.goto(app.url)
  await logIn(app)
  await page.waitForTimeout(POLL_TURN_MS)

  // Empties the logs after the first turn, so that only commands sent later show that a poll is
  // still alive.
  for (const unit of site.units) unit.log.length = 0
  await page.waitForTimeout(2 * POLL_TURN_MS)
  const polled = site.units.slice(1).map(({ log }) => new Set(log.map(({ action }) => action)))
  const kinds = new Set(polled.flatMap((actions) => [...actions]))
  // Adds up, per unit, the kinds of command that others still get and it does not. For units with
  // {a, b}, {a, b} and {a} the sum is 0 + 0 + 1 = 1.
  const endedCount = polled.reduce((sum, { size }) => sum + kinds.size - size, 0)
  // If all polls had ended, there would be no kinds to miss and the sum would be a misleading 0.
  if (kinds.size === 0) throw new Error('The units were not polled')

  return [
    {
      name: `Errors in the page at the login to ${polled.length + 1} units`,
      value: errorCount,
      aim: 0,
    },
    { name: '  polls that have ended with it', value: endedCount, aim: 0 },
  ]
}

/** In the maximised refrigeration tile: first as a wheel does, then as the scroll bar's thumb does. */
export async function measureScrolling(app: App): Promise<Figure[]> {
  await app.page.goto(app.url)
  await logIn(app)
  const { maximizeButton, restoreButton, scroller } = dashboardOf(app.page).tile('refrig')
  await maximizeButton.click()
  await restoreButton.waitFor()
  await app.page.waitForTimeout(1000)

  const scroll = (pixelsPerFrame: number) =>
    scroller.evaluate(async (table, step) => {
      let [mostRows, longestFrame] = [0, 0]
      let last = await new Promise(requestAnimationFrame)
      for (let frame = 0; frame < 120; frame++) {
        table.scrollTop += step
        const now = await new Promise(requestAnimationFrame)
        longestFrame = Math.max(longestFrame, now - last)
        mostRows = Math.max(mostRows, table.querySelectorAll('[role=row]').length)
        last = now
      }
      return { mostRows, longestFrame }
    }, pixelsPerFrame)

  const wheel = await scroll(100)
  // Goes on from where the wheel left off, at most 120 * 100 = 12,000 pixels down, and asks for
  // 120 * 3,400 = 408,000 more.
  const thumb = await scroll(3400)
  // With the header's own.
  const rowCount = await scroller.evaluate(
    (body) => Number(body.closest('[role=table]')?.ariaRowCount) - 1,
  )
  return [
    {
      name: `Rows in the page while scrolling ${rowCount.toLocaleString('en')}`,
      value: Math.max(wheel.mostRows, thumb.mostRows),
      aim: 80,
    },
    { name: '  longest frame, by wheel', value: wheel.longestFrame, unit: 'ms', aim: 50 },
    {
      name: '  longest frame, top to bottom in 2 s',
      value: thumb.longestFrame,
      unit: 'ms',
      aim: 50,
    },
  ]
}
