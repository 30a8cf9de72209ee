import type { AlarmRecord } from '../../alarms/alarms'
import { fetchActiveAlarmReport } from '../../alarms/siteAlarms'
import { type ParsedDataPointId, parseDataPointId } from '../../devices/dataPointIds'
import { readDevicesByKind } from '../../devices/deviceLists'
import { DeviceKind, NodeType } from '../../devices/enumerations'
import type { LoginUser } from '../../session/user'
import { askEveryUnit, throwIfSessionLost } from '../../site/askEveryUnit'
import type { UnitRecord } from '../../site/unitRecord'
import type { LivePointValue } from './pointValues'

/** An entry without an id has neither. */
export interface LivePointState extends LivePointValue {
  alarm?: AlarmRecord
  defrost?: number
}

/** An alarm, or a defrost, at the address of its device. */
export interface Mark<State> {
  host?: string
  address: string
  state: State
}

export interface MarkReport<State> {
  marks: Mark<State>[]
  /** The addresses of the units whose marks are missing. */
  failedUnits: string[]
}

type SiteKey = readonly [url: string, user: LoginUser | null, units: readonly UnitRecord[]]

export async function readAlarmMarks(
  key: SiteKey,
  isPoll: boolean,
): Promise<MarkReport<AlarmRecord>> {
  const { alarms, failedUnits } = await fetchActiveAlarmReport([...key, isPoll])
  return { marks: alarms.map((alarm) => markOf(alarm.unitNumber, alarm, alarm)), failedUnits }
}

/** Each unit by itself, so that one that is away does not freeze the defrosts of the others. */
export async function readDefrostMarks(
  [url, user, units]: SiteKey,
  isPoll: boolean,
): Promise<MarkReport<number>> {
  const site = await askEveryUnit(units, async (unit) => {
    const devices = await readDevicesByKind([url, [unit], DeviceKind.REFRIG, user, isPoll])
    return devices.map((device) => markOf(unit.unit_addr, device, Number(device.defrost) || 0))
  })
  throwIfSessionLost(site)
  return {
    marks: [...site.answers.values()].flat(),
    failedUnits: [...site.failures.keys()].map(({ unit_addr }) => unit_addr),
  }
}

/** A unit's silence ends no alarm. */
export function keepMarksOfFailedUnits<State>(
  former: readonly Mark<State>[],
  { marks, failedUnits }: MarkReport<State>,
): Mark<State>[] {
  return [...marks, ...former.filter(({ host = '' }) => failedUnits.includes(host))]
}

export function mergePointStates(
  values: readonly LivePointValue[],
  alarms: readonly Mark<AlarmRecord>[],
  defrosts: readonly Mark<number>[],
): LivePointState[] {
  const alarmAt = firstByAddress(alarms)
  const defrostAt = firstByAddress(defrosts)
  return values.map((value) => {
    const parsed = parseDataPointId(value.id)
    if (!parsed) return value
    // The answer for a parameter names neither module nor point.
    const device = parsed.nodetype === NodeType.NODETYPE_GN ? parsed : value
    return {
      ...value,
      alarm: alarmAt.get(addressOf(parsed.host, parsed)),
      defrost: defrostAt.get(addressOf(parsed.host, device)) ?? 0,
    }
  })
}

function markOf<State>(host: string | undefined, device: ParsedDataPointId, state: State) {
  return { host, address: addressOf(host, device), state }
}

function addressOf(host: string | undefined, { nodetype, node, mod, point }: ParsedDataPointId) {
  return [host, nodetype, node, mod, point].join()
}

function firstByAddress<State>(marks: readonly Mark<State>[]) {
  return new Map(marks.toReversed().map(({ address, state }) => [address, state]))
}
