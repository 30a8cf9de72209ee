/*
 * Runs whole history queries against a simulated unit: start the query, poll its status, fetch the
 * file and decode it into samples. The file comes in pieces or, from an older unit, over HTTP, and
 * the main rules are checked for both ways. A unit has one current query, so a second one replaces
 * the first, and the tests make sure that a replaced, stalled or broken query fails and does not
 * hand over another query's data.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { groupBy } from '@/lib/lists'
import type { SiteRecord } from '../../../simulator/records'
import { olderSite, oneUnitSite } from '../../../simulator/sites/smallSites'
import type { RunningUnit } from '../../../simulator/startSite'
import { logInToSite } from '../../../testing/logInToSite'
import { XmlErrorCode } from '../wire/errorCodes'
import { resampleForCsv } from './historyCsv'
import { fetchHistoryData } from './historyData'
import { fetchHistoryConfig } from './pointConfig'
import { historySelectionId, toHistoryQueryPoints } from './pointSelection'

// The stall helper replaces Date.now, which would otherwise stay fast for the tests that follow.
afterEach(() => void vi.restoreAllMocks())

const HOUR = 3_600_000
const STATUS = { action: 'read_query_status' }

async function prepareQuery(site: SiteRecord, hours = 2, endsIn = -1) {
  const { main, url, user, units } = await logInToSite(site)
  const { cfgs } = await fetchHistoryConfig(url, user, false)
  const points = toHistoryQueryPoints(cfgs.slice(0, 8).map(historySelectionId), cfgs, url)
  // The range ends on a full hour, endsIn hours from the current one. With the defaults at 14:20
  // UTC it runs from 11:00 to 13:00, all in the past.
  const to = Math.floor(Date.now() / HOUR + endsIn) * HOUR
  const from = to - hours * HOUR
  const range = { startDate: new Date(from), endDate: new Date(to) }
  const progress: number[] = []
  const formats = { temperature: '4', pressure: '2' }
  // Each call starts a new query for the same points and range, so a test can let one query
  // replace another. All calls add to the same progress list.
  const run = () => fetchHistoryData(points, range, user, (p) => progress.push(p), formats, units)
  return { main, points, from, to, progress, run }
}

test.each([
  ['in pieces', oneUnitSite(), true],
  ['over HTTP', olderSite(), false],
])('the file comes %s, and holds what the unit logged', async (_, site, isInPieces) => {
  const { main, points, from, to, progress, run } = await prepareQuery(site, 10 * 24)
  const { sortedData } = await run()

  expect(sortedData.map(({ param }) => param)).toEqual(points)
  for (const { param, data } of sortedData) {
    // The simulator's own log is the measure: each time and value must come out as it was logged,
    // with no sample lost or added.
    const logged = main.logged(param.name, { from, to }).samples
    expect(
      data.map(({ time, dataValue }) => ({ time, value: dataValue })),
      param.name,
    ).toEqual(logged)
  }
  expect(progress).toEqual([50])
  expect(main.commands('read_query_data').length > 0).toBe(isInPieces)
  // Ten days of samples take more than one piece, so more than one get_file proves that the pieces
  // were joined.
  expect(main.commands('get_file').length > 1).toBe(isInPieces)
})

test('no minute has a value that was not measured, and none after now is written', async () => {
  const now = Date.now()
  const hour = (hours: number) => Math.floor(now / HOUR + hours) * HOUR
  const powerCut = { from: hour(-5), to: hour(-2) }
  // Logging began one minute before the hour -8, so that this hour is complete from its first
  // minute.
  const hasLoggedFor = now - hour(-8) + 60_000
  // 22 hours that end 12 hours ahead: the range begins at hour -10, before the logging, and
  // reaches well past now.
  const { run } = await prepareQuery(oneUnitSite({ powerCut, hasLoggedFor }), 22, 12)
  const [series] = resampleForCsv((await run()).sortedData, [])
  const hourly = groupBy(series?.data ?? [], ({ time }) => Math.floor((time - hour(0)) / HOUR))
  const filled = Array.from(hourly, ([hour, minutes]) => {
    const { length } = minutes.filter(({ dataValue }) => !Number.isNaN(dataValue))
    return [hour, minutes.length, length]
  })

  const lineOf = (hour: number, values: unknown) => [hour, 60, values]
  // Hours -10 and -9 lie before the logging and -5 to -3 in the power cut: they have all 60 lines
  // but no value. The running hour is left out, as its length depends on when the test runs.
  expect(filled.slice(0, -1)).toEqual([
    ...[-10, -9].map((hour) => lineOf(hour, 0)),
    ...[-8, -7, -6].map((hour) => lineOf(hour, 60)),
    ...[-5, -4, -3].map((hour) => lineOf(hour, 0)),
    ...[-2, -1].map((hour) => lineOf(hour, 60)),
  ])
  const last = series?.data.at(-1)
  expect(last?.dataValue).not.toBeNaN()
  // The last line belongs to the present minute, so the future hours of the range got no lines.
  expect(Math.abs(Number(last?.time) - now)).toBeLessThan(60_000)
})

test('a range that lies all in the future has no value, not even the latest one', async () => {
  // With one sample a day the latest may be many hours old, and it must not be carried forward
  // into the range.
  const { run } = await prepareQuery(oneUnitSite({ sampleRate: 24 * 3600 }), 1, 2)
  expect((await run()).sortedData.flatMap(({ data }) => data)).toEqual([])
})

test("the range is asked for on the unit's clock", async () => {
  const { main, from, run } = await prepareQuery(oneUnitSite({ clockAhead: 90_000 }))
  await run()
  const ahead =
    Number(main.commands('start_history_query')[0]?.attributes.start_epoch) - from / 1000
  // The command has its time in seconds. 90 s is as far from a whole minute as can be, so an
  // offset rounded to minutes would miss by 30 s. The tolerance covers the time that the measuring
  // takes.
  expect(Math.abs(ahead - 90)).toBeLessThan(5)
})

test('three lost status reads are forgiven', async () => {
  const { main, run } = await prepareQuery(oneUnitSite())
  // Three is the limit: the table of failures below has a fourth lost read, which fails the call.
  main.trouble('http-500', { ...STATUS, times: 3 })
  expect((await run()).sortedData).toHaveLength(8)
})

test.each([
  ['in pieces', oneUnitSite(), 'get_file'],
  ['over HTTP', olderSite(), 'history.pge'],
])("a file that comes %s is dropped when another user's query has replaced it", async (...row) => {
  const [, site, file] = row
  const { main, run } = await prepareQuery(site)
  const release = main.hold({ action: file })
  const ours = run()
  // Two until it is complete, and one before the file.
  await expect.poll(() => main.commands(STATUS.action)).toHaveLength(3)
  // The second query gets its file while the first still waits for its own, so the hold catches
  // only one command. When released, the first must notice that the file is no longer its own.
  await run()
  release()
  await expect(ours).rejects.toThrow('t5215')

  main.planQuery('stalls')
  // The expectation is attached before anything is awaited, or the rejection could arrive with
  // nobody to handle it. The third start is this query's, so the next run replaces it while it is
  // still stalled.
  const replacedAtOnce = expect(run()).rejects.toThrow('t5215')
  await expect.poll(() => main.commands('start_history_query')).toHaveLength(3)
  await run()
  await replacedAtOnce
})

test('a unit that forgets a query when it is done hands over the file all the same', async () => {
  const { main, run } = await prepareQuery(oneUnitSite())
  // The first two status reads are answered as usual, and every later one says that the query is
  // unknown. By then the query is complete, so this must not count as a replacement.
  main.trouble({ error: XmlErrorCode.MISMATCH_QUERY_ID }, { ...STATUS, after: 2, times: Infinity })
  expect((await run()).sortedData).toHaveLength(8)
})

const piece = (offset: number) => ({
  reply: `<resp error="0" done="0" offset="${offset}"><encodedfile><b64>AAAA</b64></encodedfile></resp>`,
})

/**
 * Says that the file is complete but has no encoded content, only what the case puts in.
 */
