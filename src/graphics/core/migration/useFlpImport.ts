/*
 * Reads plans from an archive or from the unit and keeps the results in state for the provider.
 * Both ways go through one runner, which supplies the time limit, the loading text and the error.
 * The listing of the unit's files is polled separately, and reading from the unit starts from that
 * list. An archive can yield projects and records, the unit only projects.
 */
import { useState } from 'react'
import type { OpenedZip } from '@/lib/readZip'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { findFlpFiles } from '@/unit/graphics/migration/legacyFiles'
import type { ParsedProject } from '@/unit/graphics/migration/legacyViews'
import { type FileStatus, readViewsFromUnit } from '@/unit/graphics/migration/viewsFromUnit'
import { type ExportedView, readViewsFromZip } from '@/unit/graphics/migration/viewsFromZip'
import { isUnitGeneration, UnitGeneration } from '@/unit/site/generations'
import { wrapFailure } from '@/unit/wire/xmlError'
import { PARSE_TIME_LIMIT_MS, SYNC_TIME_LIMIT_MS, useImportWork } from './useImportWork'

export type MigrationMethod = 'file' | 'sync'

/** Reads the plans of the older interface, from a zip or from the unit. It stores nothing. */
export function useFlpImport(olderUnitDelayMs = 4000) {
  const isOldest = isUnitGeneration(useUnit().units, [UnitGeneration.G03])
  const listing = useFlpListing()
  const { run, error, isLoading } = useImportWork()
  // The units count only at the first render; if they change later, the method keeps its value.
  const [method, keepMethod] = useState<MigrationMethod | null>(isOldest ? 'file' : null)
  // Null stands for not read, an empty array for read without a find. The provider tells the steps
  // apart by this, so do not begin with an empty array.
  const [parsedProjectFiles, setProjects] = useState<ParsedProject[] | null>(null)
  const [parsedScadaViewFiles, setRecords] = useState<ExportedView[] | null>(null)
  const [fetchProjFiles, onStatus] = useState<FileStatus[] | null>(null)

  function parseFile(zip: OpenedZip, timeLimitMs = PARSE_TIME_LIMIT_MS) {
    return run({
      loadingText: 't113',
      timeLimitMs,
      // The signal is not handed on here: after the time limit the parsing is not told to stop,
      // but its result is dropped.
      operation: (site) => readViewsFromZip(zip, site),
      onDone({ projects, records }) {
        setProjects(projects)
        setRecords(records)
      },
    })
  }

  function syncFromUnit(timeLimitMs = SYNC_TIME_LIMIT_MS) {
    // Takes the listing as it was at the last render. StartScreen keeps its button disabled while
    // that listing is being checked.
    const { allFlpFiles } = listing
    return run({
      loadingText: 't3033',
      timeLimitMs,
      // The signal tells the reader when the limit has passed or the dialog has gone, and onStatus
      // reports progress for each file meanwhile.
      operation: (site, signal) =>
        readViewsFromUnit(site, { allFlpFiles, olderUnitDelayMs, onStatus, signal }),
      onDone: setProjects,
    })
  }

  // Choosing 'sync' starts reading at once, whereas 'file' is only noted until parseFile gets an
  // archive.
  function setMethod(chosen: MigrationMethod) {
    keepMethod(chosen)
    if (chosen === 'sync') void syncFromUnit()
  }

  return {
    ...listing,
    ...{ parsedProjectFiles, parsedScadaViewFiles, fetchProjFiles, error, isLoading, method },
    ...{ parseFile, syncFromUnit, setMethod },
  }
}

function useFlpListing() {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { data, error, isRefreshing } = usePoll(user && [url, user, 'html'], ([url, user]) =>
    findFlpFiles(url, user).catch((cause: unknown) => {
      console.warn('Error fetching viz files:', cause)
      // Not as the unit's refusal, which would raise a notice: the user may have come with a zip.
      throw wrapFailure(cause)
    }),
  )
  // An error hides files from an earlier successful poll, so the list and hasCheckFailed never
  // contradict each other. A refresh counts as checking even when a list is already known.
  return {
    allFlpFiles: (!error && data) || [],
    isCheckingFlps: isRefreshing || (!data && !error),
    hasCheckFailed: Boolean(error),
  }
}
