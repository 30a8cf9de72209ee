import {
  type GenericParameterPoint,
  type IoPoint,
  readIoDeviceParams,
} from '../../devices/dataPoints'
import type { LoginUser } from '../../session/user'
import type { UnitNetwork } from '../../site/unitRecord'
import { XmlAction } from '../../wire/vocabulary'
import { isSessionLost } from '../../wire/xmlError'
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

/** A group's `name` is its message key. A group that cannot be read is empty. */
export function readParameterTree(
  units: readonly TreeUnit[],
  user: LoginUser | null,
): Promise<UnitBranch[]> {
  return Promise.all(
    units.map(async (unit) => {
      const groups = GROUPS.map(async ([action, name]) => {
        return { action, name, id: unit.id + action, items: await readGroup(unit, user, action) }
      })
      return { id: unit.id, name: unit.name, items: await Promise.all(groups) }
    }),
  )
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
  try {
    if (action === XmlAction.READ_GENERIC) return await readGenericDevicePoints(url, user, network)
    return (await readIoDeviceParams(url, user, action, network)) ?? []
  } catch (error) {
    if (isSessionLost(error)) throw error
    return []
  }
}
