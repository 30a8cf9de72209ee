import { useEffect, useEffectEvent, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { useDebounce } from '@/design/foundation/hooks/useDebounce'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { createAlarmListLoader } from '@/unit/alarms/alarmListLoader'
import { type AlarmState, readAlarmRefs } from '@/unit/alarms/alarms'
import { fetchAlarmDetailsPage, fetchAlarmRefs, toSiteRefs } from '@/unit/alarms/siteAlarms'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'
import { useUnitAlarmRefs } from './useUnitAlarmRefs'

const SCROLL_PAUSE_MS = 500

/** One list of the site: its references every second, and the details as far as the user has come. */
export function useAlarmList(state: AlarmState, units: readonly UnitRecord[], pageSize: number) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const refs = useUnitAlarmRefs(
    state,
    (url, user, isBackground) => readAlarmRefs(url, state, user, isBackground),
    { intervalMs: 1000, pollsWhenHidden: true },
  )

  // Opening a list is the user's doing, and keeps the sessions alive. The poll tells any failure.
  const greetUnits = useEffectEvent(() => fetchAlarmRefs([url, state, user, units]).catch(() => {}))
  useEffect(() => void greetUnits(), [])

  // A list lasts no longer than its login.
  const [loader] = useState(() =>
    createAlarmListLoader((unit, own) => {
      const page = toSiteRefs(unit, own)
      return fetchAlarmDetailsPage([url, state, page, 0, page.length, user, [unit], true])
    }),
  )
  const [reach, setReach] = useState({ page: 0 })
  const settledReach = useDebounce(reach, SCROLL_PAUSE_MS)
  // A step back, which only a refresh makes, holds at once.
  const wanted = reach.page === 0 ? reach : settledReach
  useLayoutEffect(() => {
    loader.show({ refsByUnit: refs.answers, pageSize, page: wanted.page })
    return loader.pause
  }, [loader, refs.answers, pageSize, wanted])
  const loaded = useSyncExternalStore(loader.subscribe, loader.getState)

  const failing = loaded.failingUnits.map(getUnitLabelText)
  return {
    pollers: refs.pollers,
    alarms: loaded.alarms,
    total: [...refs.answers.values()].reduce((sum, { length }) => sum + length, 0),
    reachableCount: loaded.reachableCount,
    unreadUnits: [...new Set([...refs.unreadUnits, ...failing])],
    /** Some unit may still answer, so an empty list proves nothing. */
    isWaiting: refs.isWaiting,
    isRefreshing: refs.isRefreshing,
    isLoadingDetails: loaded.isLoading,
    haveDetailsFailed: failing.length > 0,
    loadUpTo: (rowIndex: number) => setReach({ page: Math.floor(rowIndex / pageSize) }),
    /** Never fails. */
    refresh() {
      loader.outdate()
      setReach({ page: 0 })
      return refs.refresh()
    },
  }
}
