import { isJsonEqual } from '@/lib/equality'
import { getUnitFlags, type UnitFlags } from '@/unit/history/historyValues'
import type { HistoryQueryPoint } from '@/unit/history/queries'
import { type HistoryDateRange, type PointSeries, readSeries } from '@/unit/history/samples'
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
  if (found.every(({ data }) => data.length === 0)) return undefined
  lastId += 1
  return { ...source, id: lastId, flags, chartData: withOwnIds(found) }
}

/** The same drawing in the units of `formats`. */
export function convertDrawing(drawing: Drawing, formats: HistoryFormats): Drawing {
  const flags = getUnitFlags(formats)
  if (isJsonEqual(flags, drawing.flags)) return drawing
  return { ...drawing, flags, chartData: withOwnIds(decode(drawing, flags)) }
}

function decode({ rawData, points, dateRange }: DrawSource, flags: UnitFlags) {
  return readSeries(rawData, points, dateRange, flags)
}

/** A point with two runs of pages needs two. */
function withOwnIds(found: PointSeries[]): PointSeries[] {
  const seen = new Set<string>()
  return found.map(({ param, data }, place) => {
    const id = seen.has(param.id) ? `${param.id}-${place}` : param.id
    seen.add(id)
    return { param: { ...param, id }, data }
  })
}
