import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import useSWR, { type KeyedMutator, useSWRConfig } from 'swr'
import { getCacheId, toCacheKey } from './cacheKey'

export interface PollOptions<Data = unknown> {
  /** The pause after each answer or failure. Without one it reads until it has an answer. */
  intervalMs?: number
  pollsWhenHidden?: boolean
  readsOnFocus?: boolean
  /** The first read waits for its turn: the caller has an answer from elsewhere. */
  skipsFirstRead?: boolean
  /** A cached answer as young as this, with no failure since, saves the first read. */
  freshForMs?: number
  /** A single read is left to the user: neither a failure nor the network's return repeats it. */
  skipsRetries?: boolean
  /** After a change of key, `data` is the former key's until the new one has any. */
  keepsPreviousData?: boolean
  /** For every answer to a read that this caller sent, also an equal one. */
  onAnswer?: (data: Data) => void
}

export interface Poll<Data> {
  /** The last good answer. It keeps its identity while the answers are equal. */
  data: Data | undefined
  /** Why the last read failed; gone with the next good one. */
  error: unknown
  /** When `data` was read. Only a component that looks at this is drawn again by an equal answer. */
  readonly readAt: number | undefined
  /** During `refresh`, and while what is left from before this screen or key is read again. */
  isRefreshing: boolean
  /** Reads now, as the user's activity. Never fails: a failure goes to `error`. */
  refresh: () => Promise<void>
  /** Changes the cached answer, for example after a write. `readAt` stays. */
  mutate: KeyedMutator<Data>
}

/**
 * Reads at once, also when an answer is cached, and then at every turn, through errors too. The key
 * holds all that the read depends on; without one nothing is read. A unit in it may change all but its
 * address and URL without a new read: the next turn takes the latest record. The fetcher hands
 * `isBackground` on to its commands (`pollMark`), so that a screen left open lets the session end.
 */
export function usePoll<const Key extends readonly unknown[], Data>(
  key: Key | null | undefined | false,
  fetcher: (key: Key, isBackground: boolean) => Promise<Data>,
  options: PollOptions<Data> = {},
): Poll<Data> {
  const { intervalMs = 0, skipsFirstRead = false } = options
  const isBackground = intervalMs > 0
  const id = getCacheId(key)
  const { cache, mutate: mutateEntry } = useSWRConfig()

  // An entry of its own: within the answer, the time would make every answer a changed one.
  const stamp = useSWR<number>(id && stampKey(id), null)
  const { data, error, mutate } = useSWR<Data, unknown>(
    toCacheKey(key),
    // Not what the cache hands over, which holds no whole unit records.
    () => track(id, fetcher(key as Key, markOfThisRead ?? isBackground)),
    {
      refreshInterval: intervalMs,
      refreshWhenHidden: options.pollsWhenHidden ?? false,
      // A pulled cable has to show as a failed poll, not as values that have stopped changing.
      refreshWhenOffline: true,
      revalidateOnFocus: options.readsOnFocus ?? false,
      // A single read may start work in the unit, and its failure would hide what is shown.
      revalidateOnReconnect: isBackground || !options.skipsRetries,
      revalidateOnMount: skipsFirstRead ? false : undefined,
      revalidateIfStale: false,
      keepPreviousData: options.keepsPreviousData ?? false,
      shouldRetryOnError: !intervalMs && !options.skipsRetries,
      dedupingInterval: 0,
      onSuccess(answer) {
        // Fails only when the cache itself is gone.
        mutateEntry(stampKey(id), Date.now(), { revalidate: false }).catch(() => {})
        options.onAnswer?.(answer)
      },
    },
  )

  const hasOldOutcome = data !== undefined || error !== undefined
  const opening = { id, isRefreshing: Boolean(id) && hasOldOutcome && !skipsFirstRead }
  const [visit, setVisit] = useState(opening)
  if (visit.id !== id) setVisit(opening)

  const lastAwaited = useRef<Promise<unknown>>(undefined)
  const endRefreshAfter = useCallback(async (read: Promise<unknown>) => {
    lastAwaited.current = read
    await read.catch(() => {})
    if (lastAwaited.current !== read) return
    setVisit((visit) => (visit.isRefreshing ? { ...visit, isRefreshing: false } : visit))
  }, [])

  const refresh = useCallback(() => {
    setVisit((visit) => ({ ...visit, isRefreshing: true }))
    return endRefreshAfter(readMarked(mutate, false))
  }, [mutate, endRefreshAfter])

  const joinOrRead = useEffectEvent(
    () => (cache.get(id)?.isValidating && latestReads.get(id)) || readMarked(mutate, isBackground),
  )
  const readUnlessFresh = useEffectEvent(async () => {
    const age = Date.now() - cache.get(stampKey(id))?.data
    const isFresh = age >= 0 && age < (options.freshForMs ?? 0) && !cache.get(id)?.error
    if (!isFresh) await joinOrRead()
  })
  useEffect(() => {
    if (id && !skipsFirstRead) void endRefreshAfter(readUnlessFresh())
  }, [id, skipsFirstRead, endRefreshAfter])

  // The cache suspends its interval while an entry holds an error, and its own retries soon lie many
  // minutes apart: a unit that is back would go unnoticed.
  const isFailing = Boolean(error)
  useEffect(() => {
    if (!id || !isFailing || !intervalMs) return
    return repeat(() => joinOrRead(), intervalMs)
  }, [id, isFailing, intervalMs])

  return {
    data,
    error,
    get readAt() {
      return stamp.data
    },
    isRefreshing: (visit.id === id ? visit : opening).isRefreshing,
    refresh,
    mutate,
  }
}

export function stampKey(id: string) {
  return `read at ${id}`
}

let markOfThisRead: boolean | undefined

/** The cache calls the fetcher of the entry's oldest reader, at once, and can pass it nothing. */
function readMarked(read: () => Promise<unknown>, isBackground: boolean) {
  markOfThisRead = isBackground
  try {
    return read()
  } finally {
    markOfThisRead = undefined
  }
}

const latestReads = new Map<string, Promise<unknown>>()

/** The cache drops the answer of a read that a later one has overtaken, but not its failure. */
async function track<Data>(id: string, read: Promise<Data>): Promise<Data> {
  latestReads.set(id, read)
  try {
    return await read
  } catch (error) {
    if (latestReads.get(id) === read) throw error
    return undefined as Data
  } finally {
    if (latestReads.get(id) === read) latestReads.delete(id)
  }
}

/** Gives the call that stops it. */
function repeat(step: () => Promise<unknown>, pauseMs: number) {
  let isStopped = false
  let timer = setTimeout(turn, pauseMs)
  async function turn() {
    await step().catch(() => {})
    if (!isStopped) timer = setTimeout(turn, pauseMs)
  }
  return () => {
    isStopped = true
    clearTimeout(timer)
  }
}
