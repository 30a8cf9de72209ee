import { createContext, type PropsWithChildren, use, useRef, useState } from 'react'
import type { OpenedZip } from '@/lib/readZip'
import type { LocalGraphic, LocalImportResult } from '@/unit/graphics/migration/localImport'
import type { ModalContentState } from './GraphicMigrationProvider'
import type { DialogButton } from './useDialogButtons'
import { useLocalVizImport } from './useLocalVizImport'

const OUTSIDE_PROVIDER = {
  modalContentState: 'initial' as ModalContentState,
  buttonProps: [] as DialogButton[],
  parsedProjFiles: [] as { vizFiles: LocalGraphic[] }[],
  showImportImages: [] as string[],
  fileList: [] as LocalGraphic[],
  importStatus: null as LocalImportResult | null,
  error: null as Error | null,
  isLoading: '',
  setModalContentState(_state: ModalContentState) {},
  setButtonProps(_buttons: DialogButton[]) {},
  setImportFile(_zip: OpenedZip) {},
  setFileList(_files: LocalGraphic[]) {},
  /** Leads to the error step, which shows the message as it is. */
  setError(_error: Error) {},
  okCallBack(_isConfirmed: boolean) {},
  cancelCallBack() {},
}

const GraphicLocalViewModalContext = createContext(OUTSIDE_PROVIDER)

/** The state of the dialog that imports local graphics onto the login unit. */
export function GraphicLocalViewModalProvider({
  children,
  cancelCallBack,
}: PropsWithChildren<{ cancelCallBack: () => void }>) {
  const service = useLocalVizImport()
  const [chosenState, setModalContentState] = useState<ModalContentState>('initial')
  const [buttonProps, setButtonProps] = useState<DialogButton[]>([])
  const [ownError, setError] = useState<Error | null>(null)
  const [fileList, showFileList] = useState<LocalGraphic[]>([])
  // A step sets the list and confirms it in one click.
  const latestFiles = useRef(fileList)
  const error = service.error ?? ownError
  const hasParsed = chosenState === 'loading' && service.parsedProjectFiles

  const value: typeof OUTSIDE_PROVIDER = {
    ...{ buttonProps, setButtonProps, setModalContentState, fileList, error, setError },
    modalContentState: error ? 'error' : hasParsed ? 'importComplete' : chosenState,
    parsedProjFiles: service.parsedProjectFiles ?? [],
    showImportImages: service.selectImportImages,
    importStatus: service.importStatus,
    isLoading: service.isLoading ?? '',
    cancelCallBack,
    setImportFile(zip) {
      setModalContentState('loading')
      void service.parseFile(zip)
    },
    setFileList(files) {
      latestFiles.current = files
      showFileList(files)
    },
    okCallBack(isConfirmed) {
      if (!isConfirmed) return
      setModalContentState('storage')
      void service.syncFilesToUnit(latestFiles.current)
    },
  }
  return <GraphicLocalViewModalContext value={value}>{children}</GraphicLocalViewModalContext>
}

export function useLocalViewModal() {
  return use(GraphicLocalViewModalContext)
}
