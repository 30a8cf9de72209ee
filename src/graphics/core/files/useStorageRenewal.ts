import { useEffect, useEffectEvent, useState } from 'react'
import { pause } from '@/lib/pause'
import { renewViews } from '@/unit/graphics/storage/changeViews'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'

interface Renewal {
  viewId?: string
  /** How long the screen has to stay open first: a change that is made next waits for a read. */
  afterMs?: number
  /** Asked when the read's turn comes, which may be after a change. */
  isWanted?: () => boolean
  onRenewed: () => void
}

/**
 * For a screen that shows the views at once as this login knows them: reads behind it what others have
 * stored since, and again for each stored view that it opens. After a failure all stays as it is.
 */
export function useStorageRenewal(
  storage: ViewStorage | null,
  { viewId, afterMs, isWanted = () => true, onRenewed }: Renewal,
) {
  const isStillWanted = useEffectEvent(isWanted)
  const notice = useEffectEvent(onRenewed)
  // One that is opened while the screen waits for it has only just been read.
  const [known] = useState(storage)
  useEffect(() => {
    if (!storage || storage !== known || (viewId && !storage.getViewById(viewId))) return
    let isOpen = true
    async function renew(storage: ViewStorage) {
      if (afterMs) await pause(afterMs)
      await renewViews(storage, () => isOpen && isStillWanted())
    }
    renew(storage).then(
      () => isOpen && notice(),
      () => {},
    )
    return () => {
      isOpen = false
    }
  }, [storage, known, viewId, afterMs])
}
