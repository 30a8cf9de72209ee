import { toArray } from '@/lib/lists'
import { pause } from '@/lib/pause'
import { saveBase64FilesAsZip } from '@/lib/saveZip'
import type { LoginUser } from '../session/user'
import type { XmlAttributes } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { textOf } from '../wire/reply'
import { TRANSFER_TIME_LIMIT_MS } from '../wire/timeLimit'
import { CLIENT_MARKS, XmlAction, XmlTag } from '../wire/vocabulary'
import { base64Of, lacksContent, parseNextOffset, toFileChunk } from './download'

export interface UnitFile {
  b64: string
  /** The length of `b64` and the number of bytes, as the unit gave them. */
  size?: string
  offset?: string
}

type Translate = (key: string) => string
type FileRead = readonly [user: LoginUser, url: string, filename: string, isInUserArea: boolean]
type FileDeletion = readonly [user: LoginUser, url: string, filename: string, t: Translate]

const PAUSE_OUTSIDE_USER_AREA_MS = 5000

/** Every failure is an error without a message: the caller knows what the file was for. */
export async function getUnitFileBase64(read: FileRead): Promise<UnitFile> {
  const [{ user, password }, url, filename, isInUserArea] = read
  try {
    let b64 = ''
    let offset: string | undefined = '0'
    for (let position = 0; ; position = parseNextOffset(offset, position)) {
      const answer = await sendXmlCommand({
        url,
        attributes: {
          user,
          password,
          offset,
          access_area: isInUserArea ? 'user' : undefined,
          filename,
          ...CLIENT_MARKS,
          action: XmlAction.GET_FILE,
        },
        cfg: { timeLimitMs: TRANSFER_TIME_LIMIT_MS },
      })
      const reply = toFileChunk(answer)
      if (reply.error !== '0') throw new Error('The unit refused the read')

      b64 += base64Of(reply)
      if (lacksContent(reply, b64)) throw new Error('The unit left out a part of the file')
      if (reply.done === '1') return { b64, size: reply.enc_bytes, offset: reply.tot_bytes }
      // Goes back as the unit wrote it, with its apostrophes.
      offset = toArray(reply.offset)[1]
    }
  } catch (cause) {
    throw new Error(undefined, { cause })
  }
}

/** Reads the files one after another, and saves all of them or nothing. */
export async function downloadUnitFilesAsZip(
  user: LoginUser,
  url: string,
  zipName: string,
  filenames: readonly string[],
  isInUserArea: boolean,
  t: Translate,
  isLocalView = false,
): Promise<true> {
  try {
    const files: UnitFile[] = []
    for (const filename of filenames) {
      if (!isInUserArea) await pause(PAUSE_OUTSIDE_USER_AREA_MS)
      files.push(await getUnitFileBase64([user, url, filename, isInUserArea]))
    }
    return await saveBase64FilesAsZip(filenames, files, zipName)
  } catch (cause) {
    throw new Error(t(isLocalView ? 't3538' : 't4560'), { cause })
  }
}

export function deleteUserFile(deletion: FileDeletion) {
  return deleteFile(deletion, XmlAction.DELETE_FFS_FILES, { directory: '/User/' })
}

export function deleteEdfRamdiskFile(deletion: FileDeletion) {
  return deleteFile(deletion, XmlAction.DELETE_FILES, { access_area: 'ramdisk_edf' })
}

async function deleteFile(deletion: FileDeletion, action: XmlAction, place: XmlAttributes) {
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
    throw new Error(t('t3536'), { cause })
  }
}
