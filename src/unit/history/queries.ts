import type { OneOrMany } from '@/lib/lists'
import { toCommandIndex } from '../devices/deviceAddress'
import type { DeviceRecord } from '../devices/deviceRecord'
import { readFileChunk } from '../files/download'
import { credentialsOf, type LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import { sendXmlCommand } from '../wire/command'
import { XmlErrorCode } from '../wire/errorCodes'
import { type TextRecord, toRecord } from '../wire/reply'
import { CLIENT_MARKS_VERSION_FIRST, pollMark, XmlAction, XmlTag } from '../wire/vocabulary'
import { isXmlError } from '../wire/xmlError'

// A history query is started, asked for its status until it is done, and then read as a file.

/** A logged point as a query and the decoder need it. */
export interface HistoryQueryPoint {
  actual_sample_rate: string
  bpidx: string
  /** "true" or "false". */
  digital: string
  dtype: string
  hist_index: string
  mod: string
  name: string
  node: string
  nodetype: string
  point: string
  ptype: string
  mSecs255Time: number
  mSecsOffset255toPC: number
  mSecsOffZone: number
  url: string
  /** Tells the points of one query apart; their names may be equal. */
  id: string
}

export interface HistoryQueryStatus {
  /** "active" until the query is done. */
  status?: string
  points_collected?: string
  total_points?: string
  error_msg?: string
}

/** The points that a unit logs. */
export interface HistoryCfgReply {
  total_points?: string
  total_list?: string
  unit_addr?: string
  unit_name?: string
  current_secs?: string
  timezone?: string
  daylightsavings?: string
  history_cfg?: OneOrMany<TextRecord>
}

/** A unit has one query and one result file for all its users, and somebody else has asked since. */
export class ReplacedQueryError extends Error {
  constructor(cause: unknown) {
    super('t5215', { cause })
  }
}

/** `start` and `stop` are seconds on the unit's clock. */
export async function startHistoryQuery(
  url: string,
  user: LoginUser | null,
  start: number,
  stop: number,
  points: readonly Pick<HistoryQueryPoint, 'hist_index' | 'nodetype'>[],
): Promise<[queryId: string, url: string]> {
  const pointItems = points.map(({ hist_index, nodetype }) => ({
    tag: XmlTag.POINT,
    attributes: { id: hist_index, nt: nodetype },
  }))
  const reply = await sendXmlCommand({
    url,
    attributes: {
      ...queryAttributes(user, XmlAction.START_HISTORY_QUERY),
      simple: '1',
      hist_file: '1',
      start_epoch: start,
      stop_epoch: stop,
    },
    items: [{ tag: XmlTag.POINTS, items: pointItems }],
    cfg: { timeLimitMs: 120_000 },
  })
  return [toRecord<{ query_id: string }>(reply, {}).query_id, url]
}

/** Fails with a `ReplacedQueryError` once the unit has another query. */
export async function readQueryStatus(url: string, user: LoginUser | null, query_id: string) {
  const attributes = { ...queryAttributes(user, XmlAction.READ_QUERY_STATUS), query_id }
  try {
    return toRecord<HistoryQueryStatus>(await sendXmlCommand({ url, attributes }), {})
  } catch (error) {
    const isReplaced = isXmlError(error) && error.code === Number(XmlErrorCode.MISMATCH_QUERY_ID)
    throw isReplaced ? new ReplacedQueryError(error) : error
  }
}

/**
 * Reads the file of a query that is done. The next query of any user writes the same file anew, and
 * then it is not ours. But a unit may also forget a query that is done, which says nothing.
 */
export async function readQueryFile<T>(
  url: string,
  user: LoginUser | null,
  queryId: string,
  readFile: () => Promise<T>,
): Promise<T> {
  const readStatus = () => readQueryStatus(url, user, queryId)
  const isKnown = await readStatus().then(
    ({ status }) => Boolean(status),
    () => false,
  )
  const [file] = await Promise.allSettled([readFile()])
  const failure = isKnown && (await readStatus().catch((error) => error))
  if (failure instanceof ReplacedQueryError) throw failure
  if (file.status === 'rejected') throw file.reason
  return file.value
}

export function readQueryData(url: string, user: LoginUser | null, query_id: string) {
  const attributes = { ...queryAttributes(user, XmlAction.READ_QUERY_DATA), query_id }
  return sendXmlCommand({ url, attributes })
}

export function getHistoryFileChunk(url: string, user: LoginUser | null, offset: string | number) {
  return readFileChunk(url, user, offset, 'history.pge', 'ramdisk_html')
}

export async function readDeviceHistoryCfg(
  url: string,
  user: LoginUser | null,
  unit: UnitRecord,
  device: DeviceRecord,
  singlecfg = '0',
  isPoll = false,
) {
  const { nodetype, bpidx, stype, arg1, arg2, arg3, combo, node, mod, point } = device
  const reply = await sendXmlCommand({
    url: getUnitUrl(url, unit),
    attributes: {
      ...credentialsOf(user),
      ...CLIENT_MARKS_VERSION_FIRST,
      action: XmlAction.READ_DEVICE_HISTORY_CFG,
      nodetype,
      singlecfg,
      optimization: '0',
      // Left out for a device without an index, where other commands send "0".
      bpidx: toCommandIndex(bpidx),
      stype,
      arg1,
      arg2,
      arg3,
      combo,
      node,
      mod,
      point,
      ...pollMark(isPoll),
    },
  })
  return toRecord<HistoryCfgReply>(reply, { history_cfg: [{}] })
}

function queryAttributes(user: LoginUser | null, action: XmlAction) {
  return { ...CLIENT_MARKS_VERSION_FIRST, ...credentialsOf(user), action }
}
