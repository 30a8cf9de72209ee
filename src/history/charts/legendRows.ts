import { EMPTY_VALUE, type Translate } from '@/lib/text'
import { formatStatValue, isDigitalPoint } from '@/unit/history/historyValues'
import { type PageSeries, sampleStats } from '@/unit/history/samples'

export type LegendRow = ReturnType<typeof toLegendRows>[number]

/** `zoomData` holds, by `param.id`, the values that the zoomed charts show. */
export function toLegendRows(
  pageData: readonly PageSeries[],
  zoomData: ReadonlyMap<string, readonly number[]>,
  t: Translate,
) {
  return pageData.map(({ param, data, average }) => {
    const zoomed = zoomData.get(param.id)
    const { min, max, avg } = sampleStats(zoomed ?? data.map(({ dataValue }) => dataValue))
    const isDigital = isDigitalPoint(param)
    return {
      id: param.id,
      name: param.name,
      interval: formatSampleInterval(Number(param.actual_sample_rate), t),
      min: isDigital ? '' : formatStatValue(min),
      max: isDigital ? '' : formatStatValue(max),
      avg: isDigital && zoomData.size > 0 ? '' : formatStatValue(zoomed ? avg : average),
    }
  })
}

export function formatSampleInterval(total: number, t: Translate) {
  if (!(total >= 0)) return EMPTY_VALUE
  const part = (amount: number, key: string) =>
    `${String(Math.floor(amount)).padStart(2, '0')} ${t(key)}`
  if (total >= 3600) return part(total / 3600, 't54')
  const [minutes, seconds] = [part(total / 60, 't53'), part(total % 60, 't52')]
  if (total % 60 === 0) return minutes
  return total < 60 ? seconds : `${minutes} ${seconds}`
}
