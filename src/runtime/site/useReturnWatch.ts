import { useEffect, useEffectEvent } from 'react'
import { watchForReturn } from '@/unit/site/absentUnits'
import { useSteady } from '../hooks/useSteady'

/** Calls `onReturn` whenever a unit at one of the addresses answers. */
export function useReturnWatch(urls: readonly string[], onReturn: () => void) {
  const watched = useSteady(urls)
  const notice = useEffectEvent(onReturn)
  useEffect(() => {
    const stops = watched.map((url) => watchForReturn(url, () => notice()))
    return () => {
      for (const stop of stops) stop()
    }
  }, [watched])
}
