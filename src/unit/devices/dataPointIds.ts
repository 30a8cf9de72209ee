import type { DeviceRecord } from './deviceRecord'

/**
 * Names one live value. Stored graphic views hold these ids, so their forms bind:
 *   misc_HOST-NODETYPE-NODE-0-0-MOD-POINT[-ID]                an I/O point, or a meter
 *   generic_HOST-NODETYPE-NODE-0-0-MOD-0-0-0-POINT-CID-VID    a parameter of a generic device
 */
export type DataPointId = string

export enum DataPointIdPart {
  HOST = 0,
  NODETYPE = 1,
  NODE = 2,
  MOD = 5,
  POINT = 6,
  PARAM_ID = 7,
  CID = 10,
  VID = 11,
}

const DEVICE_POINT_OF_PARAMETER = 9

export type ParsedDataPointId = Partial<
  Record<'host' | 'nodetype' | 'node' | 'mod' | 'point' | 'paramId' | 'cid' | 'vid', string>
>

export function buildIoPointId(
  host: string,
  nodetype: string,
  { node, mod, point, id }: Pick<DeviceRecord, 'node' | 'mod' | 'point'> & { id?: string },
): DataPointId {
  const parts = [host, nodetype, node, 0, 0, mod || 0, point || 0, ...(id ? [id] : [])]
  return `misc_${parts.join('-')}`
}

export function buildGenericPointId(
  host: string,
  { nodetype, node, mod, point }: DeviceRecord,
  { cid, vid }: { cid?: string; vid?: string },
): DataPointId {
  return `generic_${[host, nodetype, node, 0, 0, mod, 0, 0, 0, point, cid, vid].join('-')}`
}

/** Also splits a device key, whose address parts stand at the same positions. */
export function parseDataPointId(id: string | null | undefined): ParsedDataPointId | undefined {
  if (!id) return undefined
  const parts = (id.split('_')[1] ?? id).split('-')
  return {
    host: parts[DataPointIdPart.HOST],
    nodetype: parts[DataPointIdPart.NODETYPE],
    node: parts[DataPointIdPart.NODE],
    mod: parts[DataPointIdPart.MOD],
    point: parts[DataPointIdPart.POINT],
    paramId: parts[DataPointIdPart.PARAM_ID],
    cid: parts[DataPointIdPart.CID],
    vid: parts[DataPointIdPart.VID],
  }
}

/** The point in the address of the device itself, which stands further back in a parameter's id. */
export function parseDevicePoint(id: DataPointId): string | undefined {
  const parts = id.split('-')
  return parts[DEVICE_POINT_OF_PARAMETER] ?? parts[DataPointIdPart.POINT]
}

export function findDeviceByPointId<Device extends { id?: string }>(
  pointId: string | null | undefined,
  devices: readonly (Device | null | undefined)[] | null | undefined,
): Device | undefined {
  const wanted = parseDataPointId(pointId)
  if (!wanted || ADDRESS_PARTS.some((part) => wanted[part] === undefined)) return undefined
  const found = devices?.find((device) => {
    const address = parseDataPointId(device?.id)
    return ADDRESS_PARTS.every((part) => address?.[part] === wanted[part])
  })
  return found ?? undefined
}

const ADDRESS_PARTS = ['host', 'nodetype', 'node', 'mod', 'point'] as const
