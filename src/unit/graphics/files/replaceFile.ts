import { bytesToBase64 } from '@/lib/base64'
import type { Translate } from '@/lib/text'
import { deleteEdfRamdiskFile, deleteFile } from '../../files/unitFiles'
import type { LoginUser } from '../../session/user'
import { bindToLogin } from '../../wire/loginNumber'
import { XmlAction } from '../../wire/vocabulary'
import { isSessionLost, isXmlError, translateXmlErrorCode, wrapFailure } from '../../wire/xmlError'
import { GRAPHICS_ACCESS_AREA } from '../constants'
import { uploadUnitFileBase64 } from './graphicFiles'

/** A file of the unit that an editor has open. Each save brings this record up to date. */
export interface EditedFile {
  /** A unit view, or the local graphic of a newer or an older unit. */
  readonly kind: 'flp' | 'vz2' | 'viz'
  readonly name: string
  /** As it was read, or last saved. */
  bytes: Uint8Array
  /** Set by a failed save: "unsure" after a delete that got no answer. */
  presence?: 'missing' | 'unsure'
}

interface Replacement {
  url: string
  user: LoginUser
  t: Translate
  onStep?: (step: 'deleting' | 'uploading') => void
}

export function deleteUnitGraphicFile(
  user: LoginUser,
  url: string,
  filename: string,
  t: Translate,
) {
  const place = { access_area: GRAPHICS_ACCESS_AREA }
  return deleteFile([user, url, filename, t], XmlAction.DELETE_FILES, place, 't3816')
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
    await remove(file, how)
  }

  onStep?.('uploading')
  const failure = await uploadGraphicFile(file, bytes, how)
  if (!failure) return
  if (isSameLogin()) await uploadGraphicFile(file, file.bytes, how)
  const reason = isXmlError(failure) && failure.displayError(translateXmlErrorCode(t))
  throw wrapFailure(failure, reason || t('t4873'))
}

async function remove(file: EditedFile, { url, user, t }: Replacement) {
  try {
    if (file.kind === 'flp') await deleteUnitGraphicFile(user, url, file.name, t)
    else await deleteEdfRamdiskFile([user, url, file.name, t])
  } catch (error) {
    if (isSessionLost(error)) throw error
    const isRefused = error instanceof Error && isXmlError(error.cause)
    if (!isRefused) file.presence = 'unsure'
    // After a delete without an answer, a refusal is what the unit says of a file that is gone.
    if (!isRefused || file.presence !== 'unsure') throw error
  }
  file.presence = 'missing'
}

/** Gives the failure, if there is one. */
export async function uploadGraphicFile(
  file: EditedFile,
  bytes: Uint8Array,
  { url, user }: Pick<Replacement, 'url' | 'user'>,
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
