/*
 * Measures the diagnostics page with a log of 20,000 rows: from the last chunk's arrival to the
 * first rows, then sorting and searching. untilRowsChange starts watching the table, performs an
 * action and returns the page's time once other rows are drawn; timeFrom sets that against the
 * time of the event which the action caused. All times are brought to the page's own clock before
 * they are subtracted.
 */
import type { Page, Request } from 'playwright'
import { diagnosticsPage } from '../flows/pages/diagnostics'
import { enter } from '../flows/support/enter'
import type { App } from '../flows/support/fixtures'
import { oneUnitSite } from '../simulator/sites/smallSites'
import type { Figure } from './figures'

const TYPING_PAUSE_MS = 500

export function longLogSite() {
  return oneUnitSite({ logLength: 20_000 })
}

/** Each time runs to the end of a drawn frame. */
export async function measureDiagnostics(app: App): Promise<Figure[]> {
  const { page, url } = app
  const log = diagnosticsPage(page)
  await enter(app, '/information')
  const chunks: Request[] = []
  page.on('request', (request) => {
    if (request.postData()?.includes('get_file')) chunks.push(request)
  })
  // Held before the page opens, so that the log cannot arrive before the table is being watched.
  const release = app.site.units[0].hold({ action: 'export_diagnostic_log' })
  await page.goto(`${url}#/diagnostics`)
  await log.search.waitFor()

  const drawnAt = await untilRowsChange(page, async () => release())
  // startTime counts from the epoch and responseEnd from startTime, so timeOrigin is taken off:
  // 1,000,500 + 40 - 1,000,000 gives 540 on the page's clock. With no chunk the figure becomes
  // NaN.
  const { startTime, responseEnd } = chunks.at(-1)?.timing() ?? { startTime: NaN, responseEnd: 0 }
  const lastChunkAt = startTime + responseEnd - (await page.evaluate(() => performance.timeOrigin))

  const sorts: number[] = []
  for (const heading of ['Message', 'Application', 'Timestamp']) {
    sorts.push(await timeFrom(page, 'click', () => log.heading(heading).click()))
  }
  // With the debug rows shown already, only the search's outcome changes the table.
  await log.switchDebug()
  const search = await timeFrom(page, 'input', () => log.search.fill('mail not sent'))

  return [
    {
      name: 'Last chunk to the first page of a log of 20,000 rows',
      value: drawnAt - lastChunkAt,
      unit: 'ms',
      aim: 1000,
    },
    { name: '  slowest sort', value: Math.max(...sorts), unit: 'ms', aim: 200 },
    { name: '  search, after its pause', value: search - TYPING_PAUSE_MS, unit: 'ms', aim: 500 },
  ]
}

async function timeFrom(page: Page, event: string, act: () => Promise<void>) {
  const heard = await page.evaluateHandle((event) => {
    const heard = { at: 0 }
    // Writes into the object behind the handle, which is read after the action. A later event of
    // the same kind would overwrite the time.
    addEventListener(event, ({ timeStamp }) => Object.assign(heard, { at: timeStamp }), true)
    return heard
  }, event)
  return (await untilRowsChange(page, act)) - (await heard.jsonValue()).at
}

/** The page's time when it has drawn other rows. */
async function untilRowsChange(page: Page, act: () => Promise<void>) {
  const watch = await page.evaluateHandle(() => {
    const read = () => document.querySelector('#diagnostics-log-table tbody')?.textContent
    const before = read()
    const drawnAt = (async () => {
      while (read() === before) await new Promise(requestAnimationFrame)
      await new Promise((resolve) => setTimeout(resolve))
      return performance.now()
    })()
    // The promise is wrapped in an object because a bare one would be awaited by evaluateHandle,
    // and the action that changes the rows would never start.
    return { drawnAt }
  })
  await act()
  return watch.evaluate(({ drawnAt }) => drawnAt)
}
