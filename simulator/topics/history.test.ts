/*
 * Checks the history of simulated units from the client's side: how points are listed, how a query
 * runs and what its page file holds. The query tests start a site, ask for a range on the unit's
 * clock and then read the status until the file has been written, since it is those reads that
 * move a query on. The file is taken apart at fixed byte offsets, or compared with what the unit
 * itself reports. One test encodes samples directly, without a unit.
 */
import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { largeSite } from '../sites/largeSite'
import { withUnits } from '../sites/shorthand'
import { oneUnitSite } from '../sites/smallSites'
import { olderSupermarket, stillSupermarket } from '../sites/supermarket'
import type { RunningUnit } from '../startSite'
import { ask, download, recordsAt } from '../testClient'
import { element } from '../wire/xml'
import type { QueryCourse } from './history'
import { encodePages } from './historyPages'

/**
 * A page is 512 bytes of coded samples and a trailer of 16, in which the tests read the start at
 * byte 516, the stop at 520 and the point's index at 524.
 */
const PAGE_SIZE = 528

/** Asks for the last day of points on the list's first page. */
async function startQuery(unit: RunningUnit, ...names: string[]) {
  // Without a start_point an older unit lists its first 100 points, so a name further down would
  // not be found.
  const list = await ask(unit, 'read_history_cfg')
  const asked = recordsAt(list, 'history_cfg').filter(({ name = '' }) => names.includes(name))
  // The range ends at the unit's own present, which differs from the computer's when the unit's
  // clock runs ahead.
  const stop_epoch = Number(list.attributes.current_secs)
  const range = { start_epoch: stop_epoch - 24 * 3600, stop_epoch }
  const points = asked.map((point) => element('pt', { id: point.hist_index, nt: point.nodetype }))
  const started = await ask(unit, 'start_history_query', range, [element('points', {}, points)])
  const { operation, query_id } = started.attributes
  const look = async () => (await ask(unit, 'read_query_status', { query_id })).attributes
  // A function, because each look counts: without a planned course, it is the second one that
  // writes the file.
  return { point: asked[0], operation, look }
}

test('samples are written as whole values, deltas, repeats and gaps', () => {
  // 610 is 0x0262 behind the mark 0x80, 613 a delta of 3, and its two repeats are 7d02. 300 lies
  // 313 lower, more than a delta may be, so it is written whole. The first gap is 0x82 and 7d02
  // repeats it twice. After a gap there is nothing to subtract from, so -5 is whole again.
  const samples = [610, 613, 613, 613, 300, undefined, undefined, undefined, -5]
  const [page] = encodePages({ index: 7, start: 1000, rate: 60, width: 2, samples })

  expect(page?.toString('hex', 0, 15)).toBe(
    '800262' + '03' + '7d02' + '80012c' + '827d02' + '80fffb',
  )
  // The stop lies one interval after the last of the nine samples: 1000 + 9 * 60 = 1540.
  expect([page?.readInt32BE(516), page?.readInt32BE(520), page?.readInt16BE(524)]).toEqual([
    1000, 1540, 7,
  ])
})

test.each([
  ['G08.095.012', 100, '100'],
  ['G09.000.154', 'all', '0'],
  ['G10.001.002', 'all', '0'],
])('asked for its points from 100, %s lists %s', async (software, count, first) => {
  const [unit] = (await siteForTest(withUnits(largeSite(), { software }))).units
  // The older software answers with one page from start_point on, the newer two with the whole
  // list from index 0.
  const answer = await ask(unit, 'read_history_cfg', { start_point: 100 })
  const points = recordsAt(answer, 'history_cfg')
  const total = Number(answer.attributes.total_points)

  // The list has to be much longer than a page, or 100 points could pass for all of them.
  expect(total).toBeGreaterThanOrEqual(1000)
  expect([points.length, points[0]?.hist_index]).toEqual([count === 'all' ? total : count, first])
})

test('a query collects, then leaves pages that cover its range, newest first', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const configuration = await ask(unit, 'read_history_cfg')
  const point = recordsAt(configuration, 'history_cfg').find(
    ({ devicename }) => devicename === 'Fresh meat',
  )
  const stop_epoch = Number(configuration.attributes.current_secs) - 60
  const start_epoch = stop_epoch - 3 * 24 * 3600
  const points = element('points', {}, [
    element('pt', { id: point?.hist_index, nt: point?.nodetype }),
  ])
  const started = await ask(unit, 'start_history_query', { start_epoch, stop_epoch }, [points])
  const { query_id } = started.attributes
  const status = async (id = query_id) =>
    (await ask(unit, 'read_query_status', { query_id: id })).attributes

  // A wrong id is refused before the look is counted, so the query still needs both of its looks
  // below.
  expect(await status('1')).toMatchObject({ error: '32' })
  expect([await status(), await status()]).toMatchObject([
    { status: 'active' },
    { status: 'complete' },
  ])

  const file = await download(unit, { filename: 'history.pge', access_area: 'ramdisk_html' })
  const overHttp = await fetch(`${unit.baseUrl}/history.pge`)
  expect(Buffer.from(await overHttp.arrayBuffer())).toEqual(file)

  const pageStarts = Array.from({ length: file.length / PAGE_SIZE }, (_, page) => page * PAGE_SIZE)
  const starts = pageStarts.map((at) => file.readInt32BE(at + 516))
  const stops = pageStarts.map((at) => file.readInt32BE(at + 520))
  expect(starts.length).toBeGreaterThan(2)
  // Pages run from new to old, so each one after the first must stop exactly where the page before
  // it in the file starts.
  expect(stops.slice(1)).toEqual(starts.slice(0, -1))
  // The start of the range is rounded down to the sampling rate, so the oldest page may begin a
  // little early.
  expect(starts.at(-1)).toBeLessThanOrEqual(start_epoch)
  expect(stops[0]).toBeGreaterThanOrEqual(stop_epoch)
  // Tenths of a degree Fahrenheit: a chilled case lies between 30 and 45.
  expect(file.readInt16BE(1)).toSatisfy((raw) => raw > 300 && raw < 450)
})

