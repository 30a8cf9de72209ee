import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { describeFailure } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { fetchEdfVersions } from '@/unit/files/csvFiles'
import type { UnitRecord } from '@/unit/site/unitRecord'
import {
  combineEdfFileLists,
  combineHm60EdfFileLists,
  type EdfFileRow,
  readUserDirectory,
} from '@/unit/updates/edfFileLists'
import { readEdfPackage } from '@/unit/updates/edfPackage'
import { useSoftwarePackageUpload } from '../install/installHooks'
import { describeInstallFailure } from '../install/installTexts'
import { useSoftwareUpdate } from '../state/SoftwareUpdateProvider'

export interface EdfSource {
  unit: UnitRecord
  /** None for a unit without a valid address. */
  url: string | undefined
  file: File
}

/** With neither rows nor a failure, the unit is still loading. */
export interface EdfFiles {
  progress: number
  rows?: EdfFileRow[]
  /** A finished text. */
  failure?: string
}

/** A newer unit is given the whole package, and then lists that and its own files. */
export function useEdfPackageFiles({ url, file }: EdfSource): EdfFiles {
  const { t } = useTranslation()
  const { user } = useAuth()
  const upload = useSoftwarePackageUpload(url, user, file, false, false, true)
  const { rows, error } = useRows(upload.isCompleted, url, async (url) => {
    // One after the other, since the unit hands out both lists through one file.
    const update = await fetchEdfVersions(url, user, true)
    return combineEdfFileLists(await fetchEdfVersions(url, user, false), update)
  })

  const progress = upload.fileUploadProgress
  if (upload.isFailed) return { progress, failure: describeInstallFailure(upload, true, t) }
  return { progress, rows, failure: error ? describeFailure(error, t) : undefined }
}

/** For a G03 or G08 unit the package is opened here; the unit only lists its own files. */
export function useHm60EdfFiles({ unit, url, file }: EdfSource): EdfFiles {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { setHm60InstallFiles } = useSoftwareUpdate()
  const [isParsed, setParsed] = useState(false)
  const { rows, error } = useRows(true, url, async (url) => {
    const { records, parsedEdfFiles } = await readOnce(file)
    setHm60InstallFiles(records)
    setParsed(true)
    return combineHm60EdfFileLists(parsedEdfFiles, await readUserDirectory(url, user), unit)
  })

  const progress = isParsed ? 80 : 20
  if (!url) return { progress, failure: t('t4510') }
  if (!error) return { progress, rows }
  return { progress, failure: isParsed ? t('t3239') : 'File is not valid' }
}

function useRows(
  isDue: boolean,
  url: string | undefined,
  read: (url: string) => Promise<EdfFileRow[]>,
) {
  const [rows, setRows] = useState<EdfFileRow[]>()
  const { run, error } = useUserCommand(read, {
    failureNotice: false,
    onSuccess: (rows) => setRows(rows),
  })
  useEffect(() => {
    if (isDue && url) void run(url)
  }, [isDue, url, run])
  return { rows, error }
}

const openedPackages = new WeakMap<File, ReturnType<typeof readEdfPackage>>()

/** All units of a run share one unpacked copy. */
function readOnce(file: File) {
  const opened = openedPackages.get(file) ?? readEdfPackage(file)
  openedPackages.set(file, opened)
  return opened
}
