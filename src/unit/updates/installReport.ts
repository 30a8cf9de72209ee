export type InstallStage =
  // A package on its way into the unit.
  | 'uploading'
  | 'securityChecking'
  | 'unzipping'
  | 'checking'
  | 'loadingQ47'
  // Software, or a database of a newer unit.
  | 'backingUp'
  | 'installing'
  // Device files, or a database of an older unit.
  | 'sendingFiles'
  | 'installingFiles'
  | 'rollingBack'
  | 'removingBackup'
  | 'restarting'

/** Where an install stands. One that fails stays at the stage that failed. */
export interface InstallReport {
  stage: InstallStage
  /** From 0 to 100. */
  percent: number
  /** The install has failed, but is not over: it still tidies up, or sends the other files. */
  error?: unknown
}

export type Reporter = (report: InstallReport) => void
