import { credentialsOf, type LoginUser } from '../session/user'
import type { UnitNetwork } from '../site/unitRecord'
import { sendXmlCommand } from '../wire/command'
import { perLogin } from '../wire/loginNumber'
import { toRecord } from '../wire/reply'
import { CLIENT_MARKS, XmlAction, XmlTag } from '../wire/vocabulary'
import { isSessionLost } from '../wire/xmlError'
import { buildGenericPointId, buildIoPointId, type DataPointId } from './dataPointIds'
import { type DeviceRecord, toDeviceRecords } from './deviceRecord'
import { DEVICE_PARAMS_ERROR, NodeType } from './enumerations'

export interface IoPoint extends DeviceRecord {
  id: DataPointId
  nodeType: NodeType
}

export interface GenericParameterPoint extends ParameterEntry {
  id: DataPointId
  paramIndex: number
  device: DeviceRecord
  node?: string
  /** The device's `mod`. */
  mode?: string
  point?: string
  name?: string
}

interface ParameterEntry {
  cid?: string
  vid?: string
  _?: string
}

const RETRIES = 3

/**
 * The live values that a unit offers: its I/O points of one kind, or, for any other action, the
 * parameters of a generic device (null without one).
 */
export async function readIoDeviceParams(
  url: string,
  user: LoginUser | null,
  action: XmlAction,
  { addr }: Pick<UnitNetwork, 'addr'>,
  genericDevice?: DeviceRecord,
): Promise<IoPoint[] | GenericParameterPoint[] | null> {
  const { nodeType, responseKey } = ioReadActionToNodeType(action)
  if (responseKey) {
    const attributes = { ...credentialsOf(user), ...CLIENT_MARKS, action }
    const reply = await withRetries(() => sendXmlCommand({ url, attributes }))
    return toDeviceRecords(reply[responseKey]).map((entry) => ({
      nodeType,
      ...entry,
      id: buildIoPointId(addr, nodeType, entry),
    }))
  }
  if (!genericDevice) return null

  const entries = await withRetries(() => readParameterEntries(url, user, genericDevice))
  return entries.map((entry, paramIndex) => ({
    id: buildGenericPointId(addr, genericDevice, entry),
    paramIndex,
    device: genericDevice,
    node: genericDevice.node,
    mode: genericDevice.mod,
    point: genericDevice.point,
    name: entry._,
    ...entry,
  }))
}

export function ioReadActionToNodeType(action: XmlAction): IoList {
  return IO_LISTS[action] ?? { nodeType: NodeType.NODETYPE_GN }
}

interface IoList {
  nodeType: NodeType
  responseKey?: XmlTag
}

const IO_LISTS: Partial<Record<XmlAction, IoList>> = {
  [XmlAction.READ_INPUTS]: { nodeType: NodeType.NODETYPE_OI, responseKey: XmlTag.INPUT },
  [XmlAction.READ_RELAYS]: { nodeType: NodeType.NODETYPE_RO, responseKey: XmlTag.RELAY },
  [XmlAction.READ_SENSORS]: { nodeType: NodeType.NODETYPE_SI, responseKey: XmlTag.SENSOR },
  [XmlAction.READ_VAR_OUTS]: { nodeType: NodeType.NODETYPE_VO, responseKey: XmlTag.VAR_OUTPUT },
  [XmlAction.READ_METERS]: { nodeType: NodeType.NODETYPE_EM, responseKey: XmlTag.METER },
}

/** A description file is addressed as a node of this number plus its own. */
const FIRST_FILE_NODE = 1000

// Devices with the same description file share one answer. It lasts for one login only: the next
// may be to another store whose unit has the same private address, and other files.
const answers = perLogin(() => new Map<string, Promise<ParameterEntry[]>>())

function readParameterEntries(url: string, user: LoginUser | null, { filex = '' }: DeviceRecord) {
  const node = FIRST_FILE_NODE + Number.parseInt(filex, 10)
  const key = `${url}_${node}`
  const known = answers()
  const answer = known.get(key)
  if (answer) return answer

  const action = XmlAction.READ_DEVICE_PARAMS
  const entries = sendXmlCommand({
    url,
    attributes: { ...credentialsOf(user), ...CLIENT_MARKS, action, node },
  }).then(({ params }) => toRecord<{ name?: ParameterEntry[] }>(params, { name: [{}] }).name ?? [])
  known.set(key, entries)
  entries.catch(() => known.delete(key))
  return entries
}

/** Four attempts, then `DEVICE_PARAMS_ERROR` with the last failure. A lost session ends it. */
export async function withRetries<Result>(read: () => Promise<Result>): Promise<Result> {
  for (let retries = 0; ; retries++) {
    try {
      return await read()
    } catch (cause) {
      if (isSessionLost(cause)) throw cause
      if (retries === RETRIES) throw new Error(DEVICE_PARAMS_ERROR, { cause })
    }
  }
}
