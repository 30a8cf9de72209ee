import { createElement, Fragment, type ReactNode, useMemo, useState } from 'react'
import { isDeepEqual } from '@/lib/equality'
import { groupBy } from '@/lib/lists'
import { useSteady } from '@/runtime/hooks/useSteady'
import { useIsAnyModalOpen } from '@/runtime/modals/ModalProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useUnitPolls } from '@/runtime/site/useUnitPolls'
import type { AlarmRecord } from '@/unit/alarms/alarms'
import { type DataPointId, parseDataPointId } from '@/unit/devices/dataPointIds'
import {
  createAlarmMarkReader,
  findPointAlarms,
  type LivePointState,
  mergeDefrosts,
  readDefrostMarks,
} from '@/unit/graphics/values/pointStates'
import { readDataPointValues } from '@/unit/graphics/values/pointValues'
import { isNewerGeneration } from '@/unit/site/generations'
import { isSameAddress } from '@/unit/site/unitRecord'

export interface GraphicValues {
  /** The list keeps its identity while nothing changes, and so does each entry. */
  parametersData: LivePointState[]
  /** Of the points in alarm, those without an entry too. */
  alarms: ReadonlyMap<DataPointId, AlarmRecord>
  /** No longer awaited: their unit has answered, failed or is not there. Without an entry, offline. */
  answeredIds: ReadonlySet<DataPointId>
  /** Their entries are the last ones read, from a unit that has failed or is silent since. */
  staleIds: ReadonlySet<DataPointId>
  /** The labels of the view's units whose values, alarms or defrosts may be out of date. */
  unreadUnits: readonly string[]
  pollers: ReactNode
}

const INTERVALS_MS = {
  newer: { values: 5000, alarms: 7500, defrosts: 5000 },
  older: { values: 8000, alarms: 15_000, defrosts: 7500 },
}
/** One read is up to seven commands in a row. */
const PATIENCE_MS = 30_000

/**
 * The live values of a view's points, unit by unit, so that a hung one freezes only its own. While
 * `shouldPoll` is false or a dialog is open, the last stay. The caller draws `LiveValuesStatus`.
 */
export function useGraphicValues(ids: readonly DataPointId[], shouldPoll: boolean): GraphicValues {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units, getFirstValidUrl } = useUnit()
  const isAnyModalOpen = useIsAnyModalOpen()
  const wanted = useSteady(ids)
  const idsByHost = useMemo(() => groupBy(wanted, hostOf), [wanted])
  const intervals = INTERVALS_MS[isNewerGeneration(units) ? 'newer' : 'older']
  const options = {
    hosts: [...idsByHost.keys()],
    isPaused: !shouldPoll || isAnyModalOpen,
    isLive: true,
    readsOnFocus: true,
    patienceMs: PATIENCE_MS,
  }

  const values = useUnitPolls(
    user && ['graphic values', url, user, wanted],
    async ([, , user, asked, unit], isBackground) => ({
      asked: asked.filter((id) => isSameAddress(hostOf(id), unit.unit_addr)),
      entries: await readDataPointValues([unit], getFirstValidUrl, user, asked, isBackground),
    }),
    { ...options, intervalMs: intervals.values },
  )
  const [readAlarmMarks] = useState(createAlarmMarkReader)
  const alarms = useUnitPolls(
    user && ['graphic alarms', url, user],
    ([, ...key], isBackground) => readAlarmMarks(key, isBackground),
    { ...options, intervalMs: intervals.alarms },
  )
  const defrosts = useUnitPolls(
    user && ['graphic defrosts', url, user],
    ([, ...key], isBackground) => readDefrostMarks(key, isBackground),
    { ...options, intervalMs: intervals.defrosts },
  )
  const polls = [values, alarms, defrosts]

  const merged = useMemo(() => {
    const stillWanted = new Set(wanted)
    const entries = [...values.answers.values()].flatMap(({ entries }) => entries)
    return mergeDefrosts(
      entries.filter(({ id }) => !id || stillWanted.has(id)),
      [...defrosts.answers.values()].flat(),
    )
  }, [wanted, values.answers, defrosts.answers])
  const pointAlarms = useMemo(
    () => findPointAlarms(wanted, [...alarms.answers.values()].flat()),
    [wanted, alarms.answers],
  )

  const idsOf = (host: string | undefined) => idsByHost.get(host) ?? []
  const isAbsent = (host: string | undefined) =>
    units.length > 0 && !units.some(({ unit_addr }) => isSameAddress(unit_addr, host))
  const hasFailed = (host: string | undefined) =>
    values.failedHosts.some((failed) => isSameAddress(failed, host))
  const staleIds = options.hosts.filter(hasFailed).flatMap(idsOf)
  const answeredIds = [
    ...[...values.answers.values()].flatMap(({ asked }) => asked),
    ...options.hosts.filter(isAbsent).flatMap(idsOf),
    ...staleIds,
  ]

  return {
    parametersData: useSteadyEntries(merged),
    alarms: useSteady(pointAlarms),
    answeredIds: useSteady(new Set(answeredIds)),
    staleIds: useSteady(new Set(staleIds)),
    unreadUnits: [...new Set(polls.flatMap(({ unreadUnits }) => unreadUnits))],
    pollers: createElement(Fragment, null, ...polls.map(({ pollers }) => pollers)),
  }
}

function hostOf(id: DataPointId) {
  return parseDataPointId(id)?.host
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
