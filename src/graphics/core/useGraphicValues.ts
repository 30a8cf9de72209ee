import { useMemo, useState } from 'react'
import { isDeepEqual } from '@/lib/equality'
import { useSteady } from '@/runtime/hooks/useSteady'
import { useIsAnyModalOpen } from '@/runtime/modals/ModalProvider'
import { type Poll, usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { DataPointId } from '@/unit/devices/dataPointIds'
import {
  keepMarksOfFailedUnits,
  type LivePointState,
  type Mark,
  type MarkReport,
  mergePointStates,
  readAlarmMarks,
  readDefrostMarks,
} from '@/unit/graphics/values/pointStates'
import { readDataPointValues } from '@/unit/graphics/values/pointValues'
import { isNewerGeneration } from '@/unit/site/generations'

interface GraphicValues {
  /** The list keeps its identity while nothing changes, and so does each entry. */
  parametersData: LivePointState[]
  /** What the last answered read asked for. Such a point without an entry is offline. */
  answeredIds: ReadonlySet<DataPointId>
  /** The first values or alarms for these ids are awaited. A later turn does not count. */
  loadingData: boolean
  /** While it is set, what is shown may be out of date. */
  loadingDataErrors: unknown
}

const INTERVALS_MS = {
  newer: { values: 5000, alarms: 7500, defrosts: 5000 },
  older: { values: 8000, alarms: 15_000, defrosts: 7500 },
}

/** The live values of a view's points. While `shouldPoll` is false or a dialog is open, the last stay. */
export function useGraphicValues(ids: readonly DataPointId[], shouldPoll: boolean): GraphicValues {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units, getFirstValidUrl } = useUnit()
  const isAnyModalOpen = useIsAnyModalOpen()
  const wanted = useSteady(ids)
  const intervals = INTERVALS_MS[isNewerGeneration(units) ? 'newer' : 'older']
  const hasPoints = wanted.length > 0
  const isOn = Boolean(user) && shouldPoll && !isAnyModalOpen && hasPoints && units.length > 0

  const values = useLastOutcome(
    usePoll(
      isOn && ['graphic values', url, user, units, wanted],
      async ([, , user, units, asked], isBackground) => ({
        asked,
        entries: await readDataPointValues(units, getFirstValidUrl, user, asked, isBackground),
      }),
      { intervalMs: intervals.values },
    ),
  )
  const alarms = useMarks(
    usePoll(
      isOn && ['graphic alarms', url, user, units],
      ([, ...site], isBackground) => readAlarmMarks(site, isBackground),
      { intervalMs: intervals.alarms },
    ),
  )
  const defrosts = useMarks(
    usePoll(
      isOn && ['graphic defrosts', url, user, units],
      ([, ...site], isBackground) => readDefrostMarks(site, isBackground),
      { intervalMs: intervals.defrosts },
    ),
  )

  const asked = useSteady(values.data?.asked)
  const entries = values.data?.entries
  const merged = useMemo(() => {
    const stillWanted = new Set(wanted)
    const isOfTheseIds = isDeepEqual(asked, wanted)
    const kept = entries?.filter(({ id }) => (id ? stillWanted.has(id) : isOfTheseIds)) ?? []
    return mergePointStates(kept, alarms.marks, defrosts.marks)
  }, [asked, entries, wanted, alarms.marks, defrosts.marks])

  return {
    parametersData: useSteadyEntries(merged),
    answeredIds: useMemo(() => new Set(asked), [asked]),
    loadingData: isOn && (values.isAwaited || alarms.isAwaited),
    loadingDataErrors: hasPoints ? (values.error ?? alarms.error ?? defrosts.error) : undefined,
  }
}

/**
 * The last answer and failure, through a pause and a change of key. What the cache still holds from
 * an earlier visit is never taken: it would pass for live.
 */
function useLastOutcome<Data>(poll: Poll<Data>) {
  const [held, hold] = useState<{ data?: Data; error?: unknown }>({})
  const isAwaited = poll.isRefreshing || (poll.data === undefined && !poll.error)
  const last = isAwaited ? held : { data: poll.error ? held.data : poll.data, error: poll.error }
  if (last.data !== held.data || last.error !== held.error) hold(last)
  return { ...last, isAwaited }
}

function useMarks<State>(poll: Poll<MarkReport<State>>) {
  const { data: report, error, isAwaited } = useLastOutcome(poll)
  const [held, hold] = useState<{ report?: unknown; marks: Mark<State>[]; gap?: Error }>({
    marks: [],
  })
  if (report && report !== held.report) {
    const { failedUnits } = report
    const gap = failedUnits.length > 0 ? new Error(`Unit ${failedUnits} did not answer`) : undefined
    hold({ report, marks: keepMarksOfFailedUnits(held.marks, report), gap })
  }
  return { marks: held.marks, error: error ?? held.gap, isAwaited }
}

/** So that a canvas can tell by identity which labels it has to draw again. */
function useSteadyEntries(merged: LivePointState[]) {
  const [held, hold] = useState({ merged, steady: merged })
  if (merged === held.merged) return held.steady

  const former = new Map(held.steady.map((entry) => [entry.id, entry]))
  const entries = merged.map((entry) => {
    const before = former.get(entry.id)
    return before && isDeepEqual(before, entry) ? before : entry
  })
  const steady = isDeepEqual(entries, held.steady) ? held.steady : entries
  hold({ merged, steady })
  return steady
}
