import { SwUpgradeCmd } from '../wire/vocabulary'
import type { Reporter } from './installReport'
import { awaitNewVersion, findFormerVersion, hasNewVersion, readOwnVersion } from './newVersion'
import { prepareSoftwarePackage } from './preparePackage'
import { failOnRefusal } from './refusal'
import {
  type RestartOutcome,
  UNIT_RESTART_TIMEOUT_MS,
  type UnitAccess,
  watchUnit,
} from './restartWatch'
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

  const isSpk = updateType === UpdateType.SPK
  const formerVersion = isSpk ? await findFormerVersion(install, install.file) : undefined
  if (backUpFiles) {
    report({ stage: 'backingUp', percent })
    await sendSwUpgradeCmdStrict(url, user, backUpFilesCmd)
  }

  report({ stage: 'installing', percent })
  const watch = { url, user, timeout: UNIT_RESTART_TIMEOUT_MS }
  if (isDBUpdateFlow) {
    // The conversion has loaded that database already.
    if (!isQ47ToHM60A) await loadDatabase(install)
    // The new database may have ended the session.
    const command = failOnRefusal(sendUpdateCommand(url, user, SwUpgradeCmd.RESTART_APP), {
      ignoresLostSession: true,
    })
    return watchUnit({ ...watch, command, firstDelay: DATABASE_RESTART_DELAY_MS })
  }

  // A browser repeats a command whose connection has closed. The restarted unit knows no session then,
  // or has no package left to load.
  const isUpdated = formerVersion ? () => hasNewVersion(url, formerVersion) : undefined
  const command = failOnRefusal(sendUpdateCommand(url, user, loadSoftwareCmd), {
    ignoresLostSession: formerVersion !== undefined,
  }).catch(async (refusal) => {
    if (await isUpdated?.()) return false
    throw refusal
  })
  const outcome = await watchUnit({ ...watch, command, isLoad: true, isUpdated })
  if (!isSpk) return outcome
  const version = formerVersion
    ? await awaitNewVersion(url, formerVersion)
    : await readOwnVersion(install, install.isOlderUnit)
  return { ...outcome, version }
}

/** It restarts no unit: without an answer, the unit still has its former database. */
async function loadDatabase({ url, user }: UnitAccess) {
  const reply = await sendUpdateCommand(url, user, SwUpgradeCmd.LOAD_VERIFIED_DATABASE)
  requireNoRefusal(reply, `The unit refused with return code ${reply.return_code}`)
}
