import { persistentStore } from '@/lib/stores'
import { getProxyConfig } from '@/unit/wire/proxy'

export interface AlarmSoundSetting {
  /** "1" for on, "0" for off. */
  value: string
  label: string
}

export interface AlarmPreferences {
  alarmSoundEnable?: AlarmSoundSetting
  /** As decimal text: with bit n - 1 set, alarms of the action number n may sound. */
  actionCodes?: string
  muteAlarm?: 'true' | 'false'
}

/** The preferences for the site that is reached at `ip`; through the cloud proxy, see `toEntryIp`. */
type Entry = AlarmPreferences & { ip: string }

const STORE_KEY = 'alarmPref'

export const ACTION_NUMBERS = [1, 2, 3, 4, 5, 6, 7, 8]

/** All action numbers, until the user chooses others; a reload forgets the choice. */
let alarmActionCodeDefault = 255

export function readAlarmPreference<Key extends keyof AlarmPreferences>(address: string, key: Key) {
  const ip = toEntryIp(address)
  return readEntries().find((entry) => entry.ip === ip)?.[key]
}

export function saveAlarmPreference(address: string, patch: AlarmPreferences) {
  if (!address) return
  const ip = toEntryIp(address)
  const entries = readEntries()
  const own = entries.find((entry) => entry.ip === ip)
  if (own) Object.assign(own, patch)
  else entries.push({ ip, ...patch })
  persistentStore.setJson(STORE_KEY, entries)
}

export function endMute(ip: string) {
  saveAlarmPreference(ip, { muteAlarm: 'false' })
}

/** For a new login: a window that was merely closed has left its mute behind. */
export function endFormerMute(ip: string) {
  if (readAlarmPreference(ip, 'muteAlarm') === 'true') endMute(ip)
}

/** Fills in the defaults that the entry lacks, and moves it to the end of the list. */
export function completeAlarmPreferences(address: string, defaultSetting: AlarmSoundSetting) {
  if (!address) return
  const ip = toEntryIp(address)
  const entries = readEntries()
  const defaults = { alarmSoundEnable: defaultSetting, actionCodes: `${alarmActionCodeDefault}` }
  persistentStore.setJson(STORE_KEY, [
    ...entries.filter((entry) => entry.ip !== ip),
    { ip, ...defaults, ...entries.find((entry) => entry.ip === ip) },
  ])
}

export function readIsSoundOn(ip: string): boolean {
  return isSoundOn(readAlarmPreference(ip, 'alarmSoundEnable'))
}

export function isSoundOn(setting: AlarmSoundSetting | undefined): boolean {
  return Number(setting?.value) !== 0
}

export function readActionMask(ip: string): number {
  return Number(readAlarmPreference(ip, 'actionCodes') || alarmActionCodeDefault)
}

/** The mask also becomes the default for sites that have none yet. */
export function saveActionMask(ip: string, mask: number) {
  alarmActionCodeDefault = mask
  saveAlarmPreference(ip, { actionCodes: String(mask) })
}

/** 0 for what is no action number. */
export function toActionBit(actionNumber: number): number {
  return ACTION_NUMBERS.includes(actionNumber) ? 1 << (actionNumber - 1) : 0
}

export function isActionCodeEnabled(bit: number, mask: number): boolean {
  return Number.isInteger(mask) && mask >= 0 && bit !== 0 && (mask & bit) === bit
}

/** Behind the cloud proxy many stores have the same private addresses. */
function toEntryIp(address: string): string {
  const { proxyEnabled, siteId, deviceGuid } = getProxyConfig()
  return proxyEnabled ? [siteId, deviceGuid, address].join(' ') : address
}

function readEntries(): Entry[] {
  try {
    const stored: unknown = JSON.parse(persistentStore.get(STORE_KEY) || '[]')
    return Array.isArray(stored) ? stored.filter((entry) => typeof entry?.ip === 'string') : []
  } catch (error) {
    console.error('Failed to parse alarm preferences:', error)
    return []
  }
}
