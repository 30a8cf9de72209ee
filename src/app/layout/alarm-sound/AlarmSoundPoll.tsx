import { useEffect, useSyncExternalStore } from 'react'
import useSWR from 'swr'
import { pollActiveAlarms, useActiveAlarmsKey } from '@/runtime/alarms/activeAlarmsKey'
import { pollThroughErrors } from '@/runtime/request-cache/pollThroughErrors'
import { type AlarmSound, MUTE_TIME_MS } from './alarmSound'

/** Draws nothing. A component of its own, so that changing alarms do not redraw the layout. */
export function AlarmSoundPoll({ sound }: { sound: AlarmSound }) {
  const isMuted = useSyncExternalStore(sound.subscribe, sound.isMuted)
  const { data } = useSWR(useActiveAlarmsKey(), pollActiveAlarms, {
    ...pollThroughErrors(isMuted ? MUTE_TIME_MS : 10_000),
    refreshWhenHidden: true,
    revalidateOnFocus: true,
    revalidateIfStale: true,
    onSuccess: ({ alarms }) => sound.hear(alarms),
  })

  // `onSuccess` misses the answers to the dashboard's reads of the same entry.
  useEffect(() => {
    if (data) sound.hear(data.alarms)
  }, [data, sound])
  return null
}
