import type { Translate } from '@/lib/text'
import type { InstallReport, InstallStage } from '@/unit/updates/installReport'
import { DOWNGRADE_NOT_ALLOWED, ORBOS_UPDATE_NEEDED } from '@/unit/updates/updateCommands'
import { UpdateType } from '@/unit/updates/updateTypes'
import { isXmlError, translateXmlErrorCode } from '@/unit/wire/xmlError'

type KeysByStage = Partial<Record<InstallStage, string>>

const STAGE_KEYS: KeysByStage = {
  uploading: 't3010',
  securityChecking: 't3011',
  unzipping: 't3012',
  checking: 't3013',
  loadingQ47: 't3481',
  backingUp: 't3049',
  installing: 't3051',
  sendingFiles: 't613',
  installingFiles: 't613',
  removingBackup: 't3158',
  restarting: 't3069',
}

/** Where the kind of the update has a text of its own. */
const KEYS_BY_TYPE: Partial<Record<UpdateType, KeysByStage>> = {
  DPK: { installing: 't743' },
  ED3: { restarting: 't3237' },
  Q47: { restarting: 't743' },
}

const FAILURE_KEYS: KeysByStage = {
  uploading: 't3014',
  securityChecking: 't3015',
  unzipping: 't3016',
  checking: 't3017',
  loadingQ47: 't3480',
}

export const COMPLETED_KEYS: Record<UpdateType, string> = {
  [UpdateType.SPK]: 't3055',
  [UpdateType.LPK]: 't3055',
  [UpdateType.EPK]: 't721',
  [UpdateType.ED3]: 't3238',
  [UpdateType.DPK]: 't744',
  [UpdateType.Q47]: 't744',
}

export function stageKeyOf(stage: InstallStage, updateType: UpdateType): string | undefined {
  return KEYS_BY_TYPE[updateType]?.[stage] ?? STAGE_KEYS[stage]
}

const INSTALL_FAILED = 't3056'

/** The most exact text that there is: the unit's verdict, the error's own key, or the stage's. */
export function failureKeyOf({ stage, error }: Partial<InstallReport>): string {
  const message = error instanceof Error ? error.message : ''
  if (message === ORBOS_UPDATE_NEEDED) return 't3080'
  if (message === DOWNGRADE_NOT_ALLOWED) return 't3081'
  if (/^t\d+$/.test(message)) return message
  return (stage && FAILURE_KEYS[stage]) ?? INSTALL_FAILED
}

/** The reason alone does not tell in which state the unit was left. */
const FAILED_STEP_KEYS: KeysByStage = {
  backingUp: 't3049',
  rollingBack: 't4610',
  removingBackup: 't3158',
  restarting: 't3069',
}

/** Until the install `hasEnded`, its stage is the tidying up after the failure, not the failed one. */
export function describeInstallFailure(
  report: Partial<InstallReport>,
  hasEnded: boolean,
  t: Translate,
): string {
  const { stage, error } = report
  const key = failureKeyOf(report)
  if (key !== INSTALL_FAILED) {
    const reason = reasonOf(error, t)
    return reason ? `${t(key)} ${reason}` : t(key)
  }
  const stepKey = hasEnded && stage && FAILED_STEP_KEYS[stage]
  const step = stepKey ? ` (${t(stepKey)})` : ''
  return `${t(key)} ${String(error)}${step}`
}

/** What the unit itself says: that another upload is running, say, or that the file is too large. */
function reasonOf(error: unknown, t: Translate): string | undefined {
  const cause = error instanceof Error ? error.cause : undefined
  if (typeof cause === 'string') return cause
  return [error, cause].find(isXmlError)?.displayError(translateXmlErrorCode(t))
}