const lastPiece = (content: string) => ({ reply: `<resp error="0" done="1">${content}</resp>` })

function stall(unit: RunningUnit) {
  unit.planQuery('stalls')
  // The real clock is kept before the spy takes its place, or the replacement would call itself
  // without end.
  const now = Date.now
  const looks = () => unit.commands(STATUS.action).length
  const before = looks()
  // Each status read since the stall began moves the clock on by three minutes, so after two it is
  // six minutes ahead. The time limit is reached without real waiting.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + (looks() - before) * 180_000)
}

// biome-ignore format: a table reads best with one row to a line
test.each<[string, SiteRecord, (unit: RunningUnit) => unknown, string]>([
  ['the status "error"', oneUnitSite(), (unit) => unit.planQuery('fails'), 't4400'],
  ['an error text', oneUnitSite(), (unit) => unit.planQuery({ errorMessage: 'Disk full' }), 'Disk full'],
  ['a query that stalls', olderSite(), stall, 't4401'],
  ['a fourth lost status read', oneUnitSite(), (unit) => unit.trouble('empty-body', { ...STATUS, times: 4 }), 'Unexpected'],
  ['replies without a status', oneUnitSite(), (unit) => unit.trouble({ bend: 'missing', fields: ['status'] }, { ...STATUS, times: 4 }), 't4400'],
  ['a piece without its content', oneUnitSite(), (unit) => unit.trouble(lastPiece('<num_bytes>704</num_bytes>'), { action: 'get_file' }), 't4402'],
  ['a file that is replaced between two pieces', oneUnitSite({ pieceSize: 528 }), (unit) => unit.trouble(lastPiece('<enc_bytes>704</enc_bytes>'), { action: 'get_file', after: 1 }), 't4402'],
  ['an offset that stays', oneUnitSite(), (unit) => unit.trouble(piece(0), { action: 'get_file' }), 'continues'],
  ['an offset that goes back', oneUnitSite(), (unit) => [8, 4].map((to) => unit.trouble(piece(to), { action: 'get_file' })), 't4402'],
  ['an HTTP failure', olderSite(), (unit) => unit.trouble('http-500', { action: 'history.pge' }), 't4402'],
])("%s fails the call, although the former query's file is there", async (_, site, cause, message) => {
  const { main, run } = await prepareQuery(site)
  // A first query that succeeds leaves its file on the unit. Only then is the trouble set up, so a
  // failure that went unnoticed would show as old data in place of an error.
  await run()
  cause(main)
  await expect(run()).rejects.toThrow(message)
})
