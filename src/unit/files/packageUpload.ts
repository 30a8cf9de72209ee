import { readFileAsBase64 } from '@/lib/base64'
import { credentialsOf, type LoginUser } from '../session/user'
import { XmlAction } from '../wire/vocabulary'
import { type Chunk, sendChunks, splitEvenly, type UploadReply } from './upload'

/** One file of an EDF package for G03 and G08 units. */
export interface EdfUploadRecord {
  name: string
  b64: string
  /** The length of `b64`. */
  size: number
  /** The file's size in bytes. */
  offset: number
}

/** Exactly 2,457,600 characters of Base64, so slices can be encoded apart and joined by the unit. */
const PACKAGE_CHUNK_BYTES = 1_843_200

/** A package can weigh 100 MB: only the slice that is on its way is in memory. At least one chunk. */
export function slicePackage(file: Blob): Chunk[] {
  const count = Math.max(Math.ceil(file.size / PACKAGE_CHUNK_BYTES), 1)
  return Array.from({ length: count }, (_, position) => {
    const start = position * PACKAGE_CHUNK_BYTES
    return () => readFileAsBase64(file.slice(start, start + PACKAGE_CHUNK_BYTES))
  })
}

/** `onProgress` hears the number, counted from 1, of each chunk after the first before it goes out. */
export function uploadSoftwareFileChunks(
  url: string,
  user: LoginUser | null,
  chunks: readonly Chunk[],
  fileSize: number,
  onProgress?: (index: number) => void,
  isDatabase = false,
  isQ47 = false,
): Promise<UploadReply> {
  const databaseName = isQ47 ? 'smDatabase.q47' : 'smDatabase.7z'
  return sendChunks({
    url,
    chunks,
    attributesOf: (place) => ({
      action: XmlAction.LOAD_FILE,
      user: user?.user,
      password: user?.password,
      filename: isDatabase ? databaseName : 'smDownload.7z',
      // Only here does `size` count chunks.
      size: chunks.length,
      offset: fileSize,
      ...place,
    }),
    survivesGap: () => true,
    onNext: onProgress,
  })
}

/**
 * Sends one of `totalCount` files, and takes its name out of `remainingNames`. The files are half
 * of an install, so the progress runs from 0 to 50. Never fails: a failure goes to `onError`.
 */
export async function uploadEdfFileChunks(
  { name, b64, size, offset }: EdfUploadRecord,
  url: string,
  user: LoginUser | null,
  remainingNames: string[],
  totalCount: number,
  onProgress: (percent: number) => void,
  onAllDone: (isDone: true) => void,
  onError: (error: unknown) => void,
): Promise<void> {
  const filename = name.slice(name.lastIndexOf('/') + 1)
  try {
    await sendChunks({
      url,
      chunks: b64 ? splitEvenly(b64) : [''],
      attributesOf: (place) => ({
        ...credentialsOf(user),
        action: XmlAction.LOAD_FILE,
        filename,
        ...place,
        size,
        offset,
      }),
      survivesGap: () => true,
    })
  } catch (error) {
    return onError(error)
  }

  const position = remainingNames.indexOf(filename)
  if (position >= 0) remainingNames.splice(position, 1)
  onProgress(Math.floor((50 * (totalCount - remainingNames.length)) / totalCount))
  if (remainingNames.length === 0) onAllDone(true)
}
