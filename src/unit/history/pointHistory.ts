import { type OneOrMany, toArray } from '@/lib/lists'
import { parseLeadingNumber } from '@/lib/parseLeadingNumber'
import type { DeviceRecord } from '../devices/deviceRecord'
import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import { sendXmlCommand } from '../wire/command'
import { type TextRecord, toRecord } from '../wire/reply'
import { CLIENT_MARKS, pollMark, XmlAction } from '../wire/vocabulary'
import { toClockOffset, toWholeMinute } from './clocks'
import { readDeviceHistoryCfg } from './queries'

export interface PointHistory {
  header: string | undefined
  data: HistorySeries[]
}

export interface HistorySeries {
  /** Tells the logged points of a unit apart. */
  histIndex?: string
  name?: string
  unit?: string
  points: HistoryPoint[]
}

export interface HistoryPoint {
  /** Not-a-number for a sample that holds none, as while the device was off line. */
  value: number
  state: string
  index: number
  /** Milliseconds on the computer's clock. */
  time: number
}

interface HistoryReply {
  name?: string
  unit?: string
  real_sample_rate?: string
  total_number?: string
  current_time?: string
  starttime?: { epoch?: string }
  data?: { y?: OneOrMany<{ _?: string; value_state?: string }> }
}

export class NoHistoryError extends Error {
  constructor() {
    super('History logs are not supported')
  }
}

const SAMPLE_SECONDS = 120
const SAMPLES_PER_PAGE = 60

/**
 * Two hours of what the unit has logged of a device; page 0 ends now. Without a `vid` that is the
 * device's main value. Fails with a `NoHistoryError` for a device that logs nothing.
 */
export async function fetchPointHistory(
  url: string,
  unit: UnitRecord,
  device: DeviceRecord,
  user: LoginUser | null,
  page: number,
  vid?: string,
  name?: string,
  isPoll = false,
): Promise<PointHistory> {
  const { entries, unitTime } = await collectLoggedPoints(() =>
    readDeviceHistoryCfg(url, user, unit, device, vid ? '0' : '1', isPoll),
  )
  const [first] = entries
  if (!first) throw new NoHistoryError()

  const start = new Date(unitTime - 1000 * SAMPLE_SECONDS * (SAMPLES_PER_PAGE * (page + 1) + 1))
  const chosen = entries.filter((entry) => !vid || isParameter(entry, vid, name))
  const data = await Promise.all(
    chosen.map(async ({ hist_index }) => ({
      ...toSeries(await readHistory(getUnitUrl(url, unit), user, hist_index, start, isPoll)),
      histIndex: hist_index,
    })),
  )
  return { header: first.devicename || first.name, data }
}

/** A unit may hand its list over in pieces, or answer each request with the same piece. */
async function collectLoggedPoints(read: () => ReturnType<typeof readDeviceHistoryCfg>) {
  const byIndex = new Map<string | undefined, TextRecord>()
  let unitSeconds = 0
  for (;;) {
    const reply = await read()
    const total = Number(reply.total_points)
    if (!(total > 0)) break
    const known = byIndex.size
    for (const entry of toArray(reply.history_cfg)) byIndex.set(entry.hist_index, entry)
    unitSeconds = Number(reply.current_secs)
    if (byIndex.size >= total || byIndex.size === known) break
  }
  return { entries: [...byIndex.values()], unitTime: 1000 * unitSeconds || Date.now() }
}

/** A controller's point is named "device: parameter". */
function isParameter(entry: TextRecord, vid: string, name: string | undefined) {
  const parameter = /:(.*)/s.exec(entry.name ?? '')?.[1]?.trim()
  return entry.vid === vid && (!name || parameter === name)
}

async function readHistory(
  url: string,
  user: LoginUser | null,
  hist_index: string | undefined,
  start: Date,
  isPoll: boolean,
) {
  const time = {
    year: start.getUTCFullYear() - 2000,
    month: start.getUTCMonth() + 1,
    day: start.getUTCDate(),
    hour: start.getUTCHours(),
    minute: start.getUTCMinutes(),
    second: start.getUTCSeconds(),
  }
  // As texts: the number 0 would be written as an empty element.
  const items = Object.entries(time).map(([tag, value]) => ({ tag, value: String(value) }))
  const reply = await sendXmlCommand({
    url,
    attributes: {
      user: user?.user,
      password: user?.password,
      action: XmlAction.READ_HISTORY,
      quillary_only: CLIENT_MARKS.quillary_only,
      sample_rate: SAMPLE_SECONDS,
      ...pollMark(isPoll),
      ...(Number(hist_index) > 0 ? { hist_index } : INDEX_ZERO),
    },
    items: [{ tag: 'starttime', items }],
  })
  return toRecord<HistoryReply>(reply, { starttime: {}, data: { y: [{}] } })
}

const INDEX_ZERO = { nodetype: '0', node: '0', mod: '0', point: '0' }

function toSeries(reply: HistoryReply): HistorySeries {
  const samples = toArray(reply.data?.y)
  const interval = 1000 * (Number(reply.real_sample_rate) || SAMPLE_SECONDS)
  const start = 1000 * Number(reply.starttime?.epoch)
  const count = snapCount(Number(reply.total_number) || samples.length)
  const unitTime = 1000 * Number(reply.current_time) || start + interval * count
  // In whole minutes, as the exported history has it: each poll would else move the line a little.
  const localStart = start + toWholeMinute(-toClockOffset(unitTime - Date.now()))

  const points = samples.map(({ _: text = '', value_state }, index) => {
    const [value, state = ''] = text.split('~')
    const time = localStart + index * interval
    return { value: parseLeadingNumber(value), state: value_state ?? state, index, time }
  })
  // Without a start, no sample can be placed.
  return { name: reply.name, unit: reply.unit, points: Number.isNaN(start) ? [] : points }
}

/** A unit that does not tell its time fills a half, a third or a fifth of its 528 places. */
function snapCount(count: number) {
  return [528 / 2, 528 / 3, 528 / 5].find((full) => Math.abs(count - full) <= 40) ?? count
}
