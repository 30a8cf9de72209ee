/*
 * Reads the device lists of a site's units and joins them into one flat list. A type name becomes
 * a device kind, `readDevicesByKind` asks the units that have this kind in parallel,
 * `readUnitDevices` chooses command and index, and `readList` sends the request and brings the
 * reply into a uniform shape. Miscellaneous devices take a path of their own, because in the
 * history context the I/O point lists are merged into them. Grouping into trees happens on top of
 * the flat list, in `fetchDevicesByTypes` or at the caller.
 */
import { type OneOrMany, toArray } from '@/lib/lists'
import { credentialsOf, type LoginUser } from '../session/user'
import { endsIdleLogin } from '../site/storedUnits'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import { sendXmlCommand } from '../wire/command'
import { type TextRecord, toRecord } from '../wire/reply'
import { CLIENT_MARKS, pollMark, XmlAction } from '../wire/vocabulary'
import { type DeviceNode, type DeviceRecord, toDeviceRecords } from './deviceRecord'
import { groupDevicesByType } from './deviceTrees'
import { type DeviceTypeName, filterUnitsWithDevices, toDeviceGroup } from './deviceTypes'
import { DeviceKind, SType } from './enumerations'

export interface DeviceListReply {
  device?: OneOrMany<DeviceRecord>
  /** The options that the reads of the `T_` kinds answer with. */
  dt?: { ld?: OneOrMany<TextRecord> }
}

/** With this context, a read of the miscellaneous devices takes in all I/O points as well. */
export const HISTORY_CONTEXT = 'History'

/** The tag under which the request cache holds the devices of a kind. */
export const GET_DEVICES_BY_TYPE = 'GET_DEVICES_BY_TYPE'

/**
 * Gives the ungrouped list; callers that need racks or zones pass it to `groupDevicesByType` with
 * the same type.
 */
export function fetchDevicesByType([url, deviceType, user, units, isPoll, context]: readonly [
  url: string,
  deviceType: DeviceTypeName,
  user: LoginUser | null,
  units: readonly UnitRecord[],
  isPoll?: boolean,
  context?: string,
]): Promise<DeviceRecord[]> {
  return readDevicesByKind([url, units, toDeviceGroup(deviceType), user, isPoll, context])
}

/** The trees of several kinds, by kind. One failed unit fails the read. */
export async function fetchDevicesByTypes<Kind extends DeviceTypeName>(
  url: string,
  kinds: readonly Kind[] = [],
  user: LoginUser | null,
  units: readonly UnitRecord[],
  isPoll?: boolean,
  context?: string,
): Promise<Record<Kind, DeviceNode[]>> {
  // The kinds are requested at the same time, so their commands may reach a unit in any order.
  const trees = kinds.map(async (kind) => {
    const devices = await fetchDevicesByType([url, kind, user, units, isPoll, context])
    return [kind, groupDevicesByType(kind, devices)]
  })
  return Object.fromEntries(await Promise.all(trees))
}

/** The devices of the whole site, in the order of the units. One failed unit fails the read. */
export async function readDevicesByKind([url, units, kind, user, isPoll, context]: readonly [
  url: string,
  units: readonly UnitRecord[],
  kind: DeviceKind,
  user: LoginUser | null,
  isPoll?: boolean,
  context?: string,
]): Promise<DeviceRecord[]> {
  // The poll mark is decided for each unit: in a poll of two units, one may get it and the other
  // not. `Promise.all` keeps the order of the units, whichever answers first.
  const replies = await Promise.all(
    filterUnitsWithDevices(units, kind).map((unit) =>
      readUnitDevices(url, unit, kind, user, isPoll && endsIdleLogin(unit), context),
    ),
  )
  const devices = replies.flatMap(getDevices)
  // Meters are read with the same command as miscellaneous devices, so they can turn up in that
  // reply and are taken out by `stype`. A device without `stype` stays. The kind `METER` itself
  // must not be filtered, or its list would be emptied.
  return kind === DeviceKind.MISC
    ? devices.filter(({ stype }) => stype !== SType.S_TYPE_METER)
    : devices
}

export async function readUnitDevices(
  url: string,
  unit: UnitRecord,
  kind: DeviceKind,
  user: LoginUser | null,
  isPoll?: boolean,
  context?: string,
): Promise<DeviceListReply> {
  if (kind === DeviceKind.MISC) return readMiscDevices(url, unit, user, 0, isPoll, context)

  const action = deviceKindToReadAction(kind)
  if (kind === DeviceKind.HVAC) {
    // The ambient value belongs to the reply as a whole. It is copied onto each device because the
    // caller joins the devices of several units, after which a value on the reply would be lost.
    const { ambient, ...reply } = await readList(url, unit, user, { action }, isPoll)
    return { ...reply, device: getDevices(reply).map((device) => ({ ...device, ambient })) }
  }
  // `METER` and `MISC` share one action and differ by index: 1 asks for the meters, 0 for the
  // rest.
  return readList(url, unit, user, { action, index: kind === DeviceKind.METER ? 1 : 0 }, isPoll)
}

