/*
 * Checks the HACCP report and the system report, as a client requests and downloads them. The
 * HACCP tests compare the report with the schedule and the logged samples, and make sure that
 * later changes leave a past day alone. The system report tests cover where the file lies on newer
 * and older units. Times here are in milliseconds, unlike in the history tests, and become seconds
 * only in the query.
 */
import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { olderSite, oneUnitSite } from '../sites/smallSites'
import { stillSupermarket, supermarket } from '../sites/supermarket'
import type { RunningUnit } from '../startSite'
import { ask, download, recordsAt } from '../testClient'
import { childrenNamed, element } from '../wire/xml'

const HOUR = 3600_000
const DAY = 24 * HOUR
const TEMP = '/veltrona/sm_ramdisk/html/temp/'

function startHaccp(unit: RunningUnit, from: number) {
  const range = { start_epoch: from / 1000, stop_epoch: (from + DAY) / 1000 }
  return ask(unit, 'start_history_query', { haccp_file: 1, ...range })
}

/**
 * Follows a client's order: start the query, ask twice for its status, have the file made ready
 * and only then download it from the place the unit names.
 */
async function haccpLines(unit: RunningUnit, from: number) {
  const { query_id } = (await startHaccp(unit, from)).attributes
  await ask(unit, 'read_query_status', { query_id })
  await ask(unit, 'read_query_status', { query_id })
  const asked = { filename: 'haccp_report.csv', access_area: 'user', offset: 0 }
  const { filename, access_area } = (await ask(unit, 'get_file', asked)).attributes
  return String(await download(unit, { filename, access_area })).split('\n')
}

/**
 * Gives the cells of every line for one case, without the name. A case has two such lines, first
 * the 24 hourly values and then the defrost flags. The comma in the test keeps 'Dairy 1' from
 * matching 'Dairy 10'.
 */
function cellsOf(lines: string[], name: string) {
  return lines.filter((line) => line.startsWith(`${name},`)).map((line) => line.split(',').slice(1))
}

test.each([
  ['live', supermarket],
  ['still', stillSupermarket],
])('schedule, history and HACCP report of the %s store agree', async (_, store) => {
  const [unit] = (await siteForTest(store())).units
  // Midnight UTC two days ago, so the whole day is past. The range stops a millisecond short of
  // the next midnight, to leave out that day's first sample.
  const from = (Math.floor(Date.now() / DAY) - 2) * DAY
  const range = { from, to: from + DAY - 1 }
  const lines = await haccpLines(unit, from)
  const [values = [], flags = []] = cellsOf(lines, 'Dairy 1')
  const schedule = childrenNamed(await ask(unit, 'read_schedule'), 'device').find(
    ({ attributes }) => attributes.name === 'Defrost A',
  )
  const planned = recordsAt(schedule ?? element('none'), 'schedules', 'schedules', 'sch_detail')
  const isPlanned = (time: number) => {
    const clock = new Date(time).toTimeString().slice(0, 5)
    // Times such as '09:30' compare correctly as text because they are padded to equal length. The
    // end is excluded, so a defrost until 10:00 no longer counts at 10:00.
    return planned.some(({ on_time = '', off_time = '' }) => on_time <= clock && clock < off_time)
  }
  const states = unit.logged('Dairy 1: --- Defrost State', range).samples
  const defrosting = states.filter(({ value }) => value).map(({ time }) => time)
  const air = unit.logged('Dairy 1: u17 Ther air', range).samples

  // Cuts the century off: '2031-03-07' becomes '31-03-07', which the report shows as 07/03/31.
  const [year, month, day] = new Date(from).toISOString().slice(2, 10).split('-')
  expect(lines.slice(1, 4)).toEqual([
    'Store:Harbour Road Market',
    'Unit,0',
    `Date,${day}/${month}/${year}`,
  ])
  // Without this, a store that never defrosts would pass the comparisons below with empty lists.
  expect(defrosting).not.toEqual([])
  expect(defrosting).toEqual(states.map(({ time }) => time).filter(isPlanned))
  // Turns the flags into the hours marked Y. A defrost covers several samples in an hour, and the
  // set counts that hour once.
  expect(flags.flatMap((flag, hour) => (flag === 'Y' ? hour : []))).toEqual([
    ...new Set(defrosting.map((time) => Math.floor((time - from) / HOUR))),
  ])
  const hourly = air.filter(({ time }) => time % HOUR === 0)
  // A missing value on either side becomes NaN, which `Math.max` passes on, so the check fails
  // rather than skipping that hour.
  const errors = hourly.map(({ value = Number.NaN }, hour) =>
    Math.abs(value - Number(values[hour])),
  )
  // One is shown in tenths of a degree Celsius, the other stored in tenths Fahrenheit.
  expect(Math.max(...errors)).toBeLessThan(0.09)
})

