import { credentialsOf, type LoginUser } from '../session/user'
import { sendXmlCommand } from '../wire/command'
import type { XmlReply } from '../wire/reply'
import { XmlAction, XmlTag } from '../wire/vocabulary'

export interface UploadReply extends XmlReply {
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
    reply = await sendXmlCommand<UploadReply>({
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
    })
  }
  if (!reply) throw new Error('The file is empty')
  return reply
}
