import { splitText } from '@/lib/text'
import { credentialsOf, type LoginUser } from '../session/user'
import type { XmlAttributes } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { XmlErrorCode } from '../wire/errorCodes'
import { bindToLogin } from '../wire/loginNumber'
import { type TextRecord, toRecord } from '../wire/reply'
import { TRANSFER_TIME_LIMIT_MS } from '../wire/timeLimit'
import { XmlAction, XmlTag } from '../wire/vocabulary'
import { isXmlError } from '../wire/xmlError'
import { acrossGaps } from './acrossGaps'

export interface UploadReply extends TextRecord {
  /** Ties the next chunk to those before it. */
  file_id?: string
}

/** A piece of a file's Base64 text, or the way to read it when its turn has come. */
export type Chunk = string | (() => Promise<string>)

interface ChunkUpload {
  url: string
  chunks: readonly Chunk[]
  /** `place` holds `index`, `done` and `file_id`, which every kind of upload sends. */
  attributesOf: (place: XmlAttributes, chunk: string) => XmlAttributes
  /** Hears the number, counted from 1, of each chunk after the first before it goes out. */
  onNext?: (index: number) => void
  /** Throws to end the upload. */
  checkReply?: (reply: UploadReply) => void
  /** Of each chunk. */
  timeLimitMs?: number
  /** Which chunks go out again when their connection breaks. By default none does. */
  survivesGap?: (isLast: boolean) => boolean
}

/** Sends the chunks one after the other, and gives the reply to the last. */
export async function sendChunks(upload: ChunkUpload): Promise<UploadReply> {
  const {
    url,
    chunks,
    attributesOf,
    onNext,
    checkReply,
    timeLimitMs = TRANSFER_TIME_LIMIT_MS,
    survivesGap,
  } = upload
  const isSameLogin = bindToLogin()
  let reply: UploadReply | undefined
  for (const [position, chunk] of chunks.entries()) {
    const index = position + 1
    const isLast = index === chunks.length
    const former = reply
    if (former) onNext?.(index)
    const text = typeof chunk === 'string' ? chunk : await chunk()
    if (!isSameLogin()) throw new Error('The login has ended')

    const place = { index, done: isLast ? 1 : 0, file_id: former?.file_id }
    const attributes = attributesOf(place, text)
    const items = [{ tag: XmlTag.B64, value: text }]
    const send = async (isRepeat = false) => {
      // The first piece has been checked, and a line that broke since may lead elsewhere.
      const cfg = { timeLimitMs, skipsStoreCheck: Boolean(former) && !isRepeat }
      try {
        return toRecord<UploadReply>(await sendXmlCommand({ url, attributes, items, cfg }), {})
      } catch (error) {
        // It is there: a browser whose connection breaks may send it twice, and tells nobody.
        if (former && !isLast && isRefusedWith(error, OUT_OF_ORDER)) return former
        // The unit may have had the whole file, and its reason would be that of a chunk too many. As
        // after any broken connection, who sends more files gives up.
        if (isRepeat && isLast && isRefusedWith(error, OUT_OF_ORDER, NO_SUCH_UPLOAD)) {
          throw new TypeError('The answer was lost')
        }
        throw error
      }
    }
    reply = await (survivesGap?.(isLast) ? acrossGaps(send) : send())
    checkReply?.(reply)
  }
  if (!reply) throw new Error('The file is empty')
  return reply
}

const OUT_OF_ORDER = XmlErrorCode.INVALID_FILE_LOAD_SEQUENCE
const NO_SUCH_UPLOAD = XmlErrorCode.FILE_ID_NOT_MATCH

function isRefusedWith(error: unknown, ...codes: XmlErrorCode[]) {
  return isXmlError(error) && codes.some((code) => Number(code) === error.code)
}

/** `offset` is the same in every command: units take it for the file's size in bytes. */
export function uploadFileChunks(
  url: string,
  user: LoginUser | null,
  chunks: readonly string[],
  filename: string,
  offset: string | number,
  onProgress?: (index: number, chunks: readonly string[]) => void,
  timeLimitMs?: number,
): Promise<UploadReply> {
  return sendChunks({
    url,
    chunks,
    timeLimitMs,
    attributesOf: (place, chunk) => ({
      action: XmlAction.LOAD_FILE,
      ...credentialsOf(user),
      filename,
      size: chunk.length,
      offset,
      ...place,
    }),
    onNext: (index) => onProgress?.(index, chunks),
  })
}

const LONGEST_EVEN_CHUNK = 100_000

/** The chunks that G03 and G08 units take: of equal length, but for the last. */
export function splitEvenly(text: string): string[] {
  const count = Math.ceil(text.length / LONGEST_EVEN_CHUNK)
  return splitText(text, Math.ceil(text.length / count))
}
