/*
 * Answers the commands that take an uploaded package from its check to its installation, and those
 * that back up and restore versions. Checking and unpacking come first; the later steps read the
 * head of the unpacked package and fail without one. Installing drops the package and orders a
 * restart, and the new versions are set by the callback handed to that restart. The installed
 * versions and their backup, both held per unit, are the state that the steps share.
 */
import { SwUpgradeCmd } from '@/unit/wire/vocabulary'
import type { Unit } from '../state'
import { type PackageHead, readPackage } from '../updates/packages'
import { orderRestart } from '../updates/restarts'
import { check, discard, PACKAGE_NAME, step, unpack, unpackedPackage } from '../updates/stages'
import {
  backupVersionsOf,
  isOlderVersion,
  setVersions,
  type Versions,
  versionsOf,
} from '../updates/versions'
import type { Topic } from '../wire/command'

/**
 * MET is 0 and therefore falsy, so a result must be compared with MET and not tested for truth.
 */
enum Prerequisites {
  MET = 0,
  NEEDS_NEWER_ORBOS = 1,
  DOWNGRADE = 2,
  OTHER_KIND = 3,
}

export const softwareUpdates: Topic = {
  [SwUpgradeCmd.SECURITY_CHECK]: step((unit) => check(unit, PACKAGE_NAME, isSoftware)),
  [SwUpgradeCmd.UNZIP_FILE]: step((unit) => unpack(unit, PACKAGE_NAME)),

  [SwUpgradeCmd.CHECK_PREREQUISITES]: step((unit) => {
    const head = unpackedPackage(unit)
    return head ? prerequisites(unit, head) : false
  }),

  [SwUpgradeCmd.CHECK_LPK_VERSION]: step((unit) => {
    const head = unpackedPackage(unit)
    return head ? isFittingOrbos(unit, head) : false
  }),

  [SwUpgradeCmd.BACKUP_FILES]: step((unit) => {
    // Copies the values into the existing backup object, so later changes to the installed
    // versions do not reach it.
    Object.assign(backupVersionsOf(unit), versionsOf(unit))
    return true
  }),

  [SwUpgradeCmd.SOFTWARE_UPGRADE]: step((unit) => {
    const head = unpackedPackage(unit)
    // The prerequisites are tested again here, so leaving out CHECK_PREREQUISITES does not get an
    // unfit package installed.
    if (!head || prerequisites(unit, head) !== Prerequisites.MET) return false
    return restartWith(unit, { software: head.software, package: head.version })
  }),

  [SwUpgradeCmd.SOFTWARE_UPGRADE_ORBOS]: step((unit) => {
    const head = unpackedPackage(unit)
    if (!head || !isFittingOrbos(unit, head)) return false
    return restartWith(unit, { orbos: head.version })
  }),

  [SwUpgradeCmd.SOFTWARE_ROLLBACK]: step((unit) => {
    // The copy must come first, because the next line overwrites the backup with the current
    // versions. The two thus change places, and a second rollback undoes the first.
    const backup = { ...backupVersionsOf(unit) }
    Object.assign(backupVersionsOf(unit), versionsOf(unit))
    return restartWith(unit, backup)
  }),
}

function isSoftware(content: Buffer) {
  // An unreadable package has no kind and becomes '', which is not in the list. EDF packages pass
  // here and are turned away later as OTHER_KIND.
  return ['spk', 'lpk', 'epk'].includes(readPackage(content)?.kind ?? '')
}

function prerequisites(unit: Unit, { kind, version, needsOrbos = '0' }: PackageHead) {
  const installed = versionsOf(unit)
  if (kind !== 'spk') return Prerequisites.OTHER_KIND
  // A package that is both older and in need of a newer Orbos reports the Orbos. An equal version
  // is no downgrade and may be installed again.
  if (isOlderVersion(installed.orbos, needsOrbos)) return Prerequisites.NEEDS_NEWER_ORBOS
  return isOlderVersion(version, installed.package) ? Prerequisites.DOWNGRADE : Prerequisites.MET
}

function isFittingOrbos(unit: Unit, { kind, version }: PackageHead) {
  return kind === 'lpk' && !isOlderVersion(version, versionsOf(unit).orbos)
}

function restartWith(unit: Unit, versions: Partial<Versions>) {
  // The package goes before the restart, so loading it twice needs a new upload. A unit that keeps
  // its software restarts and reports success, but its versions stay.
  discard(unit, PACKAGE_NAME)
  orderRestart(unit, () => {
    if (!unit.record.keepsSoftware) setVersions(unit, versions)
  })
  return true
}
