import { isJsonEqual } from '@/lib/equality'
import { closeBeforeHole, decodeHstFile, stepOf } from '@/unit/history/historyFile'
import { getUnitFlags, type UnitFlags } from '@/unit/history/historyValues'
import type { HistoryQueryPoint } from '@/unit/history/queries'
import { type HistoryDateRange, type PointSeries, sortSamples } from '@/unit/history/samples'
import type { UnitPreferences } from '@/unit/site/preferences'

export type HistoryFormats = Partial<UnitPreferences>

/** What a press of Draw was about. The fields and the ticks may have changed since. */
export interface DrawSource {
  points: HistoryQueryPoint[]
  dateRange: HistoryDateRange
  rawData: Uint8Array | undefined
}

export interface Drawing extends DrawSource {
  /** Another with each Draw, and the same through changes of the view settings. */
  id: number
  flags: UnitFlags
  chartData: PointSeries[]
}

let lastId = 0

/** Nothing when there are no samples at all. Without `series` it decodes, which can fail. */
export function createDrawing(
  source: DrawSource,
  formats: HistoryFormats,
  series?: PointSeries[],
): Drawing | undefined {
  const flags = getUnitFlags(formats)
  const found = series ?? decode(source, flags)
  if (found.length === 0) return undefined
  lastId += 1
  return { ...source, id: lastId, flags, chartData: toChartData(found, source) }
}

/** The same drawing in the units of `formats`. */
export function convertDrawing(drawing: Drawing, formats: HistoryFormats): Drawing {
  const flags = getUnitFlags(formats)
  if (isJsonEqual(flags, drawing.flags)) return drawing
  return { ...drawing, flags, chartData: toChartData(decode(drawing, flags), drawing) }
}

function decode({ rawData, points, dateRange }: DrawSource, flags: UnitFlags): PointSeries[] {
  return decodeHstFile(rawData, points, dateRange.startDate.getTime(), flags).map(
    ({ cfg, historyData }) => {
      const data = sortSamples(historyData)
      closeBeforeHole(data, dateRange.endDate.getTime(), stepOf(cfg))
      return { param: cfg, data }
    },
  )
}

/** A point without pages must not vanish unremarked, and one with two runs needs two ids. */
function toChartData(found: PointSeries[], { points }: DrawSource): PointSeries[] {
  const seen = new Set<string>()
  const series = found.map(({ param, data }, place) => {
    const id = seen.has(param.id) ? `${param.id}-${place}` : param.id
    seen.add(id)
    return { param: { ...param, id }, data }
  })
  const absent = points.filter(({ id }) => !seen.has(id))
  return [...series, ...absent.map((param) => ({ param, data: [] }))]
}
