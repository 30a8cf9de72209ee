import { base64ByteLength } from '@/lib/base64'
import { splitText } from '@/lib/text'
import { readWholeFile, type UnitFile } from '../../files/download'
import { uploadFileChunks } from '../../files/upload'
import { credentialsOf, type LoginUser } from '../../session/user'
import { CLIENT_MARKS } from '../../wire/vocabulary'
import { wrapFailure } from '../../wire/xmlError'
import { GRAPHICS_ACCESS_AREA } from '../constants'
import { logFailure, type StorageResult } from '../storage/connector'

/** Of each piece of a graphic file, since one piece may hold all of it. */
export const GRAPHIC_PIECE_TIME_LIMIT_MS = 300_000

/** In characters of Base64. Units before G09 take only the small pieces. */
const SMALL_UPLOAD_PIECE = 61_440
const LARGE_UPLOAD_PIECE = 2_457_600

/** A file of the unit's area "graphics". */
export async function readUnitFileChunked(
  read: readonly [user: LoginUser, url: string, filename: string],
  timeLimitMs = GRAPHIC_PIECE_TIME_LIMIT_MS,
): Promise<UnitFile & { filename: string }> {
  const [user, url, filename] = read
  const place = { access_area: GRAPHICS_ACCESS_AREA, filename, ...CLIENT_MARKS }
  try {
    const file = await readWholeFile(url, credentialsOf(user), place, timeLimitMs)
    return { ...file, filename: file.filename || filename }
  } catch (cause) {
    throw wrapFailure(cause, cause instanceof Error ? cause.message : undefined)
  }
}

/** Never fails: the result tells. `offset` is the file's size in bytes. */
export async function putUnitFile(
  url: string,
  user: LoginUser | null,
  chunks: readonly string[],
  filename: string,
  offset: string | number,
  timeLimitMs = GRAPHIC_PIECE_TIME_LIMIT_MS,
): Promise<StorageResult> {
  try {
    await uploadFileChunks(url, user, chunks, filename, offset, undefined, timeLimitMs)
    return { succeeded: true }
  } catch (cause) {
    return logFailure('XML connector PUT', cause)
  }
}

/** Gives nothing for an empty text, and fails for one that is not Base64. */
export async function uploadUnitFileBase64(
  base64: string,
  smallChunks: boolean,
  url: string,
  user: LoginUser | null,
  filename: string,
): Promise<StorageResult | undefined> {
  if (!base64) return undefined
  const chunks = splitBase64(base64, smallChunks)
  return putUnitFile(url, user, chunks, filename, base64ByteLength(base64))
}

export function splitBase64(base64: string, small: boolean): string[] {
  return splitText(base64, small ? SMALL_UPLOAD_PIECE : LARGE_UPLOAD_PIECE)
}
