import { formatCsv } from '@/lib/csv'
import { toArray } from '@/lib/lists'
import { saveFile } from '@/lib/saveFile'
import type { Translate } from '@/lib/text'
import { formatDateTime, type UnitPreferences } from '../site/preferences'
import type { UnitRecord } from '../site/unitRecord'
import { toWholeMinute } from './clocks'
import { CompressedDataCode, type HistorySample, MOST_SAMPLES } from './historyFile'
import { getPtypeUnitLabel } from './historyValues'
import type { HistoryPointConfig } from './pointConfig'
import type { HistoryDateRange, PointSeries } from './samples'

type Formats = Partial<UnitPreferences>

interface CsvSeries extends PointSeries {
  units: string
}

const MINUTE_MS = 60_000
const INTERVAL_TEXT = '1Min'

const NO_VALUE_LABELS: Partial<Record<number, string>> = {
  [CompressedDataCode.CDC_MISS_VALUE]: 't333',
  [CompressedDataCode.CDC_OFFL_VALUE]: 't128',
  [CompressedDataCode.CDC_SUSP_VALUE]: 't334',
}

/** A point's `units` follow the settings `own`. Under other `formats` its values are in others. */
export function withShownUnits(cfg: HistoryPointConfig, formats: Formats, own: Formats) {
  const units = getPtypeUnitLabel(cfg.ptype, formats)
  return cfg.digital || units === getPtypeUnitLabel(cfg.ptype, own) ? cfg : { ...cfg, units }
}

/** Puts the series on whole minutes. Fails with a message key. */
export function resampleForCsv(
  seriesList: readonly PointSeries[],
  cfgs: readonly HistoryPointConfig[],
): CsvSeries[] {
  // Samples that the decoder let through can still be many times as many minutes.
  const spans = seriesList.map(({ data }) => (data.at(-1)?.time ?? 0) - (data[0]?.time ?? 0))
  const minutes = spans.reduce((sum, span) => sum + span / MINUTE_MS, 0)
  if (minutes > MOST_SAMPLES) throw new Error('t4404')

  return seriesList.map(({ param, data }) => {
    const rounded = data.map((sample) => ({ ...sample, time: toWholeMinute(sample.time) }))
    const isSlow = 1000 * Number(param.actual_sample_rate) >= MINUTE_MS
    return {
      param,
      units: cfgs.find(({ histIdx }) => histIdx === Number(param.hist_index))?.units ?? '',
      data: isSlow ? fillForward(rounded) : fillForward(thinOut(rounded), Number.isNaN),
    }
  })
}

/** Repeats each sample whose value is to be filled in every minute until the next one. */
function fillForward(samples: HistorySample[], isFilled = (_value: number) => true) {
  const filled: HistorySample[] = []
  for (const [place, sample] of samples.entries()) {
    filled.push(sample)
    if (!isFilled(sample.dataValue)) continue
    const next = samples[place + 1]?.time ?? 0
    for (let time = sample.time + MINUTE_MS; time < next; time += MINUTE_MS) {
      filled.push({ ...sample, time })
    }
  }
  return filled
}

/** The first of each minute, and what follows a sample without a value: a later one counts. */
function thinOut(samples: HistorySample[]) {
  return samples.filter(({ time }, place) => {
    const before = samples[place - 1]
    return time !== before?.time || Number.isNaN(before.dataValue)
  })
}

export function writeHistoryCsv(
  seriesList: readonly CsvSeries[],
  { startDate, endDate }: HistoryDateRange,
  units: readonly Pick<UnitRecord, 'unit'>[],
  formats: Formats,
  t: Translate,
  fileName: string,
) {
  const range = [startDate, endDate].map((date) => formatDateTime(formats, date))
  const unitNames = toArray(units[0]?.unit).map(({ name }) => name)
  const text = formatCsv([
    [t('t3867'), range.join(' - ')],
    [t('t889'), unitNames.join(' ')],
    [t('t76'), ...seriesList.map(({ param }) => param.name)],
    [t('t223'), ...seriesList.map(({ units }) => units)],
    [t('t221'), ...seriesList.map(({ param }) => param.digital)],
    [t('t49'), ...seriesList.map(() => INTERVAL_TEXT)],
    ...toRows(seriesList, t).map(([time, cells]) => [formatDateTime(formats, time), ...cells]),
  ])
  saveFile(new Blob([text], { type: 'application/octet-stream' }), fileName)
}

/** By time and not by place, since series differ in their gaps. */
function toRows(seriesList: readonly CsvSeries[], t: Translate) {
  // Once, and not for each of the many thousand cells of a controller that was away.
  const labels = new Map(
    Object.entries(NO_VALUE_LABELS).map(([code, key = '']) => [Number(code), t(key)]),
  )
  const rows = new Map<number, string[]>()
  for (const [column, { data }] of seriesList.entries()) {
    for (const { time, dataValue, compressionCode } of data) {
      const cells = rows.get(time) ?? seriesList.map(() => '')
      const hasValue = !Number.isNaN(dataValue)
      cells[column] = hasValue ? String(dataValue) : (labels.get(compressionCode) ?? '')
      rows.set(time, cells)
    }
  }
  return [...rows].sort(([a], [b]) => a - b)
}
