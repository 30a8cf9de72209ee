import { binaryStringToBytes } from '@/lib/base64'
import { type CsvRow, parseCsv } from '@/lib/csv'
import { pause } from '@/lib/pause'
import { requestAndDownloadFile } from '../files/download'
import { readQueryFile, readQueryStatus } from '../history/queries'
import { credentialsOf, type LoginUser } from '../session/user'
import { sendXmlCommand } from '../wire/command'
import { toRecord } from '../wire/reply'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'

/** A unit's own summary of one day's temperatures. The unit decides which points are in it. */
export interface HaccpReport {
  /** The lines of the file after its first. */
  jsonFile: CsvRow[]
  csvFile: { fileName: string; fileContent: string }
  operation: string
  query_id: string
  status: string
}

const START_TIME_LIMIT_MS = 120_000
const STATUS_PAUSE_MS = 100
const MOST_STATUS_READS = 121

/** By unit address. Never fails. */
const latestQueries = new Map<string, Promise<unknown>>()

/**
 * `start` and `stop` are seconds since 1970. Nothing for a file without records. It waits for a query
 * that a former visit left running: a unit has one query, and writes each day to the same file.
 */
export function fetchHaccpReport(user: LoginUser | null, url: string, start: string, stop: string) {
  const run = () => runQuery(user, url, start, stop)
  const report = latestQueries.get(url)?.then(run) ?? run()
  latestQueries.set(
    url,
    Promise.allSettled([report]).then(() => {}),
  )
  return report
}

async function runQuery(
  user: LoginUser | null,
  url: string,
  start: string,
  stop: string,
): Promise<HaccpReport | undefined> {
  const { operation, query_id } = await startQuery(user, url, start, stop)
  const status = await awaitQuery(user, url, query_id)
  // Anything else leaves the file of the query before, which is another day's.
  if (status !== 'complete') throw new Error(`The output of reading the query status was ${status}`)

  const { fileName, fileContent: bytes } = await readQueryFile(url, user, query_id, () =>
    requestAndDownloadFile({
      url,
      ...credentialsOf(user),
      action: XmlAction.GET_FILE,
      attributes: { offset: 0, filename: 'haccp_report.csv', access_area: 'user' },
    }),
  )
  const fileContent = new TextDecoder('utf-8', { fatal: true }).decode(binaryStringToBytes(bytes))
  const jsonFile = parseCsv(fileContent)
  if (jsonFile.length === 0) return undefined
  return { jsonFile, csvFile: { fileName, fileContent }, operation, query_id, status }
}

async function startQuery(user: LoginUser | null, url: string, start: string, stop: string) {
  const reply = await sendXmlCommand({
    url,
    attributes: {
      ...credentialsOf(user),
      ...CLIENT_MARKS,
      action: XmlAction.START_HISTORY_QUERY,
      simple: '1',
      hist_file: '1',
      haccp_file: '1',
      start_epoch: start,
      stop_epoch: stop,
    },
    cfg: { timeLimitMs: START_TIME_LIMIT_MS },
  })
  const { operation, query_id = '', error_msg } = toRecord<StartReply>(reply, {})
  if (operation === 'Succeed') return { operation, query_id }
  const answer = operation || error_msg || 'unknown'
  throw new Error(`Response from requesting history query was: ${answer}`)
}

async function awaitQuery(user: LoginUser | null, url: string, queryId: string) {
  for (let reads = 1; ; reads++) {
    const reply = await readQueryStatus(url, user, queryId)
    const status = reply.error_msg || reply.status
    if (status !== 'active') return status
    if (reads === MOST_STATUS_READS) return 'max status attempts reached'
    await pause(STATUS_PAUSE_MS)
  }
}

interface StartReply {
  operation?: string
  query_id?: string
  error_msg?: string
}