test.each([
  ['live', supermarket, DAY],
  ['still', stillSupermarket, 0],
])("in the %s store, what is set now leaves yesterday's report as it was", async (...row) => {
  // The first entry only serves the title.
  const [, store, ahead] = row
  const site = await siteForTest(store())
  const [unit] = site.units
  const set = (list: string, name: string, value: number) => {
    unit.row(list, name, { device: 'Dairy 1' }).value = value
  }
  set('20018-2', 'Start defrost', 1)
  // The live store moves on a day, so the defrost just started falls in the report for yesterday.
  // The still store stays where it is.
  site.advanceClock(ahead)
  const now = Date.now() + ahead
  const read = () => haccpLines(unit, (Math.floor(now / DAY) - 1) * DAY)
  const airNow = () =>
    unit.logged('Dairy 1: u17 Ther air', { from: now - HOUR, to: now + HOUR }).max
  // Read before anything else is set, as the reference for both checks at the end.
  const before = { lines: await read(), air: airNow() }

  set('20018-1', '*Setpoint', 20)
  set('20018-2', 'Start defrost', 1)
  site.advanceClock(HOUR / 2)
  expect(await read()).toEqual(before.lines)
  // Shows that the new setpoint and defrost did take effect, as otherwise an unchanged report
  // would prove nothing.
  expect(airNow() - before.air).toBeGreaterThan(10)
})

test('HACCP hours are empty while a case is offline, and when they are still to come', async () => {
  const [unit] = (await siteForTest(stillSupermarket())).units
  // The thirteenth hour began ten minutes ago.
  const from = Math.floor(Date.now() / 1000) * 1000 - 12 * HOUR - 600_000
  // Hours count from `from`, not from midnight. Flowers has 13 filled cells, up to the hour now
  // running. Deli counter has 10: its tenth hour began 3 hours 10 minutes ago, and the eleventh,
  // an hour later, is already empty.
  const lines = await haccpLines(unit, from)
  const filled = (name: string) => cellsOf(lines, name)[0]?.map((cell) => (cell ? 'x' : '.'))

  expect(filled('Flowers')?.join('')).toBe('x'.repeat(13).padEnd(24, '.'))
  expect(filled('Deli counter')?.join('')).toBe('x'.repeat(10).padEnd(24, '.'))
})

// The file is reached either by area or by directory, depending on the unit, and the other way has
// to fail.
test.each([
  [{}, { access_area: 'ramdisk' }, { directory: TEMP }],
  [{ reportNamesNoArea: true }, { directory: TEMP }, { access_area: 'ramdisk' }],
])('the system report of %j lies in %j alone', async (changes, place, otherPlace) => {
  const [unit] = (await siteForTest(oneUnitSite(changes))).units
  const { attributes } = await ask(unit, 'read_report')
  const text = String(await download(unit, { filename: 'report.txt', ...place }))

  expect(attributes.filename).toBe('temp/report.txt')
  expect(attributes.access_area).toBe('access_area' in place ? place.access_area : undefined)
  expect(text).toMatch(/Unit 0: Main.*Dairy 1 [^\n]* 9\.1 °C/s)
  await expect(download(unit, { filename: 'report.txt', ...otherPlace })).rejects.toThrow()
  // The name in the answer includes 'temp/', so it does not work together with a place. The bare
  // name does.
  await expect(download(unit, { filename: attributes.filename, ...place })).rejects.toThrow()
})

test('a G08 unit serves its system report over HTTP, and has no HACCP report', async () => {
  const [unit] = (await siteForTest(olderSite())).units
  const { operation, filename } = (await ask(unit, 'read_report')).attributes

  expect(operation).toBe('Success')
  expect(await (await fetch(`${unit.baseUrl}/${filename}`)).text()).toContain('G08.095.012')
  // The query itself is refused, so there is no report to wait for or fetch.
  expect((await startHaccp(unit, DAY)).attributes.error).toBe('22')
})
