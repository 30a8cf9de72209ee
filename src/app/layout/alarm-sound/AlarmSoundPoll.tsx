import { useEffect, useSyncExternalStore } from 'react'
import { useActiveAlarms } from '@/runtime/alarms/useActiveAlarms'
import { useMovedUnits } from '@/runtime/site/useMovedUnits'
import { type AlarmSound, MUTE_TIME_MS } from './alarmSound'

/** Draws nothing. A component of its own, so that changing alarms do not redraw the layout. */
export function AlarmSoundPoll({ sound }: { sound: AlarmSound }) {
  const isMuted = useSyncExternalStore(sound.subscribe, sound.isMuted)
  const { pollers, alarms, unreadUnits, failedHosts } = useActiveAlarms({
    intervalMs: isMuted ? MUTE_TIME_MS : 10_000,
    pollsWhenHidden: true,
    readsOnFocus: true,
  })
  // The bell's own poll rests while the page is hidden.
  useMovedUnits(failedHosts)
  useEffect(() => sound.hear(alarms, unreadUnits), [alarms, unreadUnits, sound])
  return pollers
}
