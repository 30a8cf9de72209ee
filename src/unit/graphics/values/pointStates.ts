import type { AlarmRecord } from '../../alarms/alarms'
import { fetchActiveAlarmReport } from '../../alarms/siteAlarms'
import {
  type DataPointId,
  type ParsedDataPointId,
  parseDataPointId,
} from '../../devices/dataPointIds'
import { readDevicesByKind } from '../../devices/deviceLists'
import { DeviceKind, NodeType } from '../../devices/enumerations'
import type { LoginUser } from '../../session/user'
import { toAddressNumber, type UnitRecord } from '../../site/unitRecord'
import type { LivePointValue } from './pointValues'

/** An entry without an id has no defrost state. */
export interface LivePointState extends LivePointValue {
  defrost?: number
}

/** An alarm, or a defrost, at the address of its device. */
interface Mark<State> {
  address: string
  state: State
}

type UnitKey = readonly [url: string, user: LoginUser | null, unit: UnitRecord]

/** The reader remembers each unit's last answer: an alarm never moves to another device. */
export function createAlarmMarkReader() {
  const lastRead = new Map<string, AlarmRecord[]>()
  return async ([url, user, unit]: UnitKey, isPoll: boolean) => {
    const host = unit.unit_addr
    const report = await fetchActiveAlarmReport([url, user, [unit], isPoll], lastRead.get(host))
    // Nothing is remembered of a unit that failed, which may number its alarms anew after a restart.
    lastRead.set(host, report.alarms)
    if (report.failedUnits.length > 0) throw new Error(`The alarms of unit ${host} were not read`)
    return report.alarms.map((alarm) => markOf(alarm.unitNumber, alarm, alarm))
  }
}

export async function readDefrostMarks([url, user, unit]: UnitKey, isPoll: boolean) {
  const devices = await readDevicesByKind([url, [unit], DeviceKind.REFRIG, user, isPoll])
  return devices.map((device) => markOf(unit.unit_addr, device, Number(device.defrost) || 0))
}

/** Also of a point without a value: a controller that is offline has an alarm for just that. */
export function findPointAlarms(
  ids: readonly DataPointId[],
  alarms: readonly Mark<AlarmRecord>[],
): Map<DataPointId, AlarmRecord> {
  const alarmAt = firstByAddress(alarms)
  const found = ids.map((id) => {
    const point = parseDataPointId(id)
    return [id, point && alarmAt.get(addressOf(point.host, point))] as const
  })
  return new Map(found.flatMap(([id, alarm]) => (alarm ? [[id, alarm]] : [])))
}

export function mergeDefrosts(
  values: readonly LivePointValue[],
  defrosts: readonly Mark<number>[],
): LivePointState[] {
  const defrostAt = firstByAddress(defrosts)
  return values.map((value) => {
    const parsed = parseDataPointId(value.id)
    if (!parsed) return value
    // The answer for a parameter names neither module nor point.
    const device = parsed.nodetype === NodeType.NODETYPE_GN ? parsed : value
    return { ...value, defrost: defrostAt.get(addressOf(parsed.host, device)) ?? 0 }
  })
}

function markOf<State>(host: string | undefined, device: ParsedDataPointId, state: State) {
  return { address: addressOf(host, device), state }
}

function addressOf(host: string | undefined, { nodetype, node, mod, point }: ParsedDataPointId) {
  return [toAddressNumber(host), nodetype, node, mod, point].join()
}

function firstByAddress<State>(marks: readonly Mark<State>[]) {
  return new Map(marks.toReversed().map(({ address, state }) => [address, state]))
}
