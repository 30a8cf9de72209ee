import { format, isValid } from 'date-fns'
import { getVersionMinor } from '@/lib/versions'
import { type DirectoryEntry, readUnitDirectory } from '../files/unitFiles'
import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { isEdfFileName } from './edfPackage'

/** A device file as the unit has it and as a package brings it. A side that lacks it is empty. */
export interface EdfFileRow {
  filename: string
  dateInstalled: string
  sizeInstalled: string
  dateUpdate: string
  sizeUpdate: string
}

interface EdfFile {
  filename?: string
  date?: string
  size?: string
}

interface PackageEntry {
  name: string
  date: Date
  size: number
}

/** G08 software before this knows no ".ed4" files. */
const FIRST_ED4_VERSION = '074'

/** The files of the user area, where a G03 or G08 unit keeps its device files. */
export function readUserDirectory(url: string, user: LoginUser | null) {
  return readUnitDirectory([url, user, '/User/'])
}

/**
 * New files first, then by installed date, descending. The dates are in whatever format the unit
 * writes, so they are compared as texts.
 */
export function combineEdfFileLists(
  installed: readonly EdfFile[],
  update: readonly EdfFile[],
): EdfFileRow[] {
  const [onUnit, inPackage] = [byName(installed), byName(update)]
  return [...new Set([...onUnit.keys(), ...inPackage.keys()])]
    .map((filename) => ({
      filename,
      dateInstalled: onUnit.get(filename)?.date ?? '',
      sizeInstalled: onUnit.get(filename)?.size ?? '',
      dateUpdate: inPackage.get(filename)?.date ?? '',
      sizeUpdate: inPackage.get(filename)?.size ?? '',
    }))
    .sort(({ dateInstalled: a }, { dateInstalled: b }) => {
      if (a === b) return 0
      if (!a || !b) return a ? 1 : -1
      return a > b ? -1 : 1
    })
}

/** For a G03 or G08 unit, whose package is a zip that is read on this computer. */
export function combineHm60EdfFileLists(
  packageEntries: readonly PackageEntry[],
  unitEntries: readonly DirectoryEntry[],
  { software = '' }: Pick<UnitRecord, 'software'>,
): EdfFileRow[] {
  const rows = combineEdfFileLists(
    unitEntries.map(({ filename, filetime: date, filesize: size }) => ({ filename, date, size })),
    packageEntries.map(({ name, date, size }) => ({
      filename: name,
      date: isValid(date) ? format(date, 'MM/dd/yy hh:mm') : '',
      size: String(size),
    })),
  ).filter(({ filename }) => isEdfFileName(filename))

  const minor = getVersionMinor(software)
  if (minor === undefined || minor >= FIRST_ED4_VERSION) return rows
  const ed3Rows = rows.filter(({ filename }) => filename.endsWith('.ed3'))
  return ed3Rows.length > 0 ? ed3Rows : rows
}

/** What the package brings that the unit lacks, or has with another date. */
export function getDefaultEdfChoice(rows: readonly EdfFileRow[]): string[] {
  return rows
    .filter(({ dateUpdate, dateInstalled }) => dateUpdate && dateUpdate !== dateInstalled)
    .map(({ filename }) => filename)
}

/** Of two files of one name, in two folders of a zip, the first is the one that gets installed. */
function byName(files: readonly EdfFile[]) {
  const found = new Map<string, EdfFile>()
  for (const file of files) {
    if (file.filename && !found.has(file.filename)) found.set(file.filename, file)
  }
  return found
}
