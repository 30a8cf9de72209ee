import { uploadDatabase } from '../files/database'
import { type EdfUploadRecord, uploadEdfFileChunks } from '../files/packageUpload'
import type { UnitRecord } from '../site/unitRecord'
import { bindToLogin } from '../wire/loginNumber'
import { TimeLimitError } from '../wire/timeLimit'
import { isSessionLost } from '../wire/xmlError'
import type { Reporter } from './installReport'
import { watchUnit } from './installWatch'
import type { RestartOutcome, UnitAccess } from './restartWatch'
import { forceReset } from './updateCommands'

interface OlderUnitInstall extends UnitAccess {
  timeout: number
}

/** Sends the chosen files of an EDF package to a G03 or G08 unit, which reads them as it starts. */
export async function installEdfPackage(
  install: OlderUnitInstall & { fileNames: readonly string[]; records: readonly EdfUploadRecord[] },
  report: Reporter,
): Promise<RestartOutcome> {
  const { url, user, fileNames, records } = install
  const isSameLogin = bindToLogin()
  const remainingNames = [...fileNames]
  let percent = 0
  let error: Error | undefined
  let isAllSent = false

  report({ stage: 'sendingFiles', percent })
  for (const record of firstOfEachName(records, fileNames)) {
    await uploadEdfFileChunks(
      record,
      url,
      user,
      remainingNames,
      fileNames.length,
      (sent) => (percent = sent),
      () => (isAllSent = true),
      (cause) => (error = new Error('t3240', { cause })),
    )
    report({ stage: 'sendingFiles', percent, error })
    if (isOutOfReach(error?.cause) || !isSameLogin()) break
  }
  if (!isAllSent) throw error ?? new Error('t3240')
  return resetAndWatch(install, { percent: 60, step: 2.5 }, report)
}

/** Replaces the database of a G08 unit. */
export async function importDatabase(
  install: OlderUnitInstall & { file: File; unit: UnitRecord },
  report: Reporter,
): Promise<RestartOutcome> {
  const { url, user, file, unit } = install
  let isAccepted = false

  report({ stage: 'uploading', percent: 0 })
  await uploadDatabase(file.name, '', file.size, file, user, url, unit, (percent) => {
    isAccepted = true
    report({ stage: 'uploading', percent })
  }).catch(({ cause }: Error) => Promise.reject(new Error('t745', { cause })))
  if (!isAccepted) throw new Error('t745')
  return resetAndWatch(install, { percent: 50, step: 5 }, report)
}

const EXTRA_PROBE_DELAY_MS = 10_000

/** The unit tells nothing while it starts, so the bar creeps on by `step` with every probe. */
function resetAndWatch(
  { url, user, timeout }: OlderUnitInstall,
  { percent, step }: { percent: number; step: number },
  report: Reporter,
) {
  report({ stage: 'restarting', percent })
  return watchUnit({
    url,
    user,
    timeout,
    send: () => forceReset(url, user),
    isRepeatable: true,
    extraDelay: EXTRA_PROBE_DELAY_MS,
    onDown: () => {
      percent = Math.min(percent + step, 100)
      report({ stage: 'restarting', percent })
    },
  })
}

/** Each further file would wait out its own time limit, and keep the wizard locked for hours. */
function isOutOfReach(failure: unknown) {
  // A fetch that gets no connection fails with a TypeError.
  return isSessionLost(failure) || failure instanceof TimeLimitError || failure instanceof TypeError
}

/** An archive can hold the same name in two folders. */
function firstOfEachName(records: readonly EdfUploadRecord[], names: readonly string[]) {
  const wanted = new Set(names)
  return records.filter(({ name }) => wanted.delete(name))
}
