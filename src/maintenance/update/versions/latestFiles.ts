import { useEffect, useEffectEvent, useState } from 'react'
import { usePoll } from '@/runtime/request-cache/usePoll'
import {
  downloadPackage,
  fetchLatestEdfPackage,
  fetchLatestPackage,
  type LatestPackage,
} from '@/unit/updates/packageDownload'
import { UpdateType } from '@/unit/updates/updateTypes'
import { useSoftwareUpdate } from '../state/SoftwareUpdateProvider'

/** The steps of a wizard show the same panels, one after another. */
const LISTING_FRESH_FOR_MS = 600_000

/** The version of the newest EDF package for G08 units. All panels share one read of the listing. */
export function useLatestEdfFile(enabled: boolean, folderUrl: string | undefined) {
  const key = enabled && !!folderUrl && (['EDF listing', folderUrl] as const)
  const { data, error } = usePoll(key, ([, url]) => fetchLatestEdfPackage(url), {
    skipsRetries: true,
    freshForMs: LISTING_FRESH_FOR_MS,
  })
  return {
    latestFileVersion: error ? undefined : data?.version,
    pending: Boolean(key) && !data && !error,
  }
}

interface Download extends Partial<LatestPackage> {
  progress: number
  error?: unknown
}

/** Downloads the newest package of the wizard's kind and hands it to the wizard. Ends with its step. */
export function useLatestSoftwareFile() {
  const { updateType, latestFileUrl, filesFolder, file, setFile } = useSoftwareUpdate()
  const [download, setDownload] = useState<Download>({ progress: 0 })

  function findLatest() {
    if (filesFolder && updateType === UpdateType.ED3) return fetchLatestEdfPackage(filesFolder)
    if (filesFolder && latestFileUrl)
      return fetchLatestPackage(latestFileUrl, filesFolder, updateType)
    throw new Error('No update server is set')
  }

  const run = useEffectEvent(async (signal: AbortSignal) => {
    const latest = await findLatest()
    signal.throwIfAborted()
    const onProgress = (progress: number) =>
      setDownload((before) =>
        before.fileName && before.progress === progress ? before : { ...latest, progress },
      )
    onProgress(0)
    if (file?.name === latest.fileName) return
    const isSizeOptional = updateType === UpdateType.ED3
    setFile(await downloadPackage(latest, { signal, onProgress, isSizeOptional }))
  })

  useEffect(() => {
    const controller = new AbortController()
    run(controller.signal).catch((error: unknown) => {
      if (!controller.signal.aborted) setDownload((before) => ({ ...before, error }))
    })
    return () => controller.abort()
  }, [])

  const value = file?.name === download.fileName ? file : undefined
  return { ...download, value }
}
