/*
 * Measures how the alarm list copes with 5,000 cleared alarms and returns the results as figures.
 * One page goes through the whole run, so the steps depend on each other: a tab is opened and
 * timed, polls run, 100 alarms come and go between two heap readings, the list is scrolled to its
 * end, and the separate log is paged. The simulated site and the page change in step, because the
 * alarms are raised on the site object and then awaited in the table.
 */
import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { alarmList, clearedAlarmsLog } from '../flows/pages/alarms'
import { logIn } from '../flows/pages/loginPage'
import { mainLayout } from '../flows/pages/mainLayout'
import type { App } from '../flows/support/fixtures'
import type { SiteRecord } from '../simulator/records'
import { largeSite, withClearedAlarms } from '../simulator/sites/largeSite'
import type { Figure } from './figures'
import { measureHeap } from './heap'
import { findLongestTask } from './inPage'

const CLEARED_COUNT = 5000
const CHANGES = 100

export function longAlarmListSite(): SiteRecord {
  return withClearedAlarms(largeSite(), CLEARED_COUNT)
}

export async function measureAlarms(app: App): Promise<Figure[]> {
  const { page, site } = app
  const list = alarmList(page)
  const [first] = site.units
  first.clearAlarm(first.raiseAlarm({ name: 'Door open' }))
  await page.goto(app.url)
  await logIn(app)
  await mainLayout(page).goTo(en.t152)
  await list.footer.getByText('of 500').waitFor()
  await page.waitForTimeout(1000)

  // Not awaited yet: the listener has to be in the page before the click on the next line, and the
  // promise settles only after that click.
  const shown = timeFromClickUntil(page, 'Door open')
  await mainLayout(page).tab(en.t1).click()
  const opening = await shown
  await list.footer.getByText(`of ${CLEARED_COUNT + 1}`).waitFor()
  const longestTask = await findLongestTask(page, 10_000)

  const heapBefore = await measureHeap(page)
  for (let change = 1; change <= CHANGES; change++) {
    first.clearAlarm(first.raiseAlarm({ name: `Change ${change}` }))
    // Sooner than the next poll.
    await list.refreshButton.dispatchEvent('click')
    // The names go up, so a prefix cannot end the wait early: 'Change 1' is awaited before 'Change
    // 10' exists.
    await page.waitForFunction(isInTable, `Change ${change}`)
  }
  const growth = (await measureHeap(page)) - heapBefore

  const dragged = Date.now()
  await list.scrollToEnd()
  // The back reference asks for the same number twice, as in '5101 of 5101' once 100 changes have
  // joined the 5,001.
  await list.footer.getByText(/(\d+) of \1$/).waitFor({ timeout: 120_000 })
  const filling = Date.now() - dragged

  await page.goto(`${app.url}#/cleared-alarms`)
  await clearedAlarmsLog(page).rows.first().waitFor()
  const turned = timeFromClickUntil(page, `Change ${CHANGES - 20}`)
  await clearedAlarmsLog(page).nextPageButton.click()

  return [
    { name: 'Click to the first of 5,000 cleared alarms', value: opening, unit: 'ms', aim: 500 },
    { name: '  longest task in 10 s of polls', value: longestTask, unit: 'ms', aim: 50 },
    { name: '  growth of the heap in 100 changes', value: growth / 1024, unit: 'KB', aim: 5120 },
    { name: '  drag to the end, to the last rows', value: filling, unit: 'ms' },
    { name: '  click to the next page of their log', value: await turned, unit: 'ms', aim: 100 },
  ]
}

function isInTable(text: string) {
  return document.querySelector('[role=table]')?.textContent?.includes(text)
}

/** Timed inside the page, to the frame that draws the text. */
function timeFromClickUntil(page: Page, text: string) {
  return page.evaluate(async (text) => {
    // Listening in the capture phase hears the click even if a handler further down stops it.
    const click = await new Promise<Event>((resolve) => addEventListener('click', resolve, true))
    while (!document.body.textContent?.includes(text)) await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
    return performance.now() - click.timeStamp
  }, text)
}
