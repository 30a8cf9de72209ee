import { readFileAsBase64 } from '@/lib/base64'
import { toArray } from '@/lib/lists'
import { credentialsOf, type LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import type { XmlAttributes } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { textOf, toRecord } from '../wire/reply'
import { TRANSFER_TIME_LIMIT_MS } from '../wire/timeLimit'
import { XmlAction, XmlTag } from '../wire/vocabulary'
import {
  base64Of,
  type FileChunkReply,
  parseNextOffset,
  readFileChunk,
  toFileChunk,
} from './download'
import type { UploadReply } from './upload'

export interface DatabaseRead {
  url: string
  unit: UnitRecord
  user: LoginUser | null
  progressCb?: (percent: number) => void
}

const LONGEST_CHUNK = 100_000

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
    const chunks = splitEvenly(base64)
    let reply: UploadReply | undefined
    for (const [position, chunk] of chunks.entries()) {
      reply = await uploadDatabaseChunk(getUnitUrl(url, unit), user, chunk, {
        filename,
        description,
        file_id: reply?.file_id,
        index: position + 1,
        done: position + 1 === chunks.length ? 1 : 0,
        // Of the whole text, unlike the `size` of a file upload.
        size: base64.length,
        offset,
      })
    }
    if (!reply) throw new Error('The file is empty')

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
  await sendXmlCommand({
    url: unitUrl,
    attributes: {
      ...credentialsOf(user),
      action: XmlAction.UPDATE_SW,
      sw_upgrade_cmd: 'export_database',
    },
    cfg: { timeLimitMs: TRANSFER_TIME_LIMIT_MS },
  })
  const readChunk = (offset: number) =>
    readFileChunk(unitUrl, user, offset, 'smDatabase.dpk', 'db_ramdisk', { sql_db: '2' })
  return joinChunks(readChunk, progressCb)
}

async function uploadDatabaseChunk(
  url: string,
  user: LoginUser | null,
  chunk: string,
  attributes: XmlAttributes,
): Promise<UploadReply> {
  const reply = await sendXmlCommand({
    url,
    attributes: { ...credentialsOf(user), action: XmlAction.LOAD_DATABASE, ...attributes },
    items: [{ tag: XmlTag.B64, value: chunk }],
    cfg: { timeLimitMs: TRANSFER_TIME_LIMIT_MS },
  })
  if (reply.error_msg) throw new Error(textOf(reply.error_msg))
  return toRecord<UploadReply>(reply, {})
}

function splitEvenly(text: string): string[] {
  const count = Math.ceil(text.length / LONGEST_CHUNK)
  const length = Math.ceil(text.length / count)
  return Array.from({ length: count }, (_, index) =>
    text.slice(index * length, (index + 1) * length),
  )
}

async function joinChunks(
  readChunk: (offset: number) => Promise<FileChunkReply>,
  onProgress: DatabaseRead['progressCb'],
): Promise<string> {
  let base64 = ''
  let received = 0
  let offset = 0
  for (;;) {
    const reply = await readChunk(offset)
    base64 += base64Of(reply)
    if (reply.done === '1') break

    offset = parseNextOffset(toArray(reply.offset).at(-1), offset)
    received += Number(reply.num_bytes)
    const percent = Math.floor((received / Number(reply.enc_bytes)) * 100)
    if (Number.isFinite(percent)) onProgress?.(percent)
  }
  onProgress?.(100)
  return base64
}
