import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { largeSite } from '../sites/largeSite'
import { oneUnitSite } from '../sites/smallSites'
import { ask, download, recordsAt } from '../testClient'
import { element } from '../wire/xml'
import { encodePages } from './historyPages'

const PAGE_SIZE = 528

test('samples are written as whole values, deltas, repeats and gaps', () => {
  const samples = [610, 613, 613, 613, 300, undefined, undefined, undefined, -5]
  const [page] = encodePages({ index: 7, start: 1000, rate: 60, width: 2, samples })

  expect(page?.toString('hex', 0, 15)).toBe(
    '800262' + '03' + '7d02' + '80012c' + '827d02' + '80fffb',
  )
  expect([page?.readInt32BE(516), page?.readInt32BE(520), page?.readInt16BE(524)]).toEqual([
    1000, 1540, 7,
  ])
})

test('the list of points comes in pages of a hundred', async () => {
  const [unit] = (await siteForTest(largeSite())).units
  const answer = await ask(unit, 'read_history_cfg', { start_point: 100 })
  const points = recordsAt(answer, 'history_cfg')

  expect(Number(answer.attributes.total_points)).toBeGreaterThan(900)
  expect([points.length, points[0]?.hist_index]).toEqual([100, '100'])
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
  expect(stops.slice(1)).toEqual(starts.slice(0, -1))
  expect(starts.at(-1)).toBeLessThanOrEqual(start_epoch)
  expect(stops[0]).toBeGreaterThanOrEqual(stop_epoch)
  // Tenths of a degree Fahrenheit: a chilled case lies between 30 and 45.
  expect(file.readInt16BE(1)).toSatisfy((raw) => raw > 300 && raw < 450)
})
