import { parseHistoryConfig } from '@/unit/history/pointConfig'
import { historySelectionId, toHistoryQueryPoints } from '@/unit/history/pointSelection'
import type { HistoryQueryPoint } from '@/unit/history/queries'
import type { PointSeries } from '@/unit/history/samples'

/** Point 5: a temperature in tenths of °F, logged each minute. */
export function examplePoint(changes?: Partial<HistoryQueryPoint>): HistoryQueryPoint {
  const entry = { name: 'Air', hist_index: '5', ptype: '18', dtype: '1', actual_sample_rate: '60' }
  const { cfgs } = parseHistoryConfig({ history_cfg: entry })
  const [point] = toHistoryQueryPoints(cfgs.map(historySelectionId), cfgs, '')
  return { ...(point as HistoryQueryPoint), ...changes }
}

export function exampleSeries(
  samples: [time: number, value: number][],
  point?: Partial<HistoryQueryPoint>,
): PointSeries {
  const data = samples.map(([time, dataValue]) => ({ time, dataValue, compressionCode: 0 }))
  return { param: examplePoint(point), data }
}
