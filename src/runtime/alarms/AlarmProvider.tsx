import { createContext, type PropsWithChildren, use, useCallback, useMemo, useState } from 'react'
import useSWR from 'swr'
import { AlarmState } from '@/unit/alarms/alarms'
import { fetchActiveAndAckedAlarmRefs } from '@/unit/alarms/siteAlarms'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { LoadState } from '@/unit/site/unitsState'
import { isSessionLost } from '@/unit/wire/xmlError'
import { useIsAnyModalOpen } from '../modals/ModalProvider'
import { pollThroughErrors } from '../request-cache/pollThroughErrors'
import { useShowXmlError } from '../request-cache/XmlErrorCacheProvider'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'
import { useUnit } from '../site/UnitProvider'

interface AlarmStore {
  /** For counting only: two units may use the same reference. */
  activeAlarmsRefs: readonly string[]
  ackedAlarmsRefs: readonly string[]
  /** The units that failed the last poll. They count with what they said before. */
  unreadUnits: readonly UnitRecord[]
  revalidateAlarms: () => void
  /** Pauses the poll with `false`, resumes it with `true`. */
  setShouldRequest: (shouldRequest: boolean) => void
}

interface Answers {
  refsByUnit: Record<string, { active: string[]; acked: string[] }>
  unreadUnits: UnitRecord[]
}

const AlarmContext = createContext<AlarmStore | null>(null)

const COUNTED_STATES = [AlarmState.ACTIVE, AlarmState.ACKED]
const NOTHING_HELD: Pick<Answers, 'refsByUnit'> & { answers?: Answers } = { refsByUnit: {} }

/** Keeps count of the site's active and acknowledged alarms, in the background. */
export function AlarmProvider({ children }: PropsWithChildren) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units, loadState } = useUnit()
  const isAnyModalOpen = useIsAnyModalOpen()
  const [shouldRequest, setShouldRequest] = useState(true)
  const showXmlError = useShowXmlError()

  const isPolling = user && shouldRequest && !isAnyModalOpen && loadState === LoadState.DONE
  const { data, mutate } = useSWR(
    isPolling ? ([url, user, units, COUNTED_STATES, true] as const) : null,
    (key) => readEachUnit(key, showXmlError),
    { ...pollThroughErrors(18_000), revalidateIfStale: true },
  )

  // The counts outlast a pause of the poll and a unit's silence, but not the login.
  const [held, hold] = useState(NOTHING_HELD)
  if (!user && held !== NOTHING_HELD) hold(NOTHING_HELD)
  if (data && data !== held.answers) {
    hold({ answers: data, refsByUnit: { ...held.refsByUnit, ...data.refsByUnit } })
  }

  const revalidateAlarms = useCallback(() => void mutate(), [mutate])
  const store = useMemo(() => {
    const refs = Object.values(held.refsByUnit)
    return {
      activeAlarmsRefs: refs.flatMap(({ active }) => active),
      ackedAlarmsRefs: refs.flatMap(({ acked }) => acked),
      unreadUnits: held.answers?.unreadUnits ?? [],
      revalidateAlarms,
      setShouldRequest,
    }
  }, [held, revalidateAlarms])
  return <AlarmContext value={store}>{children}</AlarmContext>
}

export function useAlarm(): AlarmStore {
  const store = use(AlarmContext)
  if (!store) throw new Error('useAlarm must be used within a AlarmProvider')
  return store
}

/** A unit that fails must hide neither the new alarms of the others nor a lost session. */
async function readEachUnit(
  [url, user, units, ...options]: Parameters<typeof fetchActiveAndAckedAlarmRefs>[0],
  onFailure: (error: unknown) => void,
): Promise<Answers> {
  const refsByUnit: Answers['refsByUnit'] = {}
  await Promise.all(
    units.map(async (unit) => {
      try {
        refsByUnit[unit.unit_addr] = await fetchActiveAndAckedAlarmRefs([
          url,
          user,
          [unit],
          ...options,
        ])
      } catch (error) {
        if (isSessionLost(error)) throw error
        onFailure(error)
      }
    }),
  )
  return { refsByUnit, unreadUnits: units.filter(({ unit_addr }) => !refsByUnit[unit_addr]) }
}
