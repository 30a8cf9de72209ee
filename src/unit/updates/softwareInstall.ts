import { withoutRenewal } from '../site/sessionRenewal'
import { SwUpgradeCmd } from '../wire/vocabulary'
import type { Reporter } from './installReport'
import { prepareSoftwarePackage } from './preparePackage'
import { failOnRefusal } from './refusal'
import { type RestartOutcome, type UnitAccess, watchUnit } from './restartWatch'
import { sendSwUpgradeCmdStrict, sendUpdateCommand } from './updateCommands'
import { getUpdateTypeSettings, UpdateType } from './updateTypes'

export interface SoftwareInstall extends UnitAccess {
  /** `SPK`, `LPK` or `DPK`. */
  updateType: UpdateType
  file: Blob
  backUpFiles: boolean
  isQ47ToHM60A?: boolean
}

const WATCH_LIMIT_MS = 1_200_000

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

  if (backUpFiles) {
    report({ stage: 'backingUp', percent })
    await sendSwUpgradeCmdStrict(url, user, backUpFilesCmd)
  }

  report({ stage: 'installing', percent })
  // The unit may restart before it has answered.
  return withoutRenewal(url, async () => {
    // The conversion has loaded that database already.
    if (!isQ47ToHM60A) await failOnRefusal(sendUpdateCommand(url, user, loadSoftwareCmd))
    const watch = { url, user, timeout: WATCH_LIMIT_MS }
    if (!isDBUpdateFlow) return watchUnit(watch)

    // The new database may have ended the session.
    const restart = failOnRefusal(sendUpdateCommand(url, user, SwUpgradeCmd.RESTART_APP), {
      ignoresLostSession: true,
    })
    return watchUnit({ ...watch, restart, firstDelay: DATABASE_RESTART_DELAY_MS })
  })
}
