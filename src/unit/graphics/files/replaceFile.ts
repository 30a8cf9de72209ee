import { base64ToBytes, bytesToBase64 } from '@/lib/base64'
import type { Translate } from '@/lib/text'
import { readWholeFile } from '../../files/download'
import { deleteEdfRamdiskFile, deleteFile } from '../../files/unitFiles'
import { credentialsOf, type LoginUser } from '../../session/user'
import { bindToLogin } from '../../wire/loginNumber'
import { READ_TIME_LIMIT_MS } from '../../wire/timeLimit'
import { CLIENT_MARKS, XmlAction } from '../../wire/vocabulary'
import { isSessionLost, isXmlError, translateXmlErrorCode, wrapFailure } from '../../wire/xmlError'
import { GRAPHICS_ACCESS_AREA } from '../constants'
import { readVizFiles } from '../vizFiles'
import { GRAPHIC_PIECE_TIME_LIMIT_MS, uploadUnitFileBase64 } from './graphicFiles'
import { readUnitViewNames } from './unitViewList'

/** A file of the unit that an editor has open. Each save brings this record up to date. */
export interface EditedFile {
  /** A unit view, or the local graphic of a newer or an older unit. */
  readonly kind: 'flp' | 'vz2' | 'viz'
  readonly name: string
  /** As the unit has it: read, or last saved. */
  bytes: Uint8Array
  /** Set by a failed save: "unsure" after a delete of which neither answer nor listing told. */
  presence?: 'missing' | 'unsure'
  /** What that save was to store. It may be there all the same, or half of it. */
  failedBytes?: Uint8Array
}

interface UnitAccess {
  url: string
  user: LoginUser
}

interface TranslatedAccess extends UnitAccess {
  t: Translate
}

interface Replacement extends TranslatedAccess {
  onStep?: (step: 'deleting' | 'uploading') => void
}

/** What somebody else has made of an edited file since. Without `bytes`, it was deleted. */
type Rival = Pick<EditedFile, 'bytes'> | { bytes?: undefined }

const AREAS = { flp: GRAPHICS_ACCESS_AREA, vz2: 'user', viz: undefined }

/**
 * Nothing while the file is as this program knows it, or as a failed save has left it. Fails without
 * a message, or with the unit's error for a lost session.
 */
export async function findRival(file: EditedFile, unit: UnitAccess): Promise<Rival | undefined> {
  try {
    const bytes = await readStored(file, unit)
    return isOwnWork(bytes, file) ? undefined : { bytes }
  } catch (cause) {
    throw wrapFailure(cause)
  }
}

/** The name of a file that is missing is free, and the unit gives it to the next new view. */
function isOwnWork(stored: Uint8Array | undefined, { bytes, presence, failedBytes }: EditedFile) {
  if (!presence) return stored?.length === bytes.length && isStartOf(stored, bytes)
  return !stored || [bytes, failedBytes].some((own) => own && isStartOf(stored, own))
}

function isStartOf(part: Uint8Array, whole: Uint8Array) {
  return part.every((byte, place) => byte === whole[place])
}

/** For a user who wants his own version: a failed save then puts the other one back. */
export function acceptRival(file: EditedFile, { bytes }: Rival) {
  file.presence = bytes ? undefined : 'missing'
  if (bytes) file.bytes = bytes
}

/** Gives nothing for a file that the unit refuses and does not list: a refusal may be a passing one. */
async function readStored(file: EditedFile, unit: UnitAccess) {
  const place = { access_area: AREAS[file.kind], filename: file.name, ...CLIENT_MARKS }
  const limits = [GRAPHIC_PIECE_TIME_LIMIT_MS, READ_TIME_LIMIT_MS] as const
  try {
    const stored = await readWholeFile(unit.url, credentialsOf(unit.user), place, ...limits)
    return base64ToBytes(stored.b64)
  } catch (error) {
    if (!isXmlError(error) || isSessionLost(error) || (await isListed(file, unit))) throw error
    return undefined
  }
}

async function isListed(
  { kind, name }: Pick<EditedFile, 'kind' | 'name'>,
  { url, user }: UnitAccess,
) {
  if (kind === 'flp') return (await readUnitViewNames(url, user)).includes(name)
  return (await readVizFiles(url, user)).files.file.includes(name)
}

/**
 * Deletes the file and uploads `bytes` under its name; if that fails, the last good bytes go back.
 * Fails with a translated message, or with the unit's error for a lost session.
 */
export async function replaceGraphicFile(file: EditedFile, bytes: Uint8Array, how: Replacement) {
  const { t, onStep } = how
  const isSameLogin = bindToLogin()
  if (file.presence !== 'missing') {
    onStep?.('deleting')
    await deleteGraphicFile(file, how)
  }

  onStep?.('uploading')
  const failure = await uploadGraphicFile(file, bytes, how)
  if (!failure) return
  file.failedBytes = bytes
  if (isSameLogin()) await uploadGraphicFile(file, file.bytes, how)
  const reason = isXmlError(failure) && failure.displayError(translateXmlErrorCode(t))
  throw wrapFailure(failure, reason || t('t4873'))
}

/**
 * Only the listing tells what a refusal means: a browser whose connection closes sends a command
 * again, and the unit then refuses to delete what is gone. Fails as `replaceGraphicFile` does.
 */
export async function deleteGraphicFile(
  file: Pick<EditedFile, 'kind' | 'name' | 'presence'>,
  { url, user, t }: TranslatedAccess,
  deleteLocalFile = deleteEdfRamdiskFile,
): Promise<void> {
  const deletion = [user, url, file.name, t] as const
  const place = { access_area: GRAPHICS_ACCESS_AREA }
  try {
    if (file.kind !== 'flp') await deleteLocalFile(deletion)
    else await deleteFile(deletion, XmlAction.DELETE_FILES, place, 't3816')
  } catch (error) {
    if (isSessionLost(error)) throw error
    file.presence = 'unsure'
    const isRefused = error instanceof Error && isXmlError(error.cause)
    if (!isRefused) throw error
    const isThere = await isListed(file, { url, user }).catch((cause) => {
      throw isSessionLost(cause) ? cause : error
    })
    if (isThere) {
      file.presence = undefined
      throw error
    }
  }
  file.presence = 'missing'
}

/** Gives the failure, if there is one. */
export async function uploadGraphicFile(
  file: EditedFile,
  bytes: Uint8Array,
  { url, user }: UnitAccess,
) {
  const path = file.kind === 'flp' ? `${GRAPHICS_ACCESS_AREA}/${file.name}` : file.name
  const result = await uploadUnitFileBase64(
    bytesToBase64(bytes),
    file.kind === 'viz',
    url,
    user,
    path,
  )
  if (!result?.succeeded) return result?.error ?? new Error('The file is empty')
  file.bytes = bytes
  file.presence = undefined
  return undefined
}
