import { pause } from '@/lib/pause'
import { saveBase64FilesAsZip } from '@/lib/saveZip'
import type { Translate } from '@/lib/text'
import { credentialsOf, type LoginUser } from '../session/user'
import type { XmlAttributes } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { textOf, toRecord } from '../wire/reply'
import { CLIENT_MARKS, XmlAction, XmlTag } from '../wire/vocabulary'
import { isXmlError, wrapFailure } from '../wire/xmlError'
import { readWholeFile, type UnitFile } from './download'

type FileRead = readonly [user: LoginUser, url: string, filename: string, isInUserArea: boolean]
type FileDeletion = readonly [user: LoginUser, url: string, filename: string, t: Translate]

export interface DirectoryEntry {
  filename?: string
  filetime?: string
  filesize?: string
  /** Some units give the name as the entry's text. */
  _?: string
}

const PAUSE_OUTSIDE_USER_AREA_MS = 5000

export async function readUnitDirectory(
  read: readonly [url: string, user: LoginUser | null, directory: string],
): Promise<DirectoryEntry[]> {
  const [url, user, directory] = read
  const reply = await sendXmlCommand({
    url,
    attributes: { ...credentialsOf(user), action: XmlAction.READ_DIRECTORY, directory },
  })
  return toRecord<{ file?: DirectoryEntry[] }>(reply, { file: [{}] }).file ?? []
}

/** Every failure is an error without a message: the caller knows what the file was for. */
export async function getUnitFileBase64(read: FileRead, timeLimitMs?: number): Promise<UnitFile> {
  const [{ user, password }, url, filename, isInUserArea] = read
  const access_area = isInUserArea ? 'user' : undefined
  const place = { access_area, filename, ...CLIENT_MARKS }
  try {
    const { b64, size, offset } = await readWholeFile(url, { user, password }, place, timeLimitMs)
    return { b64, size, offset }
  } catch (cause) {
    throw wrapFailure(cause)
  }
}

/**
 * Reads the files one after another, and saves all of them or nothing. Only the one named in
 * `optionalName` may be missing on the unit.
 */
export async function downloadUnitFilesAsZip(
  user: LoginUser,
  url: string,
  zipName: string,
  filenames: readonly string[],
  isInUserArea: boolean,
  t: Translate,
  isLocalView = false,
  timeLimitMs?: number,
  optionalName?: string,
): Promise<true> {
  const read = (name: string) => getUnitFileBase64([user, url, name, isInUserArea], timeLimitMs)
  try {
    const optional = optionalName && (await read(optionalName).catch(unlessRefused))
    const names = optional ? [optionalName] : []
    const files = optional ? [optional] : []
    for (const filename of filenames) {
      if (!isInUserArea) await pause(PAUSE_OUTSIDE_USER_AREA_MS)
      names.push(filename)
      files.push(await read(filename))
    }
    return await saveBase64FilesAsZip(names, files, zipName)
  } catch (cause) {
    throw wrapFailure(cause, t(isLocalView ? 't3538' : 't4560'))
  }
}

/** A unit refuses to read what it has not got. */
function unlessRefused(error: Error) {
  if (!isXmlError(error.cause)) throw error
  return undefined
}

export function deleteUserFile(deletion: FileDeletion) {
  return deleteFile(deletion, XmlAction.DELETE_FFS_FILES, { directory: '/User/' })
}

export function deleteEdfRamdiskFile(deletion: FileDeletion) {
  return deleteFile(deletion, XmlAction.DELETE_FILES, { access_area: 'ramdisk_edf' })
}

export async function deleteFile(
  deletion: FileDeletion,
  action: XmlAction,
  place: XmlAttributes,
  failureKey = 't3536',
) {
  const [{ user, password }, url, filename, t] = deletion
  try {
    const reply = await sendXmlCommand({
      url,
      attributes: { user, password, ...CLIENT_MARKS, action },
      items: [{ tag: XmlTag.FILE, attributes: { filename, ...place } }],
    })
    if (textOf(reply.error) !== '0') throw new Error('The unit refused the deletion')
    return reply
  } catch (cause) {
    throw wrapFailure(cause, t(failureKey))
  }
}
