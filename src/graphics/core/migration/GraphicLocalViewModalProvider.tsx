/*
 * Joins the import service and the steps of its dialog into one context value. Screens set the
 * files to import and then confirm, which moves the dialog on and starts the transfer.
 */
import { createContext, type PropsWithChildren, use, useRef, useState } from 'react'
import type { LocalGraphic, LocalImportResult } from '@/unit/graphics/migration/localImport'
import { NO_IMPORT, useImportSteps } from './useImportSteps'
import { useLocalVizImport } from './useLocalVizImport'

/**
 * What `useLocalViewModal` gives without a provider above it: empty lists and a setter that does
 * nothing.
 */
const OUTSIDE_PROVIDER = {
  ...NO_IMPORT,
  parsedProjFiles: [] as { vizFiles: LocalGraphic[] }[],
  showImportImages: [] as string[],
  fileList: [] as LocalGraphic[],
  importStatus: null as LocalImportResult | null,
  setFileList(_files: LocalGraphic[]) {},
}

const GraphicLocalViewModalContext = createContext(OUTSIDE_PROVIDER)

/** The state of the dialog that imports local graphics onto the login unit. */
export function GraphicLocalViewModalProvider({
  children,
  cancelCallBack,
}: PropsWithChildren<{ cancelCallBack: () => void }>) {
  const service = useLocalVizImport()
  const steps = useImportSteps(service, Boolean(service.parsedProjectFiles))
  const [fileList, showFileList] = useState<LocalGraphic[]>([])
  // A step sets the list and confirms it in one click.
  const latestFiles = useRef(fileList)

  // The steps are spread first, so the callbacks below win over theirs.
  const value: typeof OUTSIDE_PROVIDER = {
    ...steps,
    ...{ fileList, cancelCallBack },
    parsedProjFiles: service.parsedProjectFiles ?? [],
    showImportImages: service.selectImportImages,
    importStatus: service.importStatus,
    setFileList(files) {
      latestFiles.current = files
      showFileList(files)
    },
    // The state from `setFileList` arrives only with the next render, so the files are taken from
    // the ref. The transfer is not awaited; `importStatus` comes from the service.
    okCallBack(isConfirmed) {
      if (!isConfirmed) return
      steps.setModalContentState('storage')
      void service.syncFilesToUnit(latestFiles.current)
    },
  }
  return <GraphicLocalViewModalContext value={value}>{children}</GraphicLocalViewModalContext>
}

export function useLocalViewModal() {
  return use(GraphicLocalViewModalContext)
}
