/*
 * Lists, installs, backs up and rolls back a unit's EDF files, together with the EDF version that
 * the unit reports. Installing takes files from the unpacked package and merges them into the
 * unit's own list, after saving that list and its version as the one backup. A rollback reads that
 * backup but leaves it in place, so it can be repeated until the backup is removed.
 */
import { format } from 'date-fns/format'
import { SwUpgradeCmd, XmlAction } from '@/unit/wire/vocabulary'
import { perUnit, type Unit } from '../state'
import { type EdfFile, installedEdfFiles, isEdfName } from '../updates/edfFiles'
import { step, unpackedPackage } from '../updates/stages'
import { setVersions, versionsOf } from '../updates/versions'
import { reply, type Topic, withSystemAccess } from '../wire/command'
import { childrenNamed } from '../wire/xml'
import { csv } from './exportedFiles'
import { leaveFile, userFiles } from './files'
import { isOlderUnit } from './units'

interface EdfState {
  files: EdfFile[]
  backup?: { files: EdfFile[]; version: string }
}

const stateOf = perUnit<EdfState>(({ record }) => ({
  files: record.edfFiles ?? installedEdfFiles(),
}))

export const edfUpdates: Topic = {
  [XmlAction.EXPORT_EDF_VERSIONS]: withSystemAccess((unit, { attributes }) => {
    // Only "0" asks for the unpacked package; any other value, or none, lists the installed files.
    const files = attributes.installed === '0' ? unpackedPackage(unit)?.edfFiles : edfFilesOf(unit)
    if (!files) return reply({ return_code: 1 })
    const rows = files.map(({ name, date, size }) => [name, date, size])
    return leaveFile(unit, 'edf_versions.csv', csv([['File Name', 'Date', 'Size'], ...rows]))
  }),

  [XmlAction.INSTALL_EDF_VERSIONS]: step((unit, command) => {
    const head = unpackedPackage(unit)
    const names = new Set(childrenNamed(command, 'filename').map(({ text }) => text))
    const chosen = head?.edfFiles?.filter(({ name }) => names.has(name)) ?? []
    // One unknown name refuses the whole request before anything changes: two names with one match
    // give 1 < 2.
    if (!head || names.size === 0 || chosen.length < names.size) return false

    // Must come before the new files and version are set, or the backup would hold the new state.
    backUp(unit)
    const state = stateOf(unit)
    // A later file replaces one of the same name but keeps its place: a1, b1 with b2, c2 gives a1,
    // b2, c2.
    state.files = [
      ...new Map([...state.files, ...chosen].map((file) => [file.name, file])).values(),
    ]
    setVersions(unit, { edf: head.version })
    return true
  }),

  [SwUpgradeCmd.BACKUP_FILES_EDF]: step(backUp),

  [SwUpgradeCmd.EDF_ROLLBACK]: step((unit) => {
    const state = stateOf(unit)
    state.files = state.backup?.files ?? state.files
    setVersions(unit, { edf: state.backup?.version })
    return true
  }),

  [SwUpgradeCmd.REMOVE_BACKUP_EDFS]: step((unit) => {
    stateOf(unit).backup = undefined
    return true
  }),
}

/** The older generations keep theirs among the user's files. */
export function edfFilesOf(unit: Unit): EdfFile[] {
  if (!isOlderUnit(unit)) return stateOf(unit).files
  return userFiles(unit)
    .filter(({ name }) => isEdfName(name))
    .map(({ name, time, size }) => ({ name, date: format(time, 'yyyy-MM-dd'), size }))
}

function backUp(unit: Unit) {
  const state = stateOf(unit)
  // The list is shared, not copied, so state.files must be replaced and never changed in place.
  state.backup = { files: state.files, version: versionsOf(unit).edf }
  return true
}
