import { credentialsOf, type LoginUser } from '../session/user'
import { sendXmlCommand } from '../wire/command'
import { type TextRecord, toRecord } from '../wire/reply'
import { TRANSFER_TIME_LIMIT_MS } from '../wire/timeLimit'
import { XmlAction, XmlTag } from '../wire/vocabulary'

export interface UploadReply extends TextRecord {
  /** Ties the next chunk to those before it. */
  file_id?: string
}

/**
 * Sends the Base64 chunks of a file one after the other, and gives the reply to the last.
 * `offset` is the same in every command: units take it for the file's size in bytes.
 * `onProgress` hears the number, counted from 1, of each chunk after the first before it goes out.
 */
export async function uploadFileChunks(
  url: string,
  user: LoginUser | null,
  chunks: readonly string[],
  filename: string,
  offset: string | number,
  onProgress?: (index: number, chunks: readonly string[]) => void,
): Promise<UploadReply> {
  let reply: UploadReply | undefined
  for (const [position, chunk] of chunks.entries()) {
    const index = position + 1
    if (reply) onProgress?.(index, chunks)
    const answer = await sendXmlCommand({
      url,
      attributes: {
        action: XmlAction.LOAD_FILE,
        ...credentialsOf(user),
        filename,
        size: chunk.length,
        offset,
        index,
        done: index === chunks.length ? 1 : 0,
        file_id: reply?.file_id,
      },
      items: [{ tag: XmlTag.B64, value: chunk }],
      cfg: { timeLimitMs: TRANSFER_TIME_LIMIT_MS },
    })
    reply = toRecord<UploadReply>(answer, {})
  }
  if (!reply) throw new Error('The file is empty')
  return reply
}