test.each<[QueryCourse, string, boolean]>([
  [{ looks: 3 }, 'Succeed; active 1; active 2; complete 3', true],
  ['stalls', 'Succeed; active 2; active 2; active 2', false],
  ['fails', 'Succeed; error 0; error 0; error 0', false],
  [{ errorMessage: 'Disk full' }, 'Succeed; Disk full 0; Disk full 0; Disk full 0', false],
  ['refused', 'Failed; ; ;', false],
])('a query planned as %j, and the next one', async (course, wanted, leavesFile) => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  // The next start uses the course up, which is why the query at the end of this test completes in
  // the usual two looks.
  unit.planQuery(course)
  const { operation, look } = await startQuery(unit, 'Outdoor temp', 'Aisles', 'Checkouts')
  // With three points, the first look of three gives ceil(3 * 1/3) = 1. A stalled query stands at
  // half, and 1.5 is rounded up to 2.
  const looks = [await look(), await look(), await look()].map((each) =>
    [each.error_msg ?? each.status, each.points_collected].join(' ').trim(),
  )

  // A refused start gives no query id, so its looks have neither status nor count. The outer trim
  // removes the blank that the join leaves behind the last semicolon.
  expect([operation, ...looks].join('; ').trim()).toBe(wanted)
  expect(unit.files.has('ramdisk_html/history.pge')).toBe(leavesFile)
  const next = await startQuery(unit, 'Outdoor temp')
  await next.look()
  expect(await next.look()).toMatchObject({ status: 'complete' })
})

test('a point that began late starts there, at its own rate, and a test reads the same', async () => {
  // In milliseconds. A time that missed the shift between the two clocks would be 90 s off and
  // fail below.
  const clockAhead = 90_000
  const [unit] = (await siteForTest(withUnits(stillSupermarket(), { clockAhead }))).units
  const { point, look } = await startQuery(unit, 'Heat reclaim water')
  await look()
  await look()
  const file = await download(unit, { filename: 'history.pge', access_area: 'ramdisk_html' })
  const range = { from: 0, to: Date.now() }
  const { samples, min, max } = unit.logged('Heat reclaim water', range)
  // The file holds tenths of a degree Fahrenheit, so the value to compare it with is read in
  // imperial units.
  const [first] = unit.logged('Heat reclaim water', { ...range, imperial: true }).samples

  expect(point?.actual_sample_rate).toBe('600')
  // Samples lie on multiples of the rate, so the first comes up to 600 s after the logging began.
  expect(file.readInt32BE(516) - Number(point?.start_epoch)).toSatisfy((s) => s >= 0 && s < 600)
  expect(first).toEqual({
    time: file.readInt32BE(516) * 1000 - clockAhead,
    value: file.readInt16BE(1) / 10,
  })
  // Six hours hold 36 intervals of 600 s; whether a 37th sample fits depends on how the ends fall.
  expect(samples.length).toBeOneOf([36, 37])
  // A precision of -0.3 allows a difference of 10^0.3 / 2, just under 1 either way.
  expect([min, max]).toEqual([expect.closeTo(51, -0.3), expect.closeTo(53, -0.3)])
})

test('the older store lists over a hundred points, and its file comes through the proxy', async () => {
  const site = await siteForTest(olderSupermarket())
  const [unit] = site.units
  const { look } = await startQuery(unit, 'Dairy 1: u17 Ther air')
  await look()
  await look()
  const { token, deviceGuid, companyGuid } = site.proxy
  // The file, the unit's address and both GUIDs travel as base64 JSON in the one parameter `q`.
  const locator = { request: 'history.pge', address: unit.host, deviceGuid, companyGuid }
  const response = await fetch(
    `http://${site.proxy.proxyAddress}/sm-xmlv2?q=${btoa(JSON.stringify(locator))}`,
    {
      headers: { authorization: `Bearer ${token}` },
    },
  )

  // A page from 100 on that is not empty proves that there are more than 100 points.
  const secondPage = await ask(unit, 'read_history_cfg', { start_point: 100 })
  expect(recordsAt(secondPage, 'history_cfg')).not.toEqual([])
  expect(Buffer.from(await response.arrayBuffer())).toEqual(
    unit.files.get('ramdisk_html/history.pge'),
  )
})
