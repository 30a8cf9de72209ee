import { base64ToBytes } from '@/lib/base64'
import { groupBy, toArray } from '@/lib/lists'
import { pause } from '@/lib/pause'
import { base64Of, parseNextOffset } from '../files/download'
import { fetchUnitFile } from '../files/fetchUnitFile'
import type { LoginUser } from '../session/user'
import { isOlderGeneration } from '../site/generations'
import type { UnitPreferences } from '../site/preferences'
import type { UnitRecord } from '../site/unitRecord'
import { isSessionLost, XmlError } from '../wire/xmlError'
import { toClockOffset, toWholeMinute } from './clocks'
import { getUnitFlags } from './historyValues'
import {
  getHistoryFileChunk,
  type HistoryQueryPoint,
  readQueryData,
  readQueryFile,
  readQueryStatus,
  startHistoryQuery,
} from './queries'
import { type HistoryDateRange, readSeries } from './samples'

type QueryHandle = readonly [queryId: string, url: string]
type OnProgress = (percent: number) => void
type User = LoginUser | null

const STATUS_PAUSE_MS = { xml: 500, http: 750 }
const FORGIVEN_STATUS_FAILURES = 3
const STALLED_AFTER_MS = 5 * 60_000
const LAST_SECOND_MS = 59_000

/**
 * The logged values of points of one unit. All times are on the computer's clock, and the range that
 * it gives ends now at the latest.
 */
export async function fetchHistoryData(
  points: readonly HistoryQueryPoint[],
  { startDate, endDate }: HistoryDateRange,
  user: User,
  onProgress: OnProgress | undefined,
  formats: Partial<UnitPreferences>,
  units: readonly UnitRecord[],
) {
  // The hours to come have no values, not even the last one.
  const measuredEnd = new Date(Math.min(endDate.getTime(), Date.now()))
  const dateRange = { startDate, endDate: measuredEnd }
  const offset = toClockOffset(points[0]?.mSecsOffset255toPC ?? 0)
  // The last minute counts whole: a unit whose clock is behind logs some seconds into it.
  const lastMoment = toWholeMinute(endDate.getTime()) + LAST_SECOND_MS
  const toUnitSeconds = (time: number) => Math.round((time + offset) / 1000)

  const [start, stop] = [toUnitSeconds(startDate.getTime()), toUnitSeconds(lastMoment)]
  const queries = await startHistoryQueries(user, start, stop, points)
  const rawData = await downloadHistoryData(user, queries, onProgress, isOlderGeneration(units))
  const sortedData = readSeries(rawData[0], points, dateRange, getUnitFlags(formats))
  return { rawData, sortedData, dateRange }
}

function startHistoryQueries(
  user: User,
  startSecs: number,
  stopSecs: number,
  points: readonly HistoryQueryPoint[],
): Promise<QueryHandle[]> {
  return Promise.all(
    Array.from(
      groupBy(points, ({ url }) => url),
      ([url, unitPoints]) => startHistoryQuery(url, user, startSecs, stopSecs, unitPoints),
    ),
  )
}

/** The progress stays below 100: the file has still to come when the unit has collected all. */
function downloadHistoryData(
  user: User,
  queries: readonly QueryHandle[],
  onProgress: OnProgress | undefined,
  viaHttpFile: boolean,
) {
  const percents = queries.map(() => 0)
  return Promise.all(
    queries.map(async (query, place) => {
      const [id, url] = query
      await awaitQuery(user, query, STATUS_PAUSE_MS[viaHttpFile ? 'http' : 'xml'], (percent) => {
        if (!(percent > 0 && percent < 100)) return
        percents[place] = percent
        onProgress?.(Math.round(percents.reduce((sum, one) => sum + one) / percents.length))
      })
      if (!viaHttpFile) await readQueryData(url, user, id)
      return readQueryFile(url, user, id, () =>
        viaHttpFile ? fetchUnitFile(url, 'history.pge') : fetchInPieces(user, url),
      )
    }),
  )
}

async function awaitQuery(user: User, [id, url]: QueryHandle, pauseMs: number, report: OnProgress) {
  let failures = 0
  let progress: { collected?: string; since: number } = { since: Date.now() }
  for (;;) {
    const reply = await readStatus(user, [id, url]).catch((error) => {
      failures += 1
      if (failures > FORGIVEN_STATUS_FAILURES || isSessionLost(error)) throw error
    })
    if (!reply) continue

    const { status, points_collected: collected, total_points, error_msg } = reply
    // The unit would go on to serve the file of the query before.
    if (error_msg?.trim()) throw new XmlError({ code: Number.NaN, message: error_msg })
    if (status === 'error') throw new Error('t4400')

    report(Math.round((100 * Number(collected)) / Number(total_points)))
    if (status !== 'active') return
    if (collected !== progress.collected) progress = { collected, since: Date.now() }
    else if (Date.now() - progress.since >= STALLED_AFTER_MS) throw new Error('t4401')
    await pause(pauseMs)
  }
}

async function readStatus(user: User, [id, url]: QueryHandle) {
  const reply = await readQueryStatus(url, user, id)
  // A reply that says nothing must not pass for the end of the query.
  if (!reply.status && !reply.error_msg?.trim()) throw new Error('t4400')
  return reply
}

async function fetchInPieces(user: User, url: string) {
  let [base64, offset] = ['', 0]
  let size: string | undefined
  for (;;) {
    const piece = await getHistoryFileChunk(url, user, offset)
    const text = base64Of(piece)
    size ??= piece.enc_bytes
    // Another query has written the file anew: one point's values would get another's trailer.
    const isReplaced = (piece.enc_bytes ?? size) !== size
    if (isReplaced || (!text && Number(piece.num_bytes) > 0)) throw new Error('t4402')
    base64 += text
    if (piece.done === '1') return base64ToBytes(base64)
    const next = parseNextOffset(toArray(piece.offset).at(-1), offset)
    // Pieces would be joined twice, and the unit could lead us round in a circle.
    if (next < offset) throw new Error('t4402')
    offset = next
  }
}
