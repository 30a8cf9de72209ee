// The local graphics of the login unit, as whole files.
import type { Translate } from '@/lib/text'
import { deleteEdfRamdiskFile, deleteUserFile, downloadUnitFilesAsZip } from '../../files/unitFiles'
import type { LoginUser } from '../../session/user'
import { isNewerGeneration } from '../../site/generations'
import type { UnitRecord } from '../../site/unitRecord'
import { wrapFailure } from '../../wire/xmlError'
import { LOCAL_VIEWS_EXPORT_NAME, MAX_LOCAL_VIEWS, PROJECT_FILE_NAME } from '../constants'
import { type LocalGraphicsList, withFreshListing } from '../vizFiles'
import { GRAPHIC_PIECE_TIME_LIMIT_MS } from './graphicFiles'
import { readLocalGraphicFile, uploadLocalGraphic, uploadLocalVz2File } from './localCopy'
import { deleteGraphicFile } from './replaceFile'

/**
 * `isHM60A` must fit the unit behind `url`: it decides the file kind, the way to delete and the
 * way to upload.
 */
export interface LocalFileAccess {
  url: string
  user: LoginUser
  /** The login unit is of generation G09 or G10. */
  isHM60A: boolean
}

/**
 * Null is allowed, and a new name then begins with `u0`.
 */
type LoginUnit = Pick<UnitRecord, 'unit_addr' | 'software'> | null

/** The calls below fail with a message key, or with the unit's error for a lost session. */
const asKey: Translate = (key) => key

export function deleteLocalView(filename: string, { url, user, isHM60A }: LocalFileAccess) {
  // A record for this one call: the `presence` that `deleteGraphicFile` sets on it is dropped with
  // it.
  const file = { kind: isHM60A ? 'vz2' : 'viz', name: filename } as const
  const deleteFile = isHM60A ? deleteEdfRamdiskFile : deleteUserFile
  return deleteGraphicFile(file, { url, user, t: asKey }, deleteFile)
}

/**
 * Reads the source first and the listing after it, so that the free name is chosen right before
 * the upload. The name is not handed to the caller.
 */
export async function duplicateLocalView(
  filename: string,
  { url, user, isHM60A }: LocalFileAccess,
  loginUnit: LoginUnit,
) {
  const source = await readLocalGraphicFile(user, url, filename, isHM60A, asKey)
  const name = await withFreshListing(url, user, async (list) => {
    const name = nextLocalViewFileName(list, loginUnit)
    // A full unit is told by undefined and not by an error, because the `catch` below would turn
    // an error into 't3537'.
    if (!name) return undefined
    if (isHM60A) {
      // This upload reports a failure in its result, so it has to be thrown here.
      // `uploadLocalGraphic` throws by itself.
      const { error } = await uploadLocalVz2File([user, url, name, source.b64, asKey])
      if (error) throw error
    } else {
      await uploadLocalGraphic([user, url, name, source, asKey])
    }
    return name
  }).catch((cause) => {
    // Covers a failed listing as well as a failed upload.
    throw wrapFailure(cause, 't3537')
  })
  if (!name) throw new Error('t3576')
}

export function exportLocalView(filename: string, access: LocalFileAccess) {
  return saveAsZip(filename, [filename], access, true)
}

export function exportAllLocalViews(filenames: readonly string[], access: LocalFileAccess) {
  return saveAsZip(LOCAL_VIEWS_EXPORT_NAME, filenames, access, false)
}

/**
 * The zip of one file and the zip of all differ only in name and in `isSingle`. For newer units
 * `PROJECT_FILE_NAME` is passed along too.
 */
function saveAsZip(
  zipName: string,
  filenames: readonly string[],
  { url, user, isHM60A }: LocalFileAccess,
  isSingle: boolean,
) {
  return downloadUnitFilesAsZip(
    user,
    url,
    zipName,
    filenames,
    isHM60A,
    asKey,
    isSingle,
    GRAPHIC_PIECE_TIME_LIMIT_MS,
    isHM60A ? PROJECT_FILE_NAME : undefined,
  )
}

/** The lowest free place, if there is one. A file takes its place whichever unit its name names. */
export function nextLocalViewFileName(
  { files }: Pick<LocalGraphicsList, 'files'>,
  loginUnit: LoginUnit,
): string | undefined {
  // Counts each listed file, whatever its ending or number, so a unit can be full while a lower
  // number is still free.
  if (files.file.length >= MAX_LOCAL_VIEWS) return undefined
  const extension = isNewerGeneration([loginUnit]) ? 'vz2' : 'viz'
  const endings = Array.from({ length: MAX_LOCAL_VIEWS }, (_, at) => `site${at + 1}.${extension}`)
  // The ending includes "site", so that `u1site13.vz2` does not take place 3. With `u1site1.vz2`
  // and `u1site3.vz2` listed, the first free ending is `site2.vz2`, and unit 1 gets `u1site2.vz2`.
  const free = endings.find((ending) => !files.file.some((name) => name.endsWith(ending)))
  return free && `u${loginUnit?.unit_addr ?? 0}${free}`
}
