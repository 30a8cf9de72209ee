import {
  endMute,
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
const NO_UNITS: readonly string[] = []

/** Decides when the alarms of the site at `ip` are heard. Silent for its first ten seconds. */
export function createAlarmSound(ip: string, player: SoundPlayer, isPageReloaded: boolean) {
  const listeners = new Set<() => void>()
  let state = {
    isOn: readIsSoundOn(ip),
    actionMask: readActionMask(ip),
    isMuted: !isPageReloaded && readAlarmPreference(ip, 'muteAlarm') === 'true',
    alarms: [] as readonly Pick<AlarmRecord, 'action_number'>[],
    unreadUnits: NO_UNITS,
  }
  // Not the wall clock, which may be set back.
  let lastPlayTime = performance.now()
  let repeatTimer: ReturnType<typeof setTimeout> | undefined
  let unmuteTimer: ReturnType<typeof setTimeout> | undefined

  function isAudible() {
    const { isOn, isMuted, alarms, actionMask } = state
    const bits = alarms.map((alarm) => toActionBit(Number(alarm.action_number)))
    return isOn && !isMuted && bits.some((bit) => isActionCodeEnabled(bit, actionMask))
  }

  function update(change: Partial<typeof state>) {
    state = { ...state, ...change }
    for (const listener of listeners) listener()
    void playIfDue()
  }

  /** Repeats by itself, and not with the poll's answers: a unit that falls silent gives none. */
  async function playIfDue() {
    clearTimeout(repeatTimer)
    if (!isAudible()) return
    const previousTime = lastPlayTime
    const waitMs = Math.ceil(previousTime + LEAST_GAP_MS - performance.now())
    repeatTimer = setTimeout(() => void playIfDue(), waitMs > 0 ? waitMs : LEAST_GAP_MS)
    if (waitMs > 0) return

    const startTime = performance.now()
    lastPlayTime = startTime
    try {
      await player.play()
    } catch (reason) {
      // Unless it has only given way to a later one.
      if (lastPlayTime === startTime) lastPlayTime = previousTime
      console.warn('Playback failed:', reason)
    }
  }

  function startUnmuteTimer() {
    clearTimeout(unmuteTimer)
    unmuteTimer = setTimeout(() => {
      endMute(ip)
      update({ isMuted: false })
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
        clearTimeout(repeatTimer)
        player.stop()
      }
    },
    hear: (alarms: typeof state.alarms, unreadUnits = NO_UNITS) => update({ alarms, unreadUnits }),
    /** The labels of the units whose new alarms would not be heard. A mute hardly asks for them. */
    getUnreadUnits: () => (state.isMuted ? NO_UNITS : state.unreadUnits),
    switchOn: (isOn: boolean) => update({ isOn }),
    selectActions: (actionMask: number) => update({ actionMask }),
    mute() {
      player.stop()
      saveAlarmPreference(ip, { muteAlarm: 'true' })
      update({ isMuted: true })
      startUnmuteTimer()
    },
  }
}
