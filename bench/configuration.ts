/*
 * Measures the configuration screens: opening lists, redrawing on polls, searching, a long audit
 * trail and the heap over repeated visits. The site has to be built by longMenuSite, whose menus
 * hold the lists that the routes lead to. Most times come from timeUntilRow, which changes the
 * route inside the page and waits for a named row, while countChangedRows watches the page for one
 * poll turn. The order matters, since the list opened for the second time is the one whose polls
 * are counted next.
 */
import type { Page } from 'playwright'
import { configurationList } from '../flows/pages/configurationList'
import { dashboardOf } from '../flows/pages/dashboard'
import { logIn } from '../flows/pages/loginPage'
import type { App } from '../flows/support/fixtures'
import type { SiteRecord } from '../simulator/records'
import { largeSite } from '../simulator/sites/largeSite'
import { longAuditTrail, longList, searchablePages } from '../simulator/sites/longMenus'
import type { Figure } from './figures'
import { measureHeap } from './heap'

/**
 * Rows that are themselves inert are left out, so they can neither end a wait nor be counted as
 * rows.
 */
const LIVE_ROW = '[data-testid=configuration-row]:not([inert])'
/** One turn of a list's poll, and the time to answer and draw it. */
const POLL_TURN_MS = 3500
/** The search box hands its text on this long after the last keystroke. */
const TYPING_PAUSE_MS = 300
const VISITS = 60

export function longMenuSite(): SiteRecord {
  const site = largeSite()
  const menus = {
    20091: { 12: longList(500), 13: { label: 'Information', opens: 20105 } },
    20001: { 1: searchablePages(20) },
    20105: { 5: longAuditTrail(10_000) },
  }
  site.units[0].menus = menus
  return site
}

export async function measureConfiguration(app: App): Promise<Figure[]> {
  const { page, site } = app
  const list = configurationList(page)
  await page.goto(app.url)
  await logIn(app)
  await dashboardOf(page).waitUntilFilled()
  await page.waitForTimeout(1000)
  const opening = await timeUntilRow(page, '/configuration/20091-2/20085-0', 'Store name')
  const longOpening = await timeUntilRow(page, '/configuration/20091-12', 'Setting 1')

  const afterEqualPoll = await countChangedRows(page)
  // The watching starts before the value changes and is awaited after it, so that the poll which
  // brings the new value falls within the watched time.
  const counting = countChangedRows(page)
  site.units[0].row('20091-12', 'Setting 4').value = 9
  const afterChange = await counting

  await timeUntilRow(page, '/configuration/20091-7/20001-1', 'Case 1')
  // Started before the box is filled, as it waits for the input event. The typed text is in lower
  // case but the row is looked for as 'Case 955', because the comparison in the page is
  // case-sensitive.
  const found = timeUntilRow(page, undefined, 'Case 955')
  await list.searchBox.fill('case 955')
  const search = await found

  await page.goto(`${app.url}#/configuration/20091-13/20105-5`)
  const lines = page.getByTestId('audit-trail-content').locator('[aria-rowindex]')
  // The wheel acts on whatever is under the pointer, so the pointer is put over the lines first.
  await lines.first().hover()
  await page.mouse.wheel(0, 200_000)
  await page.waitForTimeout(500)
  const lineCount = await lines.count()

  // The first visits also bring code.
  await visitSettings(page, 10)
  const heapBefore = await measureHeap(page)
  await visitSettings(page, VISITS)
  const growth = ((await measureHeap(page)) - heapBefore) / 1024

  return [
    {
      name: 'Dashboard to the filled store settings, code included',
      value: opening.sinceStart,
      unit: 'ms',
      aim: 600,
    },
    {
      name: 'Reply to the first of 500 configuration rows',
      value: longOpening.sinceReply,
      unit: 'ms',
      aim: 300,
    },
    { name: '  places redrawn by an equal poll', value: afterEqualPoll, aim: 0 },
    { name: '  places redrawn by one changed value', value: afterChange, aim: 1 },
    {
      name: 'Search of 20 pages of 100 rows',
      value: search.sinceStart - TYPING_PAUSE_MS,
      unit: 'ms',
      aim: 600,
    },
    { name: 'Rows in the page of an audit trail of 10,000', value: lineCount, aim: 40 },
    {
      name: `Growth of the heap in ${VISITS} visits to the settings`,
      value: growth,
      unit: 'KB',
    },
  ]
}

async function visitSettings(page: Page, times: number) {
  for (let visit = 0; visit < times; visit += 1) {
    await timeUntilRow(page, '/configuration/20091-2/20085-0', 'Store name')
    // Leaving for another route makes the next call a new visit. Setting the same hash twice would
    // change nothing.
    await page.evaluate(() => {
      location.hash = '/reports'
    })
    await page.waitForTimeout(200)
  }
}

/** Timed inside the page, from going to the route or, without one, from the next keystroke. */
function timeUntilRow(page: Page, route: string | undefined, name: string) {
  return page.evaluate(
    async ([route, name, selector]) => {
      if (route) location.hash = route
      else await new Promise((resolve) => addEventListener('input', resolve))
      const start = performance.now()
      // Drops the replies recorded so far, so that an older one is not taken for the first reply.
      performance.clearResourceTimings()

      const rows = () => [...document.querySelectorAll(selector)]
      // The name must not be in a live row at the start, or the wait ends at once and the time
      // means nothing.
      while (!rows().some(({ textContent }) => textContent?.includes(name))) {
        await new Promise(requestAnimationFrame)
      }
      // The rows are in the page, and drawn by the next frame.
      await new Promise(requestAnimationFrame)
      const end = performance.now()
      const replies = performance
        .getEntriesByType('resource')
        .filter((entry) => entry.name.endsWith('xml.cgi'))
      // A reply ends at its start plus its duration: 100 + 40 gives 140. Without any reply the
      // minimum is Infinity and sinceReply is -Infinity, so that value is of use only where the
      // route asks the unit for data.
      const firstReply = Math.min(...replies.map(({ startTime, duration }) => startTime + duration))
      return { sinceStart: end - start, sinceReply: end - firstReply }
    },
    [route, name, LIVE_ROW] as const,
  )
}

/** A row counts once, however much of it changes; any element outside the rows counts too. */
function countChangedRows(page: Page) {
  return page.evaluate(
    async ([duration, selector]) => {
      const changed = new Set<Node>()
      const observer = new MutationObserver((changes) => {
        for (const { target } of changes) {
          const element = target instanceof Element ? target : target.parentElement
          // Two cells changed in one row both lead to the same row element, which the set holds
          // once. A text node has no closest(), hence the step to its parent above.
          changed.add(element?.closest(selector) ?? target)
        }
      })
      observer.observe(document.body, {
        subtree: true,
        childList: true,
        attributes: true,
        characterData: true,
      })
      await new Promise((resolve) => setTimeout(resolve, duration))
      observer.disconnect()
      return changed.size
    },
    [POLL_TURN_MS, LIVE_ROW] as const,
  )
}
