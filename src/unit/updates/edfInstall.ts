import { SwUpgradeCmd } from '../wire/vocabulary'
import type { Reporter } from './installReport'
import { watchUnit } from './installWatch'
import type { RestartOutcome, UnitAccess } from './restartWatch'
import {
  installEdfFilesFromList,
  removeEdfBackups,
  removeEdfRollback,
  sendEdfCommand,
} from './updateCommands'

export interface EdfFilesUpdate extends UnitAccess {
  fileNames: readonly string[]
  timeout: number
}

/**
 * Installs device files of the package that the unit has unpacked. A failed install is reported at
 * once, then rolled back, and the unit is restarted all the same: only then does this fail.
 */
export async function updateEdfFiles(
  { url, user, fileNames, timeout }: EdfFilesUpdate,
  report: Reporter,
): Promise<RestartOutcome> {
  let error: unknown
  report({ stage: 'installingFiles', percent: 0 })
  try {
    await installEdfFilesFromList(fileNames, url, user)
  } catch (failure) {
    error = failure
    report({ stage: 'rollingBack', percent: 0, error })
    // Without the rollback, the backup is the only sound set of files that the unit has.
    await removeEdfRollback(url, user).catch(() => Promise.reject(failure))
  }

  report({ stage: 'removingBackup', percent: 33, error })
  await removeEdfBackups(url, user)

  report({ stage: 'restarting', percent: 66, error })
  const send = () => sendEdfCommand(url, user, SwUpgradeCmd.RESTART_APP)
  const outcome = await watchUnit({ url, user, timeout, send, isRepeatable: true })
  if (!error) return outcome

  // The tidying up went well: what failed was the install.
  report({ stage: 'installingFiles', percent: 66, error })
  throw error
}
