import {
  isActionCodeEnabled,
  readActionMask,
  readAlarmPreference,
  readIsSoundOn,
  saveAlarmPreference,
  toActionBit,
} from '@/runtime/alarms/alarmPreferences'
import type { AlarmRecord } from '@/unit/alarms/alarms'

export type AlarmSound = ReturnType<typeof createAlarmSound>

export interface SoundPlayer {
  /** Plays from the start. Fails when the browser refuses. */
  play(): Promise<void>
  stop(): void
}

export const MUTE_TIME_MS = 20 * 60_000
const LEAST_GAP_MS = 10_000

/** Decides when the alarms of the site at `ip` are heard. Silent for its first ten seconds. */
export function createAlarmSound(ip: string, player: SoundPlayer, isPageReloaded: boolean) {
  const listeners = new Set<() => void>()
  let state = {
    isOn: readIsSoundOn(ip),
    actionMask: readActionMask(ip),
    isMuted: !isPageReloaded && readAlarmPreference(ip, 'muteAlarm') === 'true',
    alarms: [] as readonly Pick<AlarmRecord, 'action_number'>[],
  }
  let lastPlayTime = Date.now()
  let unmuteTimer: ReturnType<typeof setTimeout> | undefined

  function isAudible() {
    const { isOn, isMuted, alarms, actionMask } = state
    const bits = alarms.map((alarm) => toActionBit(Number(alarm.action_number)))
    return isOn && !isMuted && bits.some((bit) => isActionCodeEnabled(bit, actionMask))
  }

  function update(change: Partial<typeof state>) {
    state = { ...state, ...change }
    for (const listener of listeners) listener()
  }

  async function playIfDue() {
    const previousTime = lastPlayTime
    if (!isAudible() || Date.now() - previousTime < LEAST_GAP_MS) return
    // Set now, not once the file has loaded: the next poll would come a moment too early.
    lastPlayTime = Date.now()
    try {
      await player.play()
    } catch (reason) {
      lastPlayTime = previousTime
      console.warn('Playback failed:', reason)
    }
  }

  function startUnmuteTimer() {
    clearTimeout(unmuteTimer)
    unmuteTimer = setTimeout(() => {
      saveAlarmPreference(ip, { muteAlarm: 'false' })
      update({ isMuted: false })
      void playIfDue()
    }, MUTE_TIME_MS)
  }

  return {
    isAudible,
    isMuted: () => state.isMuted,
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    /** Gives the call that stops it. A mute left over from an earlier login ends like any other. */
    start() {
      if (state.isMuted) startUnmuteTimer()
      return () => {
        clearTimeout(unmuteTimer)
        player.stop()
      }
    },
    /** For every answer of the poll, changed or not: that is what repeats the sound. */
    hear(alarms: typeof state.alarms) {
      update({ alarms })
      void playIfDue()
    },
    switchOn(isOn: boolean) {
      update({ isOn })
      void playIfDue()
    },
    selectActions: (actionMask: number) => update({ actionMask }),
    mute() {
      player.stop()
      saveAlarmPreference(ip, { muteAlarm: 'true' })
      update({ isMuted: true })
      startUnmuteTimer()
    },
    /** The next login starts unmuted. */
    resetForLogout() {
      saveAlarmPreference(ip, { muteAlarm: 'false' })
      player.stop()
    },
  }
}
