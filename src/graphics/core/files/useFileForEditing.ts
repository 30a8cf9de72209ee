import { useEffect, useEffectEvent, useState } from 'react'
import { useLostSessionLogout } from '@/runtime/session/lostSession'
import { useUnit } from '@/runtime/site/UnitProvider'
import { LoadState } from '@/unit/site/unitsState'
import { isSessionLost } from '@/unit/wire/xmlError'

/**
 * Reads a unit's graphic file once for an id: a unit that rejoins the site loads the units again, and
 * must not undo the edits. Not through the request cache, since an editor changes what it gets.
 * Gives nothing until the read has ended, and no `content` after a failure.
 */
export function useFileForEditing<Content>(
  id: string,
  read: (isWanted: () => boolean) => Promise<Content | undefined>,
  onFailure?: (error: unknown) => void,
) {
  const { loadState } = useUnit()
  const logOut = useLostSessionLogout()
  const [outcome, setOutcome] = useState<{ id: string; content?: Content }>()
  if (outcome && outcome.id !== id) setOutcome(undefined)

  const attempt = useEffectEvent(async (isWanted: () => boolean) => {
    try {
      return await read(isWanted)
    } catch (error) {
      if (!isWanted()) return undefined
      if (isSessionLost(error)) logOut()
      else onFailure?.(error)
      return undefined
    }
  })

  const isDue = loadState === LoadState.DONE && !outcome
  useEffect(() => {
    if (!isDue) return
    let isWanted = true
    // Not at once: in development React runs an effect twice.
    queueMicrotask(async () => {
      const content = isWanted ? await attempt(() => isWanted) : undefined
      if (isWanted) setOutcome({ id, content })
    })
    return () => {
      isWanted = false
    }
  }, [isDue, id])

  return outcome?.id === id ? outcome : undefined
}
