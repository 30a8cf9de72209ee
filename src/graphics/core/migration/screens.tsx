// The short screens of the migration dialog.
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { CircularProgressCheck } from '@/design/components/progress/CircularProgressCheck'
import { Button } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { Div, P } from '@/design/foundation/styling/primitives'
import { Heading4 } from '@/design/foundation/text/Headings'
import { describeFailure } from '@/runtime/hooks/useNotices'
import { BUTTON_SPINNER } from '@/runtime/modals/ActionDialog'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { storeMigratedViews } from '@/unit/graphics/migration/storeViews'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { useGraphicMigration } from './GraphicMigrationProvider'
import { toDisplayFlags } from './MigrationDisplayOptions'
import { type DialogButton, useDialogButtons } from './useDialogButtons'

export interface ScreenProps {
  storage: ViewStorage | null
}

/**
 * Offers the two sources, an archive or the unit itself. The second button waits until the listing
 * is complete and stays disabled if it holds no files.
 */
export function StartScreen() {
  const { t } = useTranslation()
  const migration = useGraphicMigration()
  const { isCheckingFlps, hasCheckFailed, setMigrationMethod, setModalContentState } = migration
  // A failed check also leaves the list empty, so this is true then too; hasCheckFailed merely
  // selects which message explains it.
  const hasNone = !isCheckingFlps && migration.allFlpFiles.length === 0
  useDialogButtons(migration.setButtonProps, [useCancelButton()])

  // Reads nothing yet: parsing begins once an archive has been handed to setImportFile.
  function chooseFile() {
    setMigrationMethod('file')
    setModalContentState('import')
  }

  // Setting the method to 'sync' already starts the reading. The step 'migration' shows the file
  // list meanwhile, and becomes 'importComplete' as soon as there is a result.
  function readUnit() {
    setMigrationMethod('sync')
    setModalContentState('migration')
  }

  const message = hasNone && t(hasCheckFailed ? 't4831' : 't3294')
  return (
    <>
      <P mt={0}>{t('t3030')}</P>
      <Button variant="primary" block height={44} mb="12px" onClick={chooseFile}>
        {t('t3027')}
      </Button>
      <Button
        variant="primary"
        block
        height={44}
        py={0}
        disabled={isCheckingFlps || hasNone}
        frontComponent={isCheckingFlps && BUTTON_SPINNER}
        onClick={readUnit}
      >
        {t('t3032')}
      </Button>
      {message && (
        <P role="status" mb={0} textAlign="center">
          {message}
        </P>
      )}
    </>
  )
}

export function LoadingScreen() {
  const { t } = useTranslation()
  return <Waiting text={t('t113')} />
}

/**
 * Mounting this screen is what stores the views; there is no further button. Cancel is shown but
 * disabled until the step changes.
 */
export function StoringScreen({ storage }: ScreenProps) {
  const { t } = useTranslation()
  const migration = useGraphicMigration()
  useDialogButtons(migration.setButtonProps, [{ ...useCancelButton(), disabled: true }])
  useLeaveGuard('hold')

  async function store() {
    // Throwing sends a missing storage down the same path as a failed write, to the error step,
    // instead of reporting success.
    if (!storage) throw new Error('There is no storage')
    const options = { display: toDisplayFlags(migration.displayParamList), copyMark: t('t486') }
    await storeMigratedViews(storage, migration.fileList, options)
  }

  const { run } = useUserCommand(store, {
    failureNotice: false,
    onSuccess: migration.setMigrationComplete,
    // An error takes precedence over the chosen step in useImportSteps, so setting it is enough to
    // replace this screen with ErrorScreen. The original failure stays attached as the cause.
    onFailure(cause) {
      const reason = describeFailure(cause, t)
      migration.setError(new Error(`${t('t4832')} ${reason}`, { cause }))
    },
  })
  // Relies on `run` keeping its identity between renders, since a new one would trigger the effect
  // again, and on it not starting a second write when strict mode repeats the effect.
  useEffect(() => void run(), [run])

  return <Waiting text={t('t3034')} />
}

/**
 * Its button calls completeCallBack, not cancelCallBack, so that the modal can tell its caller and
 * open the first view before closing.
 */
export function DoneScreen() {
  const { t } = useTranslation()
  const { setButtonProps, completeCallBack: onClick } = useGraphicMigration()
  useDialogButtons(setButtonProps, [{ text: t('t430'), variant: 'primary', onClick }])
  return (
    <Div role="status" textAlign="center">
      <CircularProgressCheck isDone />
      <Heading4 mt="12px">{t('t3092')}</Heading4>
    </Div>
  )
}

/**
 * Offers no way back to an earlier step, only out of the dialog. The variant has to follow the
 * spread, which would otherwise set it back to 'secondary'.
 */
export function ErrorScreen() {
  const { setButtonProps, error } = useGraphicMigration()
  useDialogButtons(setButtonProps, [{ ...useCancelButton(), variant: 'primary' }])
  return <Alert type="error" message={error?.message} />
}

export function Waiting({ text }: { text?: string }) {
  return (
    <Div role="status" pt="40px" textAlign="center">
      <Spinner />
      {text && <P>{text}</P>}
    </Div>
  )
}

/**
 * A hook, though it returns plain data: call it unconditionally during rendering, as the screens
 * do inside their button lists. Callers spread the result to change single properties.
 */
export function useCancelButton(): DialogButton {
  const { t } = useTranslation()
  return { text: t('t45'), variant: 'secondary', onClick: useGraphicMigration().cancelCallBack }
}
