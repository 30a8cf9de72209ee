import { bytesToBase64 } from '@/lib/base64'
import { splitText } from '@/lib/text'
import { sendChunks, type UploadReply } from '../files/upload'
import type { LoginUser } from '../session/user'
import { sendXmlCommand } from '../wire/command'
import { type TextRecord, toRecord } from '../wire/reply'
import { SwUpgradeCmd, XmlAction } from '../wire/vocabulary'

/** The code with which a unit refuses the existence check when it has the file. */
export const DEVICE_FILE_EXISTS = 138

const CHUNK_LENGTH = 102_400
const CHUNK_TIME_LIMIT_MS = 60_000

/** Succeeds when the unit has no such file. */
export async function checkDeviceFileExists(user: LoginUser | null, url: string, filename: string) {
  await sendXmlCommand({
    url,
    attributes: { ...loginOf(user), action: XmlAction.G3P_FILE_EXIST, filename },
  })
}

/** Units take `size` for the number of chunks here, and `offset` for the file's bytes. */
export function uploadDeviceFileChunks(
  url: string,
  user: LoginUser | null,
  chunks: readonly string[],
  filename: string,
  byteLength: number,
  onProgress?: (index: number, chunks: readonly string[]) => void,
): Promise<UploadReply> {
  return sendChunks({
    url,
    chunks,
    timeLimitMs: CHUNK_TIME_LIMIT_MS,
    attributesOf: (place) => ({
      action: XmlAction.G3P_LOAD_FILE,
      ...loginOf(user),
      filename,
      size: chunks.length,
      offset: byteLength,
      ...place,
    }),
    onNext: (index) => onProgress?.(index, chunks),
  })
}

/** Gives the reply when the unit has confirmed the restart, and nothing otherwise. Never fails. */
export async function sendRestartApp(user: LoginUser | null, url: string) {
  try {
    const answer = await sendXmlCommand({
      url,
      attributes: {
        ...loginOf(user),
        action: XmlAction.UPDATE_SW,
        sw_upgrade_cmd: SwUpgradeCmd.RESTART_APP,
      },
    })
    const reply = toRecord<TextRecord>(answer, {})
    return reply.return_code === '0' ? reply : undefined
  } catch {
    return undefined
  }
}

export function cutIntoChunks(text: string) {
  const bytes = new TextEncoder().encode(text)
  return { chunks: splitText(bytesToBase64(bytes), CHUNK_LENGTH), byteLength: bytes.length }
}

/** These commands carry no language. */
function loginOf(user: LoginUser | null) {
  return { user: user?.user, password: user?.password }
}
