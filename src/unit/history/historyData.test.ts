import { afterEach, expect, test, vi } from 'vitest'
import type { SiteRecord } from '../../../simulator/records'
import { olderSite, oneUnitSite } from '../../../simulator/sites/smallSites'
import type { RunningUnit } from '../../../simulator/startSite'
import { logInToSite } from '../../../testing/logInToSite'
import { fetchHistoryData } from './historyData'
import { fetchHistoryConfig } from './pointConfig'
import { historySelectionId, toHistoryQueryPoints } from './pointSelection'

afterEach(() => void vi.restoreAllMocks())

const HOUR = 3_600_000
const STATUS = { action: 'read_query_status' }

async function prepareQuery(site: SiteRecord, hours = 2) {
  const { main, url, user, units } = await logInToSite(site)
  const { cfgs } = await fetchHistoryConfig(url, user, false)
  const points = toHistoryQueryPoints(cfgs.slice(0, 8).map(historySelectionId), cfgs, url)
  const to = Math.floor(Date.now() / HOUR - 1) * HOUR
  const from = to - hours * HOUR
  const range = { startDate: new Date(from), endDate: new Date(to) }
  const progress: number[] = []
  const formats = { temperature: '4', pressure: '2' }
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
    // The difference of the clocks is known to a second only, which may move a sample by a minute.
    const logged = main.logged(param.name, { from: from + 1000, to: to - 1000 }).samples
    const values = data.map(({ dataValue }) => dataValue).join()
    expect(values.includes(logged.map(({ value }) => value).join()), param.name).toBe(true)
  }
  expect(progress).toEqual([50])
  expect(main.commands('read_query_data').length > 0).toBe(isInPieces)
  expect(main.commands('get_file').length > 1).toBe(isInPieces)
})

test("the range is asked for on the unit's clock", async () => {
  const { main, from, run } = await prepareQuery(oneUnitSite({ clockAhead: 90_000 }))
  await run()
  const ahead =
    Number(main.commands('start_history_query')[0]?.attributes.start_epoch) - from / 1000
  expect(Math.abs(ahead - 90)).toBeLessThan(5)
})

test('three lost status reads are forgiven', async () => {
  const { main, run } = await prepareQuery(oneUnitSite())
  main.trouble('http-500', { ...STATUS, times: 3 })
  expect((await run()).sortedData).toHaveLength(8)
})

const piece = (offset: number) => ({
  reply: `<resp error="0" done="0" offset="${offset}"><encodedfile><b64>AAAA</b64></encodedfile></resp>`,
})

const lastPiece = (content: string) => ({ reply: `<resp error="0" done="1">${content}</resp>` })

function stall(unit: RunningUnit) {
  unit.planQuery('stalls')
  const now = Date.now
  const looks = () => unit.commands(STATUS.action).length
  const before = looks()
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
  await run()
  cause(main)
  await expect(run()).rejects.toThrow(message)
})