/** For the history, a list that the unit does not give is left out. */
export async function readMiscDevices(
  url: string,
  unit: UnitRecord,
  user: LoginUser | null,
  index: number,
  isPoll?: boolean,
  context?: string,
): Promise<{ device: DeviceRecord[] }> {
  // The index given by the caller goes with each of the lists, the point lists included.
  const read = (kind: DeviceKind) =>
    readList(url, unit, user, { action: deviceKindToReadAction(kind), index }, isPoll).then(
      getDevices,
    )
  // Outside the history a failed read rejects, so the caller can tell it from a unit without
  // devices.
  if (context !== HISTORY_CONTEXT) return { device: await read(DeviceKind.MISC) }

  // Each read has its own `catch`, so a failed list turns into an empty one and the others
  // survive. A single `catch` around `Promise.all` would drop them all. The result keeps the order
  // of the kinds, miscellaneous devices first.
  const lists = await Promise.all(
    [DeviceKind.MISC, ...POINT_KINDS].map((kind) => read(kind).catch(() => [])),
  )
  return { device: lists.flat() }
}

export function getDevices(reply: DeviceListReply): DeviceRecord[] {
  return toArray(reply.device)
}

/**
 * A kind without an entry falls back to the general device list, which is how the refrigeration
 * devices are read.
 */
export function deviceKindToReadAction(kind: DeviceKind): XmlAction {
  return READ_ACTIONS[kind] ?? XmlAction.READ_DEVICES
}

const POINT_KINDS = [DeviceKind.OI, DeviceKind.RO, DeviceKind.SI, DeviceKind.VO]

/**
 * Several kinds may share an action, so an action cannot be turned back into one kind. A new kind
 * with a command of its own needs an entry here, or it silently reads the general list.
 */
const READ_ACTIONS: Partial<Record<DeviceKind, XmlAction>> = {
  [DeviceKind.HVAC]: XmlAction.READ_HVAC,
  [DeviceKind.LIGHTS]: XmlAction.READ_LIGHTING,
  [DeviceKind.MISC]: XmlAction.READ_MISC,
  [DeviceKind.OVERRIDES]: XmlAction.READ_MISC,
  [DeviceKind.FANS]: XmlAction.READ_MISC,
  [DeviceKind.LEAK]: XmlAction.READ_MISC,
  [DeviceKind.ALARMS]: XmlAction.READ_MISC,
  [DeviceKind.METER]: XmlAction.READ_MISC,
  [DeviceKind.SCHED]: XmlAction.READ_SCHEDULE,
  [DeviceKind.CALC]: XmlAction.READ_OTHERS,
  [DeviceKind.WQT]: XmlAction.READ_OTHERS,
  [DeviceKind.DRIVE]: XmlAction.READ_OTHERS,
  [DeviceKind.OI]: XmlAction.READ_POINTS_OI,
  [DeviceKind.RO]: XmlAction.READ_POINTS_RO,
  [DeviceKind.SI]: XmlAction.READ_POINTS_SI,
  [DeviceKind.VO]: XmlAction.READ_POINTS_VO,
  [DeviceKind.T_EVAP]: XmlAction.READ_DEVICE_TYPE_EVAP,
  [DeviceKind.T_RACK]: XmlAction.READ_DEVICE_TYPE_RACK,
  [DeviceKind.T_HVAC]: XmlAction.READ_DEVICE_TYPE_HVAC,
  [DeviceKind.T_METER]: XmlAction.READ_DEVICE_TYPE_METER,
  [DeviceKind.T_DRIVE]: XmlAction.READ_DEVICE_TYPE_DRIVE,
  [DeviceKind.T_FANS]: XmlAction.READ_DEVICE_TYPE_ECFAN,
  [DeviceKind.T_LIGHT]: XmlAction.READ_DEVICE_TYPE_LIGHT,
  [DeviceKind.T_LEAK]: XmlAction.READ_DEVICE_TYPE_LEAK,
  [DeviceKind.T_CORE]: XmlAction.READ_DEVICE_TYPE_CSMD,
}

async function readList(
  url: string,
  unit: UnitRecord,
  user: LoginUser | null,
  list: { action: XmlAction; index?: number },
  isPoll: boolean | undefined,
) {
  // `device` is split off because it goes through its own conversion, while the remaining reply is
  // shaped by the template below.
  const { device, ...reply } = await sendXmlCommand({
    url: getUnitUrl(url, unit),
    attributes: { ...credentialsOf(user), ...CLIENT_MARKS, ...list, ...pollMark(isPoll) },
  })
  return {
    ...toRecord<Pick<DeviceListReply, 'dt'> & { ambient?: string }>(reply, { dt: { ld: [{}] } }),
    device: toDeviceRecords(device),
  }
}
