import { createContext, type PropsWithChildren, use, useMemo, useState } from 'react'
import { AlarmState } from '@/unit/alarms/alarms'
import { fetchActiveAndAckedAlarmRefs } from '@/unit/alarms/siteAlarms'
import { LoadState } from '@/unit/site/unitsState'
import { useIsAnyModalOpen } from '../modals/ModalProvider'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'
import { useUnit } from '../site/UnitProvider'
import { useMovedUnits } from '../site/useMovedUnits'
import { useUnitPolls } from '../site/useUnitPolls'

interface AlarmStore {
  /** For counting only: two units may use the same reference. */
  activeAlarmsRefs: readonly string[]
  ackedAlarmsRefs: readonly string[]
  /** The labels of the units that could not be read. They count with what they said before. */
  unreadUnits: readonly string[]
  revalidateAlarms: () => void
  /** Pauses the poll with `false`, resumes it with `true`. */
  setShouldRequest: (shouldRequest: boolean) => void
}

const AlarmContext = createContext<AlarmStore | null>(null)

const COUNTED_STATES = [AlarmState.ACTIVE, AlarmState.ACKED]

/** Keeps count of the site's active and acknowledged alarms, in the background. */
export function AlarmProvider({ children }: PropsWithChildren) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { loadState } = useUnit()
  const isAnyModalOpen = useIsAnyModalOpen()
  const [shouldRequest, setShouldRequest] = useState(true)

  const isPaused = !shouldRequest || isAnyModalOpen || loadState !== LoadState.DONE
  const { pollers, answers, unreadUnits, failedHosts, refresh } = useUnitPolls(
    user && ['alarm count', url, user],
    ([, url, user, unit]) =>
      fetchActiveAndAckedAlarmRefs([url, user, [unit], COUNTED_STATES, true]),
    { intervalMs: 18_000, isPaused },
  )
  useMovedUnits(failedHosts)

  const store = useMemo(() => {
    const refs = [...answers.values()]
    return {
      activeAlarmsRefs: refs.flatMap(({ active }) => active),
      ackedAlarmsRefs: refs.flatMap(({ acked }) => acked),
      unreadUnits,
      revalidateAlarms: () => void refresh(),
      setShouldRequest,
    }
  }, [answers, unreadUnits, refresh])
  return (
    <AlarmContext value={store}>
      {pollers}
      {children}
    </AlarmContext>
  )
}

export function useAlarm(): AlarmStore {
  const store = use(AlarmContext)
  if (!store) throw new Error('useAlarm must be used within a AlarmProvider')
  return store
}
