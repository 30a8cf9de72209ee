import { useEffect, useEffectEvent, useState } from 'react'
import { renewViews } from '@/unit/graphics/storage/changeViews'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'

/**
 * For a screen that shows the views at once as this login knows them: reads behind it what others have
 * stored since, and again for each stored view that it opens. After a failure all stays as it is.
 */
export function useStorageRenewal(
  storage: ViewStorage | null,
  onRenewed: () => void,
  viewId?: string,
) {
  const notice = useEffectEvent(onRenewed)
  // One that is opened while the screen waits for it has only just been read.
  const [known] = useState(storage)
  useEffect(() => {
    if (!storage || storage !== known || (viewId && !storage.getViewById(viewId))) return
    let isWanted = true
    renewViews(storage, () => isWanted).then(
      () => isWanted && notice(),
      () => {},
    )
    return () => {
      isWanted = false
    }
  }, [storage, known, viewId])
}
