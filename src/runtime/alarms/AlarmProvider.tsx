import { createContext, type PropsWithChildren, use, useCallback, useMemo, useState } from 'react'
import useSWR from 'swr'
import { AlarmState } from '@/unit/alarms/alarms'
import { fetchActiveAndAckedAlarmRefs } from '@/unit/alarms/siteAlarms'
import { LoadState } from '@/unit/site/unitsState'
import { useIsAnyModalOpen } from '../modals/ModalProvider'
import { pollThroughErrors } from '../request-cache/pollThroughErrors'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'
import { useUnit } from '../site/UnitProvider'

interface AlarmStore {
  /** For counting only: two units may use the same reference. */
  activeAlarmsRefs: readonly string[]
  ackedAlarmsRefs: readonly string[]
  revalidateAlarms: () => void
  /** Pauses the poll with `false`, resumes it with `true`. */
  setShouldRequest: (shouldRequest: boolean) => void
}

const AlarmContext = createContext<AlarmStore | null>(null)

const COUNTED_STATES = [AlarmState.ACTIVE, AlarmState.ACKED]
const NO_ALARMS = { active: [] as string[], acked: [] as string[] }

/** Keeps count of the site's active and acknowledged alarms, in the background. */
export function AlarmProvider({ children }: PropsWithChildren) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units, loadState } = useUnit()
  const isAnyModalOpen = useIsAnyModalOpen()
  const [shouldRequest, setShouldRequest] = useState(true)

  const isPolling = user && shouldRequest && !isAnyModalOpen && loadState === LoadState.DONE
  const { data, mutate } = useSWR(
    isPolling ? ([url, user, units, COUNTED_STATES, true] as const) : null,
    fetchActiveAndAckedAlarmRefs,
    { ...pollThroughErrors(18_000), revalidateIfStale: true },
  )

  // The counts outlast a pause of the poll, but not the login.
  const [held, hold] = useState(NO_ALARMS)
  const refs = user ? (data ?? held) : NO_ALARMS
  if (refs !== held) hold(refs)

  const revalidateAlarms = useCallback(() => void mutate(), [mutate])
  const store = useMemo(
    () => ({
      activeAlarmsRefs: refs.active,
      ackedAlarmsRefs: refs.acked,
      revalidateAlarms,
      setShouldRequest,
    }),
    [refs, revalidateAlarms],
  )
  return <AlarmContext value={store}>{children}</AlarmContext>
}

export function useAlarm(): AlarmStore {
  const store = use(AlarmContext)
  if (!store) throw new Error('useAlarm must be used within a AlarmProvider')
  return store
}
