/*
 * Joins the reading of plans, the steps of the dialog and the user's choices into one context
 * value. The reading service supplies the parsed files, and their presence lets the step hook move
 * on to the list of files. The screens write the chosen files and display options back here, and
 * the storing step later takes both from the same value.
 */
import { createContext, type PropsWithChildren, use, useState } from 'react'
import { useKeepSessionAlive } from '@/runtime/session/keepAlive'
import type { ParsedProject } from '@/unit/graphics/migration/legacyViews'
import type { MigrationFile } from '@/unit/graphics/migration/storeViews'
import type { FileStatus } from '@/unit/graphics/migration/viewsFromUnit'
import type { ExportedView } from '@/unit/graphics/migration/viewsFromZip'
import { DISPLAY_OPTIONS, type DisplayOption } from './MigrationDisplayOptions'
import { type MigrationMethod, useFlpImport } from './useFlpImport'
import { NO_IMPORT, useImportSteps } from './useImportSteps'

/**
 * Serves as the context's default and as the type of its value. Outside a provider the lists are
 * empty and the setters do nothing, so a reader of the context does not have to handle null.
 */
const OUTSIDE_PROVIDER = {
  ...NO_IMPORT,
  allFlpFiles: [] as { filename: string }[],
  isCheckingFlps: false,
  hasCheckFailed: false,
  parsedProjFiles: [] as ParsedProject[],
  parsedScadaFiles: [] as ExportedView[],
  parsedFileStatus: [] as FileStatus[],
  fileList: [] as MigrationFile[],
  displayParamList: [] as DisplayOption[],
  setMigrationMethod(_method: MigrationMethod) {},
  setFileList(_files: MigrationFile[]) {},
  setDisplayParamList(_options: DisplayOption[]) {},
  setMigrationComplete() {},
  completeCallBack() {},
}

const GraphicMigrationContext = createContext(OUTSIDE_PROVIDER)

interface ProviderProps extends PropsWithChildren {
  cancelCallBack: () => void
  completeCallBack: () => void
}

export function GraphicMigrationProvider({ children, ...callbacks }: ProviderProps) {
  const service = useFlpImport()
  const { allFlpFiles, isCheckingFlps, hasCheckFailed } = service
  const { parsedProjectFiles, parsedScadaViewFiles } = service
  // Null means not read yet, while an empty array is truthy: an import that found nothing still
  // counts as parsed and leaves 'loading'. Reading from the unit fills only the projects, so
  // either result is enough.
  const steps = useImportSteps(service, Boolean(parsedProjectFiles ?? parsedScadaViewFiles))
  const keepSessionAlive = useKeepSessionAlive()
  const [fileList, setFileList] = useState<MigrationFile[]>([])
  const [displayParamList, setDisplayParamList] = useState(DISPLAY_OPTIONS)

  // The order of the spreads matters: the members written out below come last, and so this
  // setImportFile replaces the one in steps.
  const value: typeof OUTSIDE_PROVIDER = {
    ...callbacks,
    ...steps,
    ...{ allFlpFiles, isCheckingFlps, hasCheckFailed, fileList, setFileList },
    ...{ displayParamList, setDisplayParamList },
    parsedProjFiles: parsedProjectFiles ?? [],
    parsedScadaFiles: parsedScadaViewFiles ?? [],
    parsedFileStatus: service.fetchProjFiles ?? [],
    setMigrationMethod: service.setMethod,
    setImportFile(zip) {
      steps.setImportFile(zip)
      keepSessionAlive()
    },
    // Confirming only changes the step. The writing itself begins when StoringScreen mounts, so
    // the file list has to be set by then. A refusal leaves the dialog where it is.
    okCallBack(isConfirmed) {
      if (isConfirmed) steps.setModalContentState('storage')
    },
    setMigrationComplete: () => steps.setModalContentState('final'),
  }
  return <GraphicMigrationContext value={value}>{children}</GraphicMigrationContext>
}

export function useGraphicMigration() {
  return use(GraphicMigrationContext)
}
