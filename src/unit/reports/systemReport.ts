/*
 * Has a unit write its report, fetches the file that the reply names and saves it as text. The
 * command must come first, because its reply says where the file lies. Newer units hand it out in
 * pieces, older ones over HTTP, and an error on either route ends in the one catch of
 * downloadSystemReport.
 */
import { base64ToBytes } from '@/lib/base64'
import { saveFile } from '@/lib/saveFile'
import { downloadFile } from '../files/download'
import { fetchUnitFile } from '../files/fetchUnitFile'
import { credentialsOf, type LoginUser } from '../session/user'
import { sendXmlCommand } from '../wire/command'
import { toRecord } from '../wire/reply'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'
import { isSessionLost } from '../wire/xmlError'

/**
 * The unit may leave out any of these, so each route checks what it needs before it fetches.
 */
interface ReportReply {
  operation?: string
  filename?: string
  access_area?: string
}

/** To write the report, and then for each piece of it. */
const TIME_LIMIT_MS = 120_000
/** Where a newer unit leaves the report when it names no area. */
const TEMP_DIRECTORY = '/veltrona/sm_ramdisk/html/temp/'

/** Saves the text that a unit writes about itself. Gives nothing for a failure, unless the session is lost. */
export async function downloadSystemReport(
  url: string,
  user: LoginUser | null,
  isHM60A: boolean,
): Promise<ReportReply | undefined> {
  try {
    const answer = await sendXmlCommand({
      url,
      attributes: { ...credentialsOf(user), ...CLIENT_MARKS, action: XmlAction.READ_REPORT },
      cfg: { timeLimitMs: TIME_LIMIT_MS },
    })
    const reply = toRecord<ReportReply>(answer, {})
    // Awaited whole before saving, so a piece that fails leaves no partial file behind.
    const bytes = await (isHM60A ? fetchInPieces(url, user, reply) : fetchOverHttp(url, reply))
    saveFile(new Blob([bytes], { type: 'text/plain; charset=utf-8' }), 'SystemReport.txt')
    return reply
  } catch (error) {
    if (isSessionLost(error)) throw error
    console.warn('The system report could not be downloaded', error)
    return undefined
  }
}

/**
 * Without an area, "temp/report.txt" is asked for as "report.txt" in TEMP_DIRECTORY. An empty area
 * counts as none.
 */
async function fetchInPieces(url: string, user: LoginUser | null, reply: ReportReply) {
  const { filename, access_area } = reply
  if (!filename) throw new Error('The unit named no file')
  const base64 = await downloadFile({
    url,
    ...credentialsOf(user),
    filename: filename.replace('temp/', ''),
    filepath: access_area || TEMP_DIRECTORY,
    directoryAttribute: access_area ? 'access_area' : 'directory',
    decodeFile: true,
    timeLimitMs: TIME_LIMIT_MS,
  })
  if (!base64) throw new Error('The unit did not hand out the file')
  return base64ToBytes(base64)
}

function fetchOverHttp(url: string, { operation, filename }: ReportReply) {
  if (operation !== 'Success' || !filename) throw new Error(`The unit answered "${operation}"`)
  return fetchUnitFile(url, filename)
}
