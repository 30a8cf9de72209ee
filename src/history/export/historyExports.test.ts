/*
 * Checks the CSV and HST exports against a simulated unit whose log is known. exportAt fixes the
 * clock, logs in, runs both exporters on one selection with the saving mocked, and then queries
 * the same points once more as live data. The CSV's lines must match those that expectedLines
 * works out from the unit's own samples, and a chart drawn from the HST file must match one drawn
 * from the live answer. Each row of the table runs twice, at different milliseconds of a second,
 * and must give the same lines.
 */
import { parse } from 'csv-parse/sync'
import { afterEach, expect, test, vi } from 'vitest'
import { saveFile } from '@/lib/saveFile'
import { fetchHistoryData } from '@/unit/history/historyData'
import { fetchHistoryConfig } from '@/unit/history/pointConfig'
import { historySelectionId, toHistoryQueryPoints } from '@/unit/history/pointSelection'
import { formatDateTime, getUnitPreferences } from '@/unit/site/preferences'
import type { UnitRecord } from '../../../simulator/records'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import type { RunningUnit } from '../../../simulator/startSite'
import { logInToSite } from '../../../testing/logInToSite'
import { createDrawing } from '../state/drawing'
import { exportHistoryCsv, exportHistoryHst } from './historyExports'
import { readHstFile } from './hstFile'

vi.mock('@/lib/saveFile')
afterEach(() => void vi.useRealTimers())

const [MINUTE, HOUR] = [60_000, 3_600_000]
/** It rises with each minute, so that no sample passes for another. */
const METER = 'Main incomer: Total Active Energy'
/**
 * The translator here is String, so a text comes out as its key.
 */
const OFFLINE = 't128'
const NEW = 'Probe that logs from now on'
/** Clocks that differ by so little are taken for equal. */
const FEW_SECONDS = 5000
/**
 * Minute 1440 of a case. exportAt sets the clock to minute 1447, so a range up to 1600 reaches
 * into the future.
 */
const NOON = new Date().setHours(12, 0, 0, 0)

interface Case {
  /** Seconds. */
  rate: number
  /** Minutes from noon of the day before. */
  from: number
  to: number
  changes?: Partial<UnitRecord>
}

/** The clock stands `ms` into a second when the list of points is read. */
async function exportAt(ms: number, { rate, from, to, changes }: Case) {
  // Only Date is faked: the real timers keep running for whatever waits on them.
  vi.useFakeTimers({ toFake: ['Date'], now: NOON + 7 * MINUTE + ms })
  const sensors = [{ name: NEW, hasLoggedFor: 0 }]
  const site = { ...oneUnitSite({ sampleRate: rate, sensors, ...changes }), live: true }
  const { main, url, user, units } = await logInToSite(site)
  const { cfgs } = await fetchHistoryConfig(url, user, false)
  const [start, end] = [from, to].map((minutes) => NOON - 24 * HOUR + minutes * MINUTE)
  const range = { startDate: new Date(Number(start)), endDate: new Date(Number(end)) }
  const chosen = cfgs.filter(({ name }) => [METER, NEW].includes(name))
  const selectedIds = chosen.map(historySelectionId)
  const formats = getUnitPreferences(units[0] ?? {})
  const order = { ...{ url, cfgs, selectedIds, dateRange: range, formats, user, units }, t: String }
  const saved = async (exporter: typeof exportHistoryCsv) => {
    await exporter({ ...order, store: { store_name: 'Store' } })
    return vi.mocked(saveFile).mock.lastCall?.[0] as Blob
  }

  // One for each of the three queries below: the CSV's, the HST's and the live one.
  for (let query = 0; query < 3; query++) main.planQuery({ looks: 1 })
  const text = await (await saved(exportHistoryCsv)).text()
  // The names stand in the third row and the samples begin in the seventh. The rows above them may
  // differ in length, hence the relaxed count.
  const [, , names = [], , , , ...lines]: string[][] = parse(text, { relax_column_count: true })
  const file = await readHstFile(new File([await saved(exportHistoryHst)], 'a.hst'))
  const points = toHistoryQueryPoints(selectedIds, cfgs, url)
  const live = await fetchHistoryData(points, range, user, undefined, formats, units)
  const [rawData] = live.rawData
  return {
    lines: lines.map((cells) => [
      cells[0],
      ...[METER, NEW].map((name) => cells[names.indexOf(name)]),
    ]),
    expected: expectedLines(main, range, rate, (time) => formatDateTime(formats, time)),
    drawn: createDrawing({ ...live, points, rawData }, formats, live.sortedData)?.chartData,
    opened: createDrawing({ ...file, points }, formats)?.chartData,
  }
}

