/*
 * Reads one piece of equipment again and returns its current record. Kinds that come as lists pass
 * through `readTree`, which reads and groups the whole kind, and then `pickDevice`, which finds
 * the id in that tree or throws. The suction and meter fetchers send further reads and add the
 * result to the record, while `fetchDeviceValue` asks for the one device directly. The fetchers
 * share one key tuple, whose `isPoll` is handed down to the reads.
 */
import { fetchDeviceConfigurationList } from '../menus/deviceSettings'
import { fetchDeviceStatusTabs } from '../menus/deviceStatus'
import type { ConfigurationItem } from '../menus/listItem'
import type { LoginUser } from '../session/user'
import { endsIdleLogin } from '../site/storedUnits'
import type { UnitRecord } from '../site/unitRecord'
import { findUnitByHost } from './deviceAddress'
import { fetchDevicesByType, readDevicesByKind } from './deviceLists'
import type { DeviceNode } from './deviceRecord'
import { groupDevicesByType } from './deviceTrees'
import type { DeviceTypeName } from './deviceTypes'
import { readCsDeviceValue } from './deviceValues'
import { DeviceKind } from './enumerations'
import { type EquipmentRecord, resolveEquipmentRecord } from './equipment'
import { findParentRack } from './refrigerationTree'

// Each fetcher reads one device anew. Most kinds have no command for that: their whole list is read.

export type DeviceFetcherKey = readonly [
  label: string,
  id: string,
  url: string,
  device: DeviceNode,
  user: LoginUser | null,
  units: readonly UnitRecord[],
  isPoll?: boolean,
]

export type DeviceFetcher<Polled = EquipmentRecord> = (key: DeviceFetcherKey) => Promise<Polled>

/**
 * `list` stays absent when no unit matches the device's host or the unit offers no status tab.
 */
export interface MeterRecord extends EquipmentRecord {
  /** The rows of its first status tab. */
  list?: (ConfigurationItem & { setpoint?: string })[]
}

/**
 * These constants are built while the module loads, before `deviceFetcher` is reached further
 * down. That works because a function declaration is hoisted; as a `const` it would fail here.
 */
export const fetchCondenser = deviceFetcher('refrig', 'No condenser found')
export const fetchRackDevice = deviceFetcher('refrig', 'No device found')
export const fetchHvac = deviceFetcher('hvac', 'No hvac found')
export const fetchLights = deviceFetcher('lights', 'No lights found')
export const fetchMisc = deviceFetcher('misc', 'No misc found')

/** A rack that is gone has no devices. */
export const fetchRack: DeviceFetcher = async (key) => {
  const [, id, , device] = key
  // Just a rack that is not found ends in the fallback. A read that fails still rejects.
  return resolveEquipmentRecord(id, await readTree('refrig', key)) ?? { ...device, devices: [] }
}

export const fetchSuction: DeviceFetcher = async (key) => {
  const [, , url, , user, units, isPoll] = key
  const tree = await readTree('refrig', key)
  const group = pickDevice(tree, key, 'No suction device found')

  const rack = findParentRack(group, tree)
  // Undefined for a group without a rack and for any `rec_type` outside the map; no inputs are
  // requested then.
  const kind = LIQUID_INPUT_KINDS.get(rack?.rec_type)
  // Every unit counts its own inputs.
  const unit = findUnitByHost(units, rack)
  const inputs = kind && unit ? await readDevicesByKind([url, [unit], kind, user, isPoll]) : []
  // The first check keeps an input without an index from matching a rack without `rec_bpidx`, as
  // two undefined values are equal.
  const input = inputs.find(({ bpidx }) => bpidx && bpidx === rack?.rec_bpidx)
  return { ...group, liquid: input ?? group.liquid }
}

export const fetchMeter: DeviceFetcher<MeterRecord> = async (key) => {
  const [, , url, device, user, units, isPoll] = key
  const meter = pickDevice(await readTree('meter', key), key, 'No meter found')
  const unit = findUnitByHost(units, device)
  if (!unit) return meter
  // The list read decides about the poll mark unit by unit; the two reads below need the same
  // decision for the meter's unit.
  const isMarked = isPoll && endsIdleLogin(unit)
  const [tab] = await fetchDeviceStatusTabs([url, unit, device, user], isMarked)
  if (!tab) return meter
  const { list } = await fetchDeviceConfigurationList([url, unit, device, user, tab, ''], isMarked)
  return { ...meter, list }
}

/** For a case controller or a drive, which the unit reads on its own. */
export const fetchDeviceValue: DeviceFetcher = async ([, , url, device, user, units, isPoll]) => {
  const current = await readCsDeviceValue(url, units, device, user, isPoll)
  if (!current) throw new Error('No device found')
  // Fresh values win, and fields that the value reply lacks stay as they were in the key.
  return { ...device, ...current }
}

const LIQUID_INPUT_KINDS = new Map<string | undefined, DeviceKind>([
  ['1', DeviceKind.SI],
  ['2', DeviceKind.OI],
])

function deviceFetcher(deviceType: DeviceTypeName, notFound: string): DeviceFetcher {
  return async (key) => pickDevice(await readTree(deviceType, key), key, notFound)
}

async function readTree(deviceType: DeviceTypeName, key: DeviceFetcherKey) {
  const [, , url, , user, units, isPoll] = key
  const devices = await fetchDevicesByType([url, deviceType, user, units, isPoll])
  return groupDevicesByType(deviceType, devices)
}

function pickDevice(tree: DeviceNode[], [, id, , device]: DeviceFetcherKey, notFound: string) {
  const found = resolveEquipmentRecord(id, tree)
  if (found) return found
  // The parent is looked up from the device in the key, since the tree no longer has it. Tap water
  // in an empty tree thus fails with the rack message, not with the "No device found" of its
  // fetcher.
  const hasLostRack = device.deviceType === 'refrig' && !findParentRack(device, tree)
  throw new Error(hasLostRack ? 'No rack device found' : notFound)
}
