import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { loadTimeChart } from '@/design/components/chart/TimeChart'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useUnit } from '@/runtime/site/UnitProvider'
import { fetchHistoryData } from '@/unit/history/historyData'
import type { HistoryQueryPoint } from '@/unit/history/queries'
import type { HistoryDateRange } from '@/unit/history/samples'
import { createDrawing } from '../state/drawing'
import { useHistoryContext } from '../state/HistoryContext'

interface Draw {
  points: HistoryQueryPoint[]
  dateRange: HistoryDateRange
}

const NOTICE_SECONDS = 3

/**
 * The Draw of the live view. Only the latest one on the unit at `url` writes chart, progress or
 * notice. `loadProgress` is absent while none runs.
 */
export function useHistoryDraw(url: string, unitLabel: string) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { units } = useUnit()
  const { showError, showWarning } = useNotices()
  const { formats, live } = useHistoryContext()
  const [loadProgress, setLoadProgress] = useState<number>()
  const latest = useRef<Draw>(undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another unit ends the draw, as leaving does
  useEffect(
    () => () => {
      latest.current = undefined
      setLoadProgress(undefined)
    },
    [url],
  )

  async function drawHistorySelection(draw: Draw) {
    const report = (percent: number) => latest.current === draw && setLoadProgress(percent)
    const answer = await fetchHistoryData(draw.points, draw.dateRange, user, report, formats, units)
    const { rawData, sortedData, dateRange } = answer
    return createDrawing({ ...draw, dateRange, rawData: rawData[0] }, formats, sortedData)
  }

  const { run } = useUserCommand(drawHistorySelection, {
    allowsOverlap: true,
    failureNotice: false,
    onSuccess(drawing, draw) {
      if (latest.current !== draw) return
      setLoadProgress(undefined)
      live.update({ drawing })
      if (!drawing) showWarning('t442', { seconds: NOTICE_SECONDS })
    },
    onFailure(error, draw) {
      if (latest.current !== draw) return
      setLoadProgress(undefined)
      const text = t('t4490', { unit: unitLabel, failure: describeFailure(error, t) })
      showError(text, { title: 't17', seconds: NOTICE_SECONDS })
    },
  })

  function draw(points: HistoryQueryPoint[], dateRange: HistoryDateRange) {
    if (points.length === 0) return
    latest.current = { points, dateRange }
    live.update({ drawing: undefined })
    setLoadProgress(0)
    // The chart asks again when it is drawn, and tells of a failure then.
    loadTimeChart().catch(() => {})
    void run(latest.current)
  }

  return { draw, loadProgress }
}