/**
 * What the unit holds: each sample from the minute in which it was logged until the next one, and of
 * several in one minute the first.
 */
function expectedLines(
  unit: RunningUnit,
  { startDate, endDate }: { startDate: Date; endDate: Date },
  rate: number,
  format: (time: number) => string,
) {
  // A range that ends in the future gives lines up to now: from minute 1380 to 1600 there are 68,
  // for minutes 1380 to 1447.
  const [from, to] = [startDate.getTime(), Math.min(endDate.getTime(), Date.now())]
  // 11:59:56 counts as 12:00, and 11:59:54 as 11:59.
  const minuteOf = (time: number) => Math.floor((time + FEW_SECONDS) / MINUTE) * MINUTE
  // Two hours back, so that the sample that still holds at the start is found even at the slowest
  // rate, one an hour.
  const { samples } = unit.logged(METER, {
    from: from - 2 * HOUR,
    to: minuteOf(to) + MINUTE - 1000,
  })
  const length = Math.floor((to - from) / MINUTE) + 1
  return Array.from({ length }, (_, place) => {
    const minute = from + place * MINUTE
    const at =
      rate < 60
        ? samples.findIndex(({ time }) => minuteOf(time) === minute)
        : samples.findLastIndex(({ time }) => minuteOf(time) <= minute)
    const [sample, next] = [samples[at], samples[at + 1]]
    // With no sample found, `at` is -1 and `next` is the first of all, so this check has to come
    // before `next` is used.
    if (!sample) return [format(minute), '', '']
    // A gap of more than two periods and a minute means that logging stopped: 21 minutes at a rate
    // of 600. The sample then holds for one period, and the cells after it stay blank until the
    // next.
    const isCutOff = (next?.time ?? to) - sample.time > 2000 * rate + MINUTE
    const isOver = isCutOff && minute >= minuteOf(sample.time) + 1000 * rate
    return [format(minute), isOver ? '' : String(sample.value ?? OFFLINE), '']
  })
}

const cut = (from: number, to: number) => ({
  powerCut: { from: NOON - 24 * HOUR + from * MINUTE, to: NOON - 24 * HOUR + to * MINUTE },
})

// biome-ignore format: a table reads best with one row to a line
test.each<Case>([
  { rate: 600, from: 0, to: 12 * 60 },
  { rate: 600, from: 0, to: 180, changes: { clockAhead: 400 } },
  { rate: 600, from: 0, to: 180, changes: { clockAhead: 1500 } },
  { rate: 600, from: 0, to: 180, changes: { clockAhead: -700 } },
  { rate: 600, from: 0, to: 180, changes: { clockAhead: 90_400 } },
  { rate: 600, from: 4, to: 177, changes: { clockAhead: HOUR + 300 } },
  { rate: 600, from: 0, to: 180, changes: { clockAhead: -20_300 } },
  { rate: 120, from: 0, to: 90, changes: { clockAhead: 600 } },
  { rate: 120, from: 1, to: 90, changes: { clockAhead: -20_300 } },
  { rate: 120, from: 0, to: 300, changes: { clockAhead: 400, ...cut(60, 200) } },
  { rate: 120, from: 90, to: 300, changes: cut(60, 200) },
  { rate: 20, from: 0, to: 30, changes: { clockAhead: 400 } },
  { rate: 3600, from: 0, to: 600, changes: { clockAhead: 400 } },
  { rate: 3600, from: 10, to: 50 },
  { rate: 3600, from: 10, to: 600, changes: { clockAhead: 12_600 } },
  { rate: 3600, from: 70, to: 900, changes: cut(30, 500) },
  { rate: 600, from: 1380, to: 1600, changes: { clockAhead: 400 } },
  { rate: 3600, from: 1000, to: 1440, changes: { clockAhead: 400, meters: [{ name: 'Main incomer', offline: true }] } },
])('every $rate s, from minute $from to $to with $changes, each cell is what the unit logged', async (row) => {
  // With clockAhead at 400, 300 + 400 stays within the second, while 800 + 400 runs into the next.
  // The runs go one after the other, since they share the fake clock and the mock's last call.
  const [one, other] = [await exportAt(300, row), await exportAt(800, row)]
  expect(one.lines).toEqual(one.expected)
  expect(other.lines).toEqual(one.lines)
  for (const { drawn, opened } of [one, other]) expect(opened).toEqual(drawn)
})
