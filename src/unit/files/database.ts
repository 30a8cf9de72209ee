import { readFileAsBase64 } from '@/lib/base64'
import { toArray } from '@/lib/lists'
import { credentialsOf, type LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import { sendXmlCommand } from '../wire/command'
import { textOf } from '../wire/reply'
import { TRANSFER_TIME_LIMIT_MS } from '../wire/timeLimit'
import { XmlAction } from '../wire/vocabulary'
import { XmlError } from '../wire/xmlError'
import { acrossGaps } from './acrossGaps'
import {
  base64Of,
  type FileChunkReply,
  parseNextOffset,
  readFileChunk,
  toFileChunk,
} from './download'
import { sendChunks, splitEvenly } from './upload'

export interface DatabaseRead {
  url: string
  unit: UnitRecord
  user: LoginUser | null
  progressCb?: (percent: number) => void
}

/** The share of a database restore that is done when the unit has the file. */
const UPLOADED_PERCENT = 25

/** `offset` is the file's size in bytes. Every failure is an error without a message. */
export async function uploadDatabase(
  filename: string,
  description: string,
  offset: string | number,
  file: Blob,
  user: LoginUser | null,
  url: string,
  unit: UnitRecord,
  onProgress?: (percent: number, isUploaded: boolean) => void,
): Promise<void> {
  try {
    const base64 = await readFileAsBase64(file)
    const reply = await sendChunks({
      url: getUnitUrl(url, unit),
      chunks: splitEvenly(base64),
      attributesOf: (place) => ({
        ...credentialsOf(user),
        action: XmlAction.LOAD_DATABASE,
        filename,
        description,
        ...place,
        // Of the whole text, unlike the `size` of a file upload.
        size: base64.length,
        offset,
      }),
      // With the last one the unit takes the database over.
      survivesGap: (isLast) => !isLast,
      checkReply: ({ error_msg }) => {
        if (error_msg) throw new XmlError({ code: Number.NaN, message: error_msg })
      },
    })

    if (reply.operation === 'Failure') throw new Error('The unit refused the database')
    if (reply.operation === 'Success') onProgress?.(UPLOADED_PERCENT, true)
  } catch (cause) {
    throw new Error(undefined, { cause })
  }
}

/** The database of a G03 or G08 unit, as Base64 text. */
export function downloadDatabase({
  url,
  unit,
  user,
  description,
  filename,
  progressCb,
}: DatabaseRead & { description?: string; filename?: string }): Promise<string> {
  const readDatabaseChunk = async (offset: number) => {
    const action = XmlAction.GET_DATABASE
    const reply = await sendXmlCommand({
      url: getUnitUrl(url, unit),
      attributes: { ...credentialsOf(user), action, offset, description, filename },
      cfg: { timeLimitMs: TRANSFER_TIME_LIMIT_MS },
    })
    return toFileChunk({ ...reply, encodedfile: reply.db })
  }
  return joinChunks(readDatabaseChunk, progressCb)
}

/** The database of a G09 or G10 unit, as Base64 text. */
export async function exportDatabase({ url, unit, user, progressCb }: DatabaseRead) {
  const unitUrl = getUnitUrl(url, unit)
  const reply = await sendXmlCommand({
    url: unitUrl,
    attributes: {
      ...credentialsOf(user),
      action: XmlAction.UPDATE_SW,
      sw_upgrade_cmd: 'export_database',
    },
    cfg: { timeLimitMs: TRANSFER_TIME_LIMIT_MS },
  })
  // The file of an earlier export still lies there, and would pass for today's.
  if ((textOf(reply.return_code) ?? '0') !== '0') throw new Error('t4540')
  const readChunk = (offset: number) =>
    readFileChunk(unitUrl, user, offset, 'smDatabase.dpk', 'db_ramdisk', { sql_db: '2' })
  return joinChunks(readChunk, progressCb)
}

async function joinChunks(
  readChunk: (offset: number) => Promise<FileChunkReply>,
  onProgress: DatabaseRead['progressCb'],
): Promise<string> {
  let base64 = ''
  let received = 0
  let offset = 0
  for (;;) {
    const reply = await acrossGaps(() => readChunk(offset))
    base64 += base64Of(reply)
    if (reply.done === '1') {
      if (!base64 || base64.length < Number(reply.enc_bytes)) throw new Error('t4541')
      break
    }

    offset = parseNextOffset(toArray(reply.offset).at(-1), offset)
    received += Number(reply.num_bytes)
    const percent = Math.floor((received / Number(reply.enc_bytes)) * 100)
    if (Number.isFinite(percent)) onProgress?.(percent)
  }
  onProgress?.(100)
  return base64
}
