/*
 * Takes series of samples through resampleForCsv and writeHistoryCsv and parses the file that
 * would have been saved. The tests look at the header, at the minute under which each value lands,
 * and at how gaps are filled or labelled. Saving is mocked, so writeAndRead gets the file from the
 * last call of saveFile.
 */
import { parse } from 'csv-parse/sync'
import { expect, test, vi } from 'vitest'
import { saveFile } from '@/lib/saveFile'
import { exampleSeries } from '../../../testing/exampleHistory'
import { DateFormat } from '../site/preferences'
import { resampleForCsv, withShownUnits, writeHistoryCsv } from './historyCsv'
import { CompressedDataCode } from './historyFile'
import { parseHistoryConfig } from './pointConfig'
import type { PointSeries } from './samples'

vi.mock('@/lib/saveFile')

/**
 * Local time, as in the file, so the expected 10:00:00 holds in any time zone.
 */
const TEN = new Date(2026, 11, 21, 10).getTime()
const at = (minutes: number) => TEN + 60_000 * minutes
const { cfgs } = parseHistoryConfig({
  history_cfg: [
    { hist_index: '5', ptype: '18', units: '°C' },
    { hist_index: '6', ptype: '17', units: 'bar' },
    { hist_index: '7', ptype: '18', units: '', digital: '1' },
  ],
})

function series(rate: number, values: Record<number, number>, point = {}) {
  // Object.entries lists whole-number keys before others such as 1.5, so the samples have to be
  // sorted by time again.
  const samples = Object.entries(values)
    .map(([minutes, value]): [number, number] => [at(Number(minutes)), value])
    .sort(([a], [b]) => a - b)
  return exampleSeries(samples, { actual_sample_rate: String(rate), ...point })
}

async function writeAndRead(...seriesList: PointSeries[]): Promise<string[][]> {
  const range = { startDate: new Date(at(0)), endDate: new Date(at(10)) }
  const unit = ['Main', 'Annex'].map((name) => ({ name, addr: '0', ip: '0' }))
  const formats = { dateFormat: DateFormat.DDMMYY, timeFormat: '1' }
  // String serves as the translation, so labels appear in the file as their message keys.
  writeHistoryCsv(resampleForCsv(seriesList, cfgs), range, [{ unit }], formats, String, 'a.csv')
  const [file] = vi.mocked(saveFile).mock.lastCall ?? []
  return parse((await file?.text()) ?? '', { relax_column_count: true })
}

test('the header keeps every name over its column, and none can run as a formula', async () => {
  const lines = await writeAndRead(
    series(60, { 0: -18.5 }, { name: 'Fruit, "Veg"' }),
    series(60, { 0: 1 }, { name: '=1+1', hist_index: '9', digital: 'true' }),
  )
  expect(lines).toEqual([
    ['t3867', '21/12/26 10:00:00 - 21/12/26 10:10:00'],
    ['t889', 'Main Annex'],
    ['t76', 'Fruit, "Veg"', "'=1+1"],
    ['t223', '°C', ''],
    ['t221', 'false', 'true'],
    ['t49', '1Min', '1Min'],
    ['21/12/26 10:00:00', '-18.5', '1'],
  ])
})

test('points of other rates and with gaps stand under their own minute', async () => {
  const lines = await writeAndRead(
    series(10, { 1: 1, 1.5: 2, 2: 3, 4.5: 4 }),
    series(180, { 0.5: 10, 3.5: 20 }),
    // As after trimming, where a sample that was rounded down follows the copy at the start.
    series(60, { 2.2: 7, 2.4: 8 }),
  )
  // The six header lines and the date are cut off. At 10 s the first value of a minute wins and
  // gaps stay empty, so 1.5 is dropped. At 180 s a value is repeated until the next: 10 fills
  // minutes 0 to 2. At 60 s nothing is thinned out, and the later of two samples in minute 2
  // overwrites the earlier.
  expect(lines.slice(6).map((cells) => cells.join(';').slice(9))).toEqual([
    '10:00:00;;10;',
    '10:01:00;1;10;',
    '10:02:00;3;10;8',
    '10:03:00;;20;',
    '10:04:00;4;;',
  ])
})

test.each([120, 10])(
  'every %i s, a lack of values says why for as long as it lasts',
  async (rate) => {
    const { CDC_MISS_VALUE, CDC_OFFL_VALUE, CDC_SUSP_VALUE } = CompressedDataCode
    const data = [CDC_MISS_VALUE, CDC_OFFL_VALUE, CDC_SUSP_VALUE, 0].map(
      (compressionCode, place) => ({ time: at(2 * place), dataValue: Number.NaN, compressionCode }),
    )
    const lines = await writeAndRead({ ...series(rate, {}), data })
    // The samples are two minutes apart, so each label fills two lines. The last has code 0, which
    // has no label, and leaves its cell empty.
    expect(lines.slice(6).map(([, cell]) => cell)).toEqual(
      't333,t333,t128,t128,t334,t334,'.split(','),
    )
  },
)

test('a minute in which the values begin again has one', async () => {
  // Minute 1 holds NaN, 2 and 3. The 2 is kept because it follows a sample without a value, and
  // the 3 is dropped because it follows the 2.
  const lines = await writeAndRead(series(10, { 0: 1, 1: Number.NaN, 1.4: 2, 1.6: 3 }))
  expect(lines.slice(6).map(([, cell]) => cell)).toEqual(['1', '2'])
})

test('a range of decades fails before its minutes fill the memory', () => {
  // Two samples 30,000,000 minutes apart, some 57 years. The span is checked before a single
  // minute is filled in.
  expect(() => resampleForCsv([series(600, { 0: 1, 30000000: 1 })], cfgs)).toThrow('t4404')
})

test('only a point that the view converts gets another unit', () => {
  const own = { temperature: '4', pressure: '2' }
  // Only the temperature setting differs from the unit's own, so the pressure point keeps its
  // label, and the digital one is left alone.
  const shown = cfgs.map((cfg) => withShownUnits(cfg, { ...own, temperature: '3' }, own).units)
  expect(shown).toEqual(['F', 'bar', ''])
})
