import {
  type GenericParameterPoint,
  type IoPoint,
  readIoDeviceParams,
} from '../../devices/dataPoints'
import type { LoginUser } from '../../session/user'
import { askEveryUnit, throwIfSessionLost } from '../../site/askEveryUnit'
import type { UnitNetwork } from '../../site/unitRecord'
import { XmlAction } from '../../wire/vocabulary'
import { type GenericDevicePoint, readGenericDevicePoints } from '../values/pointLists'

/** A unit of the tree. Without a URL or a network its groups are empty. */
export interface TreeUnit {
  id: string
  name: string
  url: string | undefined
  network: Pick<UnitNetwork, 'addr'> | undefined
}

export interface PointGroup {
  action: XmlAction
  id: string
  name: string
  items: (IoPoint | GenericParameterPoint | GenericDevicePoint)[]
}

export interface UnitBranch {
  id: string
  name: string
  items: PointGroup[]
  /** Some group could not be read. */
  isIncomplete?: boolean
}

export type ParameterTreeEntry = UnitBranch | PointGroup | PointGroup['items'][number]

const GROUPS = [
  [XmlAction.READ_INPUTS, 't3167'],
  [XmlAction.READ_RELAYS, 't3166'],
  [XmlAction.READ_SENSORS, 't3165'],
  [XmlAction.READ_VAR_OUTS, 't3168'],
  [XmlAction.READ_METERS, 't3169'],
  [XmlAction.READ_GENERIC, 't3170'],
] as const

/**
 * A group's `name` is its message key. A group that cannot be read is empty; it fails when that goes
 * for all of them.
 */
export async function readUnitBranch(unit: TreeUnit, user: LoginUser | null): Promise<UnitBranch> {
  const read = await askEveryUnit(GROUPS, ([action]) => readGroup(unit, user, action))
  throwIfSessionLost(read)
  if (read.answers.size === 0) throw read.failures.get(GROUPS[0])

  const items = GROUPS.map((group) => {
    const [action, name] = group
    return { action, name, id: unit.id + action, items: read.answers.get(group) ?? [] }
  })
  return { id: unit.id, name: unit.name, items, isIncomplete: read.failures.size > 0 }
}

/** The entries that have none below them: the points, and any group or device that is empty. */
export function listLeaves(entries: readonly ParameterTreeEntry[]): ParameterTreeEntry[] {
  return entries.flatMap((entry) => {
    const items = 'items' in entry && Array.isArray(entry.items) ? entry.items : []
    return items.length > 0 ? listLeaves(items) : entry
  })
}

async function readGroup({ url, network }: TreeUnit, user: LoginUser | null, action: XmlAction) {
  if (!url || !network) return []
  if (action === XmlAction.READ_GENERIC) return readGenericDevicePoints(url, user, network)
  return (await readIoDeviceParams(url, user, action, network)) ?? []
}
