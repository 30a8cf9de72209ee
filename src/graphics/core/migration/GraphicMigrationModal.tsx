/*
 * Shows the migration dialog and picks its body from the step held by the provider. The outer
 * component decides whether the dialog exists and what completing it means. The inner one reads
 * the step and the buttons from the context, so it has to be rendered below the provider. The
 * screens move the step on and publish their buttons through that same context.
 */
import type { ComponentType } from 'react'
import { useTranslation } from 'react-i18next'
import { useMatch, useNavigate } from 'react-router'
import { BusyDialog } from '@/runtime/modals/BusyDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { routes } from '@/runtime/routing/routes'
import { FileListScreen } from './FileListScreen'
import { GraphicMigrationProvider, useGraphicMigration } from './GraphicMigrationProvider'
import {
  DoneScreen,
  ErrorScreen,
  LoadingScreen,
  type ScreenProps,
  StartScreen,
  StoringScreen,
} from './screens'
import { toActionButtons } from './useDialogButtons'
import type { ModalContentState } from './useImportSteps'
import { ZipScreen } from './ZipScreen'

interface GraphicMigrationModalProps extends ModalProps, ScreenProps {
  onCompleted?: () => void
}

/**
 * The Record type demands an entry for each step, so a new step does not compile without its
 * screen. 'migration' and 'importComplete' share one component, which React therefore keeps
 * mounted, with its state, when the parsed result turns the first into the second.
 */
const SCREENS: Record<ModalContentState, ComponentType<ScreenProps>> = {
  initial: StartScreen,
  import: ZipScreen,
  loading: LoadingScreen,
  migration: FileListScreen,
  importComplete: FileListScreen,
  storage: StoringScreen,
  final: DoneScreen,
  error: ErrorScreen,
}

/** Brings plans of the older interface, and exported views, into the storage. */
export function GraphicMigrationModal(props: GraphicMigrationModalProps) {
  const { isOpen, onClose, storage, onCompleted } = props
  const { graphicViewer } = routes.pages
  const isInViewer = useMatch({ path: graphicViewer.home, end: false })
  const navigate = useNavigate()

  function complete() {
    onCompleted?.()
    const [firstView] = storage?.getViews() ?? []
    // Navigates only when the user is already somewhere below the viewer's home and a view exists;
    // otherwise the dialog just closes.
    if (isInViewer && firstView) void navigate(graphicViewer.show(firstView.id))
    onClose()
  }

  // Leaving the tree unmounts the provider, so the step, the parsed files and any error start
  // afresh at the next opening.
  if (!isOpen) return null
  return (
    <GraphicMigrationProvider cancelCallBack={onClose} completeCallBack={complete}>
      <MigrationDialog storage={storage} />
    </GraphicMigrationProvider>
  )
}

function MigrationDialog({ storage }: ScreenProps) {
  const { t } = useTranslation()
  const { modalContentState: state, buttonProps, cancelCallBack } = useGraphicMigration()
  const Screen = SCREENS[state]
  // During 'storage' and 'final' there is no dismiss handler: a running write is not to be left,
  // and the last step ends through the completing callback instead.
  return (
    <BusyDialog
      title={t('t3027')}
      testId="graphic-migration-modal"
      onDismiss={state === 'storage' || state === 'final' ? undefined : cancelCallBack}
      fillsPhone
      style={{ content: { width: 400 } }}
      styles={{ contentContainer: { minHeight: 180, maxHeight: ['none', 400] } }}
      actionButtons={toActionButtons(buttonProps)}
    >
      <Screen storage={storage} />
    </BusyDialog>
  )
}
