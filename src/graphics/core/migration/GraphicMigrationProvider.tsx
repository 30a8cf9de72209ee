import { createContext, type PropsWithChildren, use, useState } from 'react'
import type { OpenedZip } from '@/lib/readZip'
import { useKeepSessionAlive } from '@/runtime/session/keepAlive'
import type { ParsedProject } from '@/unit/graphics/migration/legacyViews'
import type { MigrationFile } from '@/unit/graphics/migration/storeViews'
import type { FileStatus } from '@/unit/graphics/migration/viewsFromUnit'
import type { ExportedView } from '@/unit/graphics/migration/viewsFromZip'
import { DISPLAY_OPTIONS, type DisplayOption } from './MigrationDisplayOptions'
import type { DialogButton } from './useDialogButtons'
import { type MigrationMethod, useFlpImport } from './useFlpImport'

export type ModalContentState =
  'initial' | 'import' | 'loading' | 'migration' | 'importComplete' | 'storage' | 'final' | 'error'

const OUTSIDE_PROVIDER = {
  modalContentState: 'initial' as ModalContentState,
  buttonProps: [] as DialogButton[],
  allFlpFiles: [] as { filename: string }[],
  isCheckingFlps: false,
  hasCheckFailed: false,
  parsedProjFiles: [] as ParsedProject[],
  parsedScadaFiles: [] as ExportedView[],
  parsedFileStatus: [] as FileStatus[],
  fileList: [] as MigrationFile[],
  displayParamList: [] as DisplayOption[],
  error: null as Error | null,
  isLoading: '',
  setModalContentState(_state: ModalContentState) {},
  setButtonProps(_buttons: DialogButton[]) {},
  setMigrationMethod(_method: MigrationMethod) {},
  setImportFile(_zip: OpenedZip) {},
  setFileList(_files: MigrationFile[]) {},
  setDisplayParamList(_options: DisplayOption[]) {},
  /** Leads to the error screen, which shows the message as it is. */
  setError(_error: Error) {},
  setMigrationComplete() {},
  okCallBack(_isConfirmed: boolean) {},
  cancelCallBack() {},
  completeCallBack() {},
}

const GraphicMigrationContext = createContext(OUTSIDE_PROVIDER)

interface ProviderProps extends PropsWithChildren {
  cancelCallBack: () => void
  completeCallBack: () => void
}

export function GraphicMigrationProvider({ children, ...callbacks }: ProviderProps) {
  const service = useFlpImport()
  const keepSessionAlive = useKeepSessionAlive()
  const [chosenState, setModalContentState] = useState<ModalContentState>('initial')
  const [buttonProps, setButtonProps] = useState<DialogButton[]>([])
  const [fileList, setFileList] = useState<MigrationFile[]>([])
  const [displayParamList, setDisplayParamList] = useState(DISPLAY_OPTIONS)
  const [ownError, setError] = useState<Error | null>(null)

  const { allFlpFiles, isCheckingFlps, hasCheckFailed } = service
  const error = service.error ?? ownError
  const isReading = chosenState === 'loading' || chosenState === 'migration'
  const hasParsed = isReading && (service.parsedProjectFiles ?? service.parsedScadaViewFiles)

  const value: typeof OUTSIDE_PROVIDER = {
    ...callbacks,
    ...{ allFlpFiles, isCheckingFlps, hasCheckFailed, error, setError, setModalContentState },
    ...{ buttonProps, setButtonProps, fileList, setFileList },
    ...{ displayParamList, setDisplayParamList },
    modalContentState: error ? 'error' : hasParsed ? 'importComplete' : chosenState,
    parsedProjFiles: service.parsedProjectFiles ?? [],
    parsedScadaFiles: service.parsedScadaViewFiles ?? [],
    parsedFileStatus: service.fetchProjFiles ?? [],
    isLoading: service.isLoading ?? '',
    setMigrationMethod: service.setMethod,
    setImportFile(zip) {
      setModalContentState('loading')
      void service.parseFile(zip)
      keepSessionAlive()
    },
    okCallBack(isConfirmed) {
      if (isConfirmed) setModalContentState('storage')
    },
    setMigrationComplete: () => setModalContentState('final'),
  }
  return <GraphicMigrationContext value={value}>{children}</GraphicMigrationContext>
}

export function useGraphicMigration() {
  return use(GraphicMigrationContext)
}
