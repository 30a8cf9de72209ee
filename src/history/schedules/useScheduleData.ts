import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnitPreferences } from '@/runtime/site/UnitProvider'
import { getScheduleIndex, getScheduleKind } from '@/unit/schedules/scheduleKinds'
import {
  fetchHvacUnitSchedules,
  readHvacUnits,
  readScheduleList,
} from '@/unit/schedules/scheduleReads'
import {
  buildScheduleRows,
  type ScheduleData,
  toHvacScheduleRecords,
} from '@/unit/schedules/scheduleRows'
import { ScheduleTreeId } from '@/unit/schedules/vocabulary'
import { followsStoreHours, toStoreHours } from '@/unit/schedules/weekPlan'
import { TimeFormat, UnitTimeFormat } from '@/unit/site/preferences'
import { XmlAction } from '@/unit/wire/vocabulary'
import { READ_ONCE, type ScheduleTree } from './useScheduleTree'

/** The rows of a tree item and, for its calendar, the store hours of the same unit. */
export function useScheduleData(itemId: string, tree: ScheduleTree, isCalendar: boolean) {
  const { devices, zones, hvacUnits } = tree
  const item = useRows(itemId, tree)
  const needsStoreHours = isCalendar && item.rows.some(followsStoreHours)
  const store = useRows(needsStoreHours ? ScheduleTreeId.STORE_HOURS : '', tree)
  const storeHours = useMemo(() => toStoreHours(store.rows), [store.rows])

  const needed = [
    { poll: devices, failure: 't914' },
    // A group can be opened while it is empty, but also while its list is still to come or has failed.
    itemId === ScheduleTreeId.LIGHTING && { poll: zones, failure: 't4440' },
    itemId === ScheduleTreeId.HVAC && { poll: hvacUnits, failure: 't4440' },
    item.poll && { poll: item.poll, failure: 't4440' },
    store.poll && { poll: store.poll, failure: 't4443' },
  ].flatMap((read) => read || [])
  const isReady = needed.every(({ poll }) => poll.data !== undefined && !poll.error)

  return {
    /** Absent until all that they rest on has been read. */
    rows: isReady ? item.rows : undefined,
    storeHours,
    timeFormat: item.timeFormat,
    /** The key of the message that says what could not be read. */
    failure: needed.find(({ poll }) => poll.error && !poll.isRefreshing)?.failure,
    isRefreshing: needed.some(({ poll }) => poll.isRefreshing),
    async refresh() {
      const failed = [devices, zones, hvacUnits, item.poll, store.poll].filter(
        (poll) => poll?.error,
      )
      await Promise.all(failed.map((poll) => poll?.refresh()))
    },
  }
}

function useRows(itemId: string, { url, refrigerations }: ScheduleTree) {
  const { t, i18n } = useTranslation()
  const { user } = useAuth()
  const is24Hour = useUnitPreferences().timeFormat === UnitTimeFormat.iso
  const timeFormat = is24Hour ? TimeFormat.FORMAT_24 : TimeFormat.FORMAT_12
  const setting = is24Hour ? UnitTimeFormat.iso : UnitTimeFormat.meridiem
  // The lighting group is no zone, and the unit would refuse its number.
  const action = itemId === ScheduleTreeId.LIGHTING ? undefined : getScheduleKind(itemId)?.action

  const poll = usePoll(
    action && ['schedules', url, user, action, getScheduleIndex(itemId), setting, i18n.language],
    async ([, url, user, action, index, setting]): Promise<ScheduleData> => {
      if (action !== XmlAction.READ_HVACS)
        return readScheduleList(index, url, user, action, setting)
      const hvac = (await readHvacUnits(url, user)).find(({ ahindex }) => ahindex === index)
      const detail = hvac && (await fetchHvacUnitSchedules(url, user, hvac, t))
      return detail ? toHvacScheduleRecords(detail, timeFormat, t) : []
    },
    READ_ONCE,
  )
  const rows = useMemo(
    () => (poll.data ? buildScheduleRows(poll.data, itemId, timeFormat, refrigerations) : []),
    [poll.data, itemId, timeFormat, refrigerations],
  )
  return { rows, timeFormat, poll: action && poll }
}
