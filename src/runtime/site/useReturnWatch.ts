import { useEffect, useEffectEvent } from 'react'
import { watchForReturn } from '@/unit/site/absentUnits'

/**
 * Calls `onReturn` whenever a unit at one of the addresses answers. They come as one text, parted by
 * blanks, so that an equal list does not begin the watch anew.
 */
export function useReturnWatch(urls: string | null | undefined, onReturn: () => void) {
  const notice = useEffectEvent(onReturn)
  useEffect(() => {
    if (!urls) return
    const stops = urls.split(' ').map((url) => watchForReturn(url, () => notice()))
    return () => {
      for (const stop of stops) stop()
    }
  }, [urls])
}
