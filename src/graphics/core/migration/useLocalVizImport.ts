/*
 * Reads graphics from an archive, prepares previews of them and writes a chosen selection to the
 * unit. Reading and writing share one runner, and so one error and one loading text. The outcome
 * of a write is kept apart in importStatus, because it can fail for some files and still return a
 * result.
 */
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { OpenedZip } from '@/lib/readZip'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import {
  type LocalGraphic,
  type LocalImportResult,
  readLocalGraphicsFromZip,
  toPreview,
  writeLocalGraphicsToUnit,
} from '@/unit/graphics/migration/localImport'
import { isNewerGeneration } from '@/unit/site/generations'
import { getInitialUnit } from '@/unit/site/storedUnits'
import type { MigrationMethod } from './useFlpImport'
import {
  PARSE_TIME_LIMIT_MS,
  SYNC_TIME_LIMIT_MS,
  toImportError,
  useImportWork,
} from './useImportWork'

/** Reads local graphics from a zip, and writes the chosen ones onto the login unit. */
export function useLocalVizImport() {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const isNewer = isNewerGeneration(useUnit().units)
  const { run, error, isLoading } = useImportWork()
  const [method, setMethod] = useState<MigrationMethod | null>(null)
  // A single-element tuple, null until an archive has been parsed; the graphics are in the first
  // element's vizFiles.
  const [parsedProjectFiles, setParsed] = useState<[{ vizFiles: LocalGraphic[] }] | null>(null)
  const [importStatus, setImportStatus] = useState<LocalImportResult | null>(null)
  // Builds the previews anew only when the parsed files or the unit's generation change, not on
  // each render. Before parsing the list is empty.
  const selectImportImages = useMemo(
    () => parsedProjectFiles?.[0].vizFiles.map((file) => toPreview(file, isNewer)) ?? [],
    [parsedProjectFiles, isNewer],
  )

  function parseFile(zip: OpenedZip, timeLimitMs = PARSE_TIME_LIMIT_MS) {
    return run({
      loadingText: 't113',
      timeLimitMs,
      operation: (site) => readLocalGraphicsFromZip(zip, site, getInitialUnit()),
      onDone: (vizFiles) => setParsed([{ vizFiles }]),
    })
  }

  // Passes no loadingText, so isLoading stays null during the write.
  function syncFilesToUnit(files: readonly LocalGraphic[]) {
    return run({
      timeLimitMs: SYNC_TIME_LIMIT_MS,
      // Its own failures stay keys, to be put into words together with the unit's.
      operation: ({ user }) =>
        writeLocalGraphicsToUnit(url, getInitialUnit(), user, files, (key) => key, isNewer),
      // A write that reports failure arrives here, not in `error`: its error is put into the
      // user's words, and the spread keeps the rest, such as failedFiles. A rejection or a passed
      // time limit goes to `error` instead and leaves importStatus as it was.
      onDone: (result) =>
        setImportStatus(
          result.succeeded ? result : { ...result, error: toImportError(result.error, t) },
        ),
    })
  }

  return {
    ...{ parsedProjectFiles, selectImportImages, importStatus, error, isLoading, method },
    ...{ parseFile, syncFilesToUnit, setMethod },
  }
}
