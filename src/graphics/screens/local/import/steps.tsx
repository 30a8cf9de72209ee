// The short steps of the import.
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { P } from '@/design/foundation/styling/primitives'
import { getInitialUnit } from '@/unit/site/storedUnits'
import { useLocalViewModal } from '../../../core/migration/GraphicLocalViewModalProvider'
import { Waiting } from '../../../core/migration/screens'
import { useDialogButtons } from '../../../core/migration/useDialogButtons'
import { ZipPicker } from '../../../core/migration/ZipPicker'
import { findArchiveRefusal, renameForUnit } from './archive'

/**
 * What the dialog hands to whichever step is showing; each step picks out what it uses.
 */
export interface StepProps {
  /** How many local graphics the unit held when the dialog opened. */
  takenPlaces: number
  securityEnforcementLevel?: string
  isHM60A: boolean
  /**
   * The dialog's own close, not the provider's cancelCallBack: calling that directly would skip
   * onUnitChanged.
   */
  close: () => void
}

/**
 * Leaves this step by setting the state to 'import', which makes the dialog look up the file step
 * in its table.
 */
export function LocalImportIntro({ close }: StepProps) {
  const { t } = useTranslation()
  const { setButtonProps, setModalContentState } = useLocalViewModal()
  useDialogButtons(setButtonProps, [{ text: t('t45'), variant: 'secondary', onClick: close }])
  return (
    <>
      <P mt={0}>{t('t3030')}</P>
      <Button variant="primary" block height={44} onClick={() => setModalContentState('import')}>
        {t('t3027')}
      </Button>
    </>
  )
}

/**
 * The refusal is judged on the archive as it was picked; what goes to the provider has been
 * renamed. For unit_addr "0" an entry "u1_a.vz2" arrives there as "u0_a.vz2", while .viz entries
 * keep their names.
 */
export function LocalImportFileStep({ isHM60A }: StepProps) {
  const { setButtonProps, setImportFile } = useLocalViewModal()
  return (
    <ZipPicker
      setButtonProps={setButtonProps}
      findRefusal={(zip) => findArchiveRefusal(zip, isHM60A)}
      onImport={(zip) => setImportFile(renameForUnit(zip, getInitialUnit()?.unit_addr))}
    />
  )
}

/**
 * Registers no buttons and takes no close: the dialog's header can still close it, since only the
 * storage state blocks that.
 */
export function LocalImportLoading() {
  const { t } = useTranslation()
  return <Waiting text={t('t3034')} />
}

/**
 * Serves failures before, during and after the writes, so importStatus may still be undefined
 * here.
 */
export function LocalImportError({ close }: StepProps) {
  const { t } = useTranslation()
  const { setButtonProps, error, importStatus, fileList } = useLocalViewModal()
  useDialogButtons(setButtonProps, [{ text: t('t45'), variant: 'primary', onClick: close }])
  // With 5 files chosen and 2 failed, 2 < 5 means that some did reach the unit. If all 5 failed
  // the hint is left out. The strict comparison with false also leaves it out when no write was
  // tried, or when the writes succeeded and the restart failed.
  const wroteSome =
    importStatus?.succeeded === false && importStatus.failedFiles.length < fileList.length
  return (
    <>
      <Alert type="error" message={error?.message} />
      <FailedFiles />
      {wroteSome && <P mb={0}>{t('t4971')}</P>}
    </>
  )
}

/**
 * Shared by the storage and the error step. Without a status, or without failed files, it renders
 * nothing.
 */
export function FailedFiles() {
  const { t } = useTranslation()
  const names = useLocalViewModal().importStatus?.failedFiles ?? []
  if (names.length === 0) return null
  // "html/hall.viz" is shown as "hall.viz". Given a string, replace removes the first occurrence
  // only.
  const files = names.map((name) => name.replace('html/', '')).join(', ')
  return <Alert type="warning" message={t('t4970', { files })} styles={BREAKS_NAMES} />
}

/**
 * File names may have no spaces to break at, so a line may break anywhere inside them.
 */
const BREAKS_NAMES = { root: { wordWrap: 'anywhere' } } as const
