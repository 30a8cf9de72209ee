import { groupBy } from '@/lib/lists'
import { parseDataPointId } from '../../devices/dataPointIds'
import type { GenericParameterPoint, IoPoint } from '../../devices/dataPoints'
import type { LoginUser } from '../../session/user'
import { isSameAddress, toAddressNumber, type UnitRecord } from '../../site/unitRecord'
import { isSessionLost } from '../../wire/xmlError'
import type { ProjectDataPoint } from '../formats/projectDataPoint'
import {
  readGenericParameterPoints,
  readIoPoints,
  type UnitNetworkOf,
  type UrlOf,
} from '../values/pointLists'

type ListedPoint = IoPoint | GenericParameterPoint

/** Tells a unit's failure from a file's, and which unit it was. */
export class UnreadPointsError extends Error {
  readonly unit: UnitRecord

  constructor(unit: UnitRecord, cause?: unknown) {
    super('t3198', { cause })
    this.unit = unit
  }
}

/**
 * A file names its points by numbers only. This gives each the `name` and `paramId` under which a
 * unit lists it, and takes both from one that none lists: on the given records, and on the copies
 * that come back, the generic points first.
 */
export async function resolveProjectDataPoints(
  units: readonly UnitRecord[],
  user: LoginUser | null,
  urlOf: UrlOf,
  unitNetworkOf: UnitNetworkOf,
  points: readonly ProjectDataPoint[],
  isGeneric = (point: ProjectDataPoint) => point.generic_node > 0,
): Promise<ProjectDataPoint[]> {
  const generic = points.filter(isGeneric)
  const io = points.filter((point) => !isGeneric(point))

  const [parameters, ioPoints] = await Promise.all([
    askEach(ownersOf(generic, units), (unit) =>
      readGenericParameterPoints([unit], user, urlOf, unitNetworkOf, textsOf(generic, 'node')),
    ),
    askEach(ownersOf(io, units), (unit) =>
      readIoPoints([unit], user, urlOf, unitNetworkOf, textsOf(io, 'nodetype')),
    ),
  ])

  const parameterOfNode = byAddress(parameters, addressOfParameter)
  const parameterOfDevice = byAddress(parameters, (it) => [
    ...addressOfParameter(it),
    it.mode,
    it.point,
  ])
  /** A node may have several devices, and a record need not name its own. */
  function findParameter({ host, node, parmIndex, mod, point }: ProjectDataPoint) {
    const address = [host, node, parmIndex]
    return parameterOfDevice([...address, mod, point]) ?? parameterOfNode(address)
  }
  const ioPointAt = byAddress(ioPoints, addressOfIoPoint)
  return [
    ...generic.map((it) => identify(it, findParameter(it))),
    ...io.map((it) => identify(it, ioPointAt([it.host, it.nodetype, it.node, it.mod, it.point]))),
  ]
}

/** Only the units that a file names: another one that is away must not keep the plan shut. */
export function ownersOf(points: readonly ProjectDataPoint[], units: readonly UnitRecord[]) {
  return units.filter((unit) =>
    points.some(({ host }) => isSameAddress(String(host), unit.unit_addr)),
  )
}

/** For what is kept for good: it would lack the points of a unit that is away today. */
export function refuseAbsentOwners(
  points: readonly ProjectDataPoint[],
  units: readonly UnitRecord[],
  urlOf: UrlOf,
) {
  const absent = ownersOf(points, units).find((unit) => !urlOf(unit))
  if (absent) throw new UnreadPointsError(absent)
}

async function askEach<Point>(units: UnitRecord[], read: (unit: UnitRecord) => Promise<Point[]>) {
  const lists = units.map((unit) =>
    read(unit).catch((cause: unknown) => {
      throw isSessionLost(cause) ? cause : new UnreadPointsError(unit, cause)
    }),
  )
  return (await Promise.all(lists)).flat()
}

function textsOf(points: readonly ProjectDataPoint[], field: 'node' | 'nodetype'): string[] {
  return [...new Set(points.map((point) => String(point[field])))]
}

type Address = readonly (string | number | undefined)[]

/** Of several at one address, the first. */
function byAddress<Listed>(listed: readonly Listed[], addressOf: (entry: Listed) => Address) {
  const groups = groupBy(listed, (entry) => addressOf(entry).join())
  return (address: Address) => groups.get(address.join())?.[0]
}

function addressOfParameter({ id, node, paramIndex }: GenericParameterPoint): Address {
  return [toAddressNumber(parseDataPointId(id)?.host), node, paramIndex]
}

function addressOfIoPoint({ id, host, nodeType, node, mod, point }: IoPoint): Address {
  const ofId = parseDataPointId(id) ?? {}
  const unit = toAddressNumber(host || ofId.host)
  return [unit, nodeType, node || ofId.node, mod || ofId.mod, point || ofId.point]
}

function identify(point: ProjectDataPoint, listed: ListedPoint | undefined): ProjectDataPoint {
  point.name = listed?.name
  point.paramId = listed?.id
  return { paramId: listed?.id, ...point }
}
