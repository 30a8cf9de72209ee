import { SwUpgradeCmd } from '../wire/vocabulary'
import type { Reporter } from './installReport'
import { watchUnit } from './installWatch'
import { findVersionCheck, readOwnVersion } from './newVersion'
import { prepareSoftwarePackage } from './preparePackage'
import { type RestartOutcome, UNIT_RESTART_TIMEOUT_MS, type UnitAccess } from './restartWatch'
import { requireNoRefusal, sendSwUpgradeCmdStrict, sendUpdateCommand } from './updateCommands'
import { getUpdateTypeSettings, UpdateType } from './updateTypes'

export interface SoftwareInstall extends UnitAccess {
  /** `SPK`, `LPK` or `DPK`. */
  updateType: UpdateType
  file: File
  backUpFiles: boolean
  isQ47ToHM60A?: boolean
  /** Of generation G03 or G08. */
  isOlderUnit?: boolean
}

/** A unit goes on answering for a while after it was told to restart with a new database. */
const DATABASE_RESTART_DELAY_MS = 30_000

/** Takes one unit from the upload of a package to its answer after the restart. */
export async function installSoftware(
  install: SoftwareInstall,
  report: Reporter,
): Promise<RestartOutcome> {
  const { url, user, updateType, backUpFiles, isQ47ToHM60A } = install
  const { checkPrerequisites, isDBUpdateFlow, backUpFilesCmd, loadSoftwareCmd } =
    getUpdateTypeSettings(updateType)

  // The upload is half of the bar, and each check that has passed adds its share.
  const share = 50 / (4 + Number(checkPrerequisites) + Number(backUpFiles))
  let checksBegun = 0
  const isLpk = updateType === UpdateType.LPK
  await prepareSoftwarePackage(
    { ...install, isDatabase: isDBUpdateFlow, checkPrerequisites, isLpk },
    ({ stage, percent }) => {
      report({ stage, percent: percent / 2 + checksBegun * share })
      if (stage !== 'uploading') checksBegun += 1
    },
  )
  const percent = 50 + checksBegun * share

  const versionCheck = isDBUpdateFlow
    ? undefined
    : await findVersionCheck(install, updateType, install.file)
  if (backUpFiles) {
    report({ stage: 'backingUp', percent })
    await sendSwUpgradeCmdStrict(url, user, backUpFilesCmd)
  }

  report({ stage: 'installing', percent })
  const watch = { url, user, timeout: UNIT_RESTART_TIMEOUT_MS }
  if (isDBUpdateFlow) {
    // The conversion has loaded that database already.
    if (!isQ47ToHM60A) await loadDatabase(install)
    return watchUnit({
      ...watch,
      send: () => sendUpdateCommand(url, user, SwUpgradeCmd.RESTART_APP),
      isRepeatable: true,
      firstDelay: DATABASE_RESTART_DELAY_MS,
    })
  }

  const send = () => sendUpdateCommand(url, user, loadSoftwareCmd)
  const outcome = await watchUnit({ ...watch, send, versionCheck })
  if (outcome.version || updateType !== UpdateType.SPK) return outcome
  return { ...outcome, version: await readOwnVersion(install, install.isOlderUnit) }
}

/** It restarts no unit: without an answer, the unit still has its former database. */
async function loadDatabase({ url, user }: UnitAccess) {
  requireNoRefusal(await sendUpdateCommand(url, user, SwUpgradeCmd.LOAD_VERIFIED_DATABASE))
}
