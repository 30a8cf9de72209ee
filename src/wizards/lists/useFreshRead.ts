import { useState } from 'react'
import { getCacheId } from '@/runtime/request-cache/cacheKey'
import { useForgetReads } from '@/runtime/request-cache/useForgetReads'
import { type PollOptions, usePoll } from '@/runtime/request-cache/usePoll'

let visits = 0

/**
 * A read that starts empty whenever its caller mounts or its key changes. What a wizard shows is sent
 * back to the unit, so an answer from an earlier visit must not show, even for a moment.
 */
export function useFreshRead<const Key extends readonly unknown[], Data>(
  key: Key | null | undefined | false,
  read: (key: Key, isBackground: boolean) => Promise<Data>,
  options?: PollOptions<Data>,
) {
  const id = getCacheId(key)
  const [visit, setVisit] = useState(() => ({ id, number: ++visits }))
  if (visit.id !== id) setVisit({ id, number: ++visits })

  const mark = `wizard read ${visit.number}`
  useForgetReads(mark)
  return usePoll(
    key ? ([mark, key] as const) : null,
    ([, key], isBackground) => read(key, isBackground),
    { skipsRetries: true, ...options },
  )
}
