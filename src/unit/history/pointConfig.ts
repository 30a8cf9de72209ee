import { toArray } from '@/lib/lists'
import { pause } from '@/lib/pause'
import type { DeviceRecord } from '../devices/deviceRecord'
import { NodeType } from '../devices/enumerations'
import { credentialsOf, type LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { sendXmlCommand } from '../wire/command'
import { hasFields, toRecord } from '../wire/reply'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'
import { isSessionLost } from '../wire/xmlError'
import { type HistoryCfgReply, readDeviceHistoryCfg } from './queries'

/** The points that a unit, or one of its devices, logs. */
export interface HistoryConfig {
  total_points: number
  total_list: number
  unit_name: string | undefined
  unit_addr: number
  cfgs: HistoryPointConfig[]
}

/** Saved whole in exported files: the fields keep their names and their order. */
export interface HistoryPointConfig {
  /** The unit's clock when the list was read. */
  msecs255Time: number
  /** The unit's clock minus the computer's. */
  msecsOffset255toPC: number
  msecsOffZone: number
  name: string
  histIdx: number
  cid: number
  vid: number
  bpidx: number
  digital: boolean
  ptype: number
  dtype: number
  units: string
  /** When logging began, in seconds on the unit's clock. */
  start_epoch: number
  sample_size: number
  /** Seconds between two samples. */
  actual_sample_rate: number
  nodetype: number
  node: number
  mod: number
  point: number
  deviceName: string
  unitAddr: number
  unitName: string | undefined
  sort: string
  selected: boolean
  encodedNumberStr: string
  /** Given by `assignNodeTypeNames`. */
  nodeTypeName?: string
}

const POINTS_ON_A_PAGE = 100
const RETRY_PAUSES_MS = [500, 1000]
/** Taken for 0, these would give a point another's samples, or its own at the wrong scale. */
const NEEDED_FIELDS = ['hist_index', 'dtype', 'ptype']

/** All points of a unit. Only the older generations hand them over in pages. */
export async function fetchHistoryConfig(url: string, user: LoginUser, isPaged: boolean) {
  const first = await readHistoryConfigWithRetry(url, user, 0)
  const pageCount = isPaged ? Math.ceil(first.total_points / POINTS_ON_A_PAGE) : 1
  const further = await Promise.all(
    Array.from({ length: pageCount - 1 }, (_, page) =>
      readHistoryConfigWithRetry(url, user, (page + 1) * POINTS_ON_A_PAGE),
    ),
  )
  // The pages shift when the unit gets a device meanwhile.
  const cfgs = [first, ...further].flatMap(({ cfgs }) =>
    cfgs.map((cfg) => [cfg.histIdx, cfg] as const),
  )
  return { ...first, cfgs: [...new Map(cfgs).values()] }
}

async function readHistoryConfigWithRetry(
  url: string,
  user: LoginUser,
  startPoint: number,
  attempt = 0,
): Promise<HistoryConfig> {
  try {
    return await readHistoryConfig([url, user], String(startPoint))
  } catch (error) {
    const pauseMs = RETRY_PAUSES_MS[attempt]
    if (pauseMs === undefined || isSessionLost(error)) throw error
    await pause(pauseMs)
    return readHistoryConfigWithRetry(url, user, startPoint, attempt + 1)
  }
}

/** A refusal becomes a plain error, which the screen shows in place of the list, not as a notice. */
async function readHistoryConfig([url, user]: readonly [string, LoginUser], start_point = '0') {
  const action = XmlAction.READ_HISTORY_CFG
  try {
    const attributes = { ...credentialsOf(user), ...CLIENT_MARKS, start_point, action }
    const reply = await sendXmlCommand({ url, attributes })
    return parseUsablePoints(toRecord<HistoryCfgReply>(reply, { history_cfg: [{}] }))
  } catch (error) {
    throw isSessionLost(error) ? error : new Error(String(error), { cause: error })
  }
}

export async function readDeviceHistoryConfig(
  url: string,
  user: LoginUser,
  unit: UnitRecord,
  device: DeviceRecord,
  skipSessionUpdate = false,
) {
  const reply = await readDeviceHistoryCfg(url, user, unit, device, '0', skipSessionUpdate)
  return parseUsablePoints(reply)
}

/** Leaves out a point that cannot be drawn. A list of only such points must not pass for empty. */
function parseUsablePoints(reply: HistoryCfgReply) {
  const entries = toArray(reply.history_cfg).filter(hasFields)
  const usable = entries.filter((entry) => NEEDED_FIELDS.every((field) => entry[field]))
  if (entries.length > 0 && usable.length === 0) throw new Error('The points are incomplete')
  return parseHistoryConfig({ ...reply, history_cfg: usable })
}

export function parseHistoryConfig(reply: HistoryCfgReply): HistoryConfig {
  const total_points = toNumber(reply.total_points)
  const unitAddr = toNumber(reply.unit_addr)
  const msecs255Time = total_points && 1000 * toNumber(reply.current_secs)
  const clock = {
    msecs255Time,
    msecsOffset255toPC: msecs255Time && msecs255Time - Date.now(),
    // The zone comes in hundredths of an hour.
    msecsOffZone:
      36_000 * toNumber(reply.timezone) + (toNumber(reply.daylightsavings) === 1 ? 3_600_000 : 0),
  }

  const cfgs = toArray(reply.history_cfg)
    .filter(hasFields)
    .map((entry): HistoryPointConfig => {
      const { nodetype = '', node, mod, point, bpidx } = entry
      const numbers = <Name extends string>(...names: Name[]) =>
        Object.fromEntries(names.map((name) => [name, toNumber(entry[name])])) as {
          [Field in Name]: number
        }
      return {
        ...clock,
        name: entry.name ?? '',
        histIdx: toNumber(entry.hist_index),
        ...numbers('cid', 'vid', 'bpidx'),
        digital: toNumber(entry.digital) === 1,
        ...numbers('ptype', 'dtype'),
        units: entry.units ?? '',
        ...numbers('start_epoch', 'sample_size', 'actual_sample_rate'),
        ...numbers('nodetype', 'node', 'mod', 'point'),
        deviceName: entry.devicename ?? '',
        unitAddr,
        unitName: reply.unit_name,
        sort: `${unitAddr + 1}${toNumber(nodetype) * 256 + toNumber(node)}`,
        selected: false,
        encodedNumberStr:
          nodetype === NodeType.NODETYPE_GN
            ? [nodetype, node, mod, point, bpidx].join('')
            : nodetype,
      }
    })

  const total_list = toNumber(reply.total_list)
  return { total_points, total_list, unit_name: reply.unit_name, unit_addr: unitAddr, cfgs }
}

function toNumber(text: string | undefined) {
  return Number(text) || 0
}
