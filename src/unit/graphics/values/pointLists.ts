import {
  type GenericParameterPoint,
  type IoPoint,
  readIoDeviceParams,
} from '../../devices/dataPoints'
import type { DeviceRecord } from '../../devices/deviceRecord'
import { NodeType } from '../../devices/enumerations'
import { fetchGenericDevices } from '../../devices/genericDevices'
import type { LoginUser } from '../../session/user'
import type { UnitNetwork, UnitRecord } from '../../site/unitRecord'
import { XmlAction } from '../../wire/vocabulary'

type Host = Pick<UnitNetwork, 'addr'>

/** Both give nothing for a unit that no network reaches; such a unit lists no points. */
export type UrlOf = (unit: UnitRecord) => string | undefined
export type UnitNetworkOf = (unit: UnitRecord) => Host | undefined

export interface GenericDevicePoint extends DeviceRecord {
  id: string
  items: GenericParameterPoint[]
}

const LIST_ACTIONS: Partial<Record<string, XmlAction>> = {
  [NodeType.NODETYPE_OI]: XmlAction.READ_INPUTS,
  [NodeType.NODETYPE_RO]: XmlAction.READ_RELAYS,
  [NodeType.NODETYPE_SI]: XmlAction.READ_SENSORS,
  [NodeType.NODETYPE_VO]: XmlAction.READ_VAR_OUTS,
  [NodeType.NODETYPE_EM]: XmlAction.READ_METERS,
}

/** By unit, then in the order of `nodeTypes`. */
export function readIoPoints(
  units: readonly UnitRecord[],
  user: LoginUser | null,
  urlOf: UrlOf,
  unitNetworkOf: UnitNetworkOf,
  nodeTypes: readonly string[] = [],
): Promise<IoPoint[]> {
  const actions = nodeTypes.flatMap((nodeType) => LIST_ACTIONS[nodeType] ?? [])
  return listOnEveryUnit(units, urlOf, unitNetworkOf, async (url, host) => {
    const lists = await Promise.all(
      actions.map((action) => readIoDeviceParams(url, user, action, host)),
    )
    return lists.flatMap((list) => (list ?? []) as IoPoint[])
  })
}

/** Of all generic devices, or of those at the given nodes. */
export function readGenericParameterPoints(
  units: readonly UnitRecord[],
  user: LoginUser | null,
  urlOf: UrlOf,
  unitNetworkOf: UnitNetworkOf,
  nodes?: readonly string[],
): Promise<GenericParameterPoint[]> {
  return listOnEveryUnit(units, urlOf, unitNetworkOf, async (url, host) => {
    const lists: GenericParameterPoint[][] = []
    for (const device of await fetchGenericDevices(url, user)) {
      if (nodes && !nodes.includes(device.node ?? '')) continue
      lists.push(await readParameters(url, user, host, device))
    }
    return lists.flat()
  })
}

/** The unit is asked once for each description file, however many devices share it. */
export async function readGenericDevicePoints(
  url: string,
  user: LoginUser | null,
  unitNetwork: Host,
): Promise<GenericDevicePoint[]> {
  const devices = await fetchGenericDevices(url, user)
  return Promise.all(
    devices.map(async (device, index) => ({
      ...device,
      id: `generic_${device.node}_${index}`,
      items: await readParameters(url, user, unitNetwork, device),
    })),
  )
}

async function readParameters(
  url: string,
  user: LoginUser | null,
  host: Host,
  device: DeviceRecord,
) {
  const points = await readIoDeviceParams(url, user, XmlAction.READ_GENERIC, host, device)
  return (points ?? []) as GenericParameterPoint[]
}

async function listOnEveryUnit<Point>(
  units: readonly UnitRecord[],
  urlOf: UrlOf,
  unitNetworkOf: UnitNetworkOf,
  list: (url: string, host: Host) => Promise<Point[]>,
): Promise<Point[]> {
  const lists = units.map(async (unit) => {
    const url = urlOf(unit)
    const host = unitNetworkOf(unit)
    return url && host ? list(url, host) : []
  })
  return (await Promise.all(lists)).flat()
}
