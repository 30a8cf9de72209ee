import { useEffect } from 'react'
import type { Middleware, SWRConfiguration } from 'swr'

/**
 * Options of a poll that meets an error by trying again at its next turn. Left to itself the cache
 * suspends `refreshInterval` while an entry holds an error, and its retries soon lie many minutes
 * apart: a unit that is back would go unnoticed.
 */
export function pollThroughErrors(refreshInterval: number) {
  return {
    refreshInterval,
    // A pulled cable has to show as a failed poll, not as values that have stopped changing.
    refreshWhenOffline: true,
    shouldRetryOnError: false,
    use: [retryAtNextTurn],
  } satisfies SWRConfiguration
}

/** Not `onErrorRetry`, which only the reader that sent the request hears: entries are shared. */
const retryAtNextTurn: Middleware = (useNext) =>
  function useRetryAtNextTurn(key, fetcher, config) {
    const response = useNext(key, fetcher, config)
    const { error, mutate } = response
    const { refreshInterval } = config

    useEffect(() => {
      if (!error || !refreshInterval || typeof refreshInterval !== 'number') return
      const timer = setTimeout(() => mutate(), refreshInterval)
      return () => clearTimeout(timer)
    }, [error, refreshInterval, mutate])

    return response
  }
