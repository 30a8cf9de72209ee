import { useEffect } from 'react'
import { unstable_serialize, useSWRConfig } from 'swr'
import { stampKey } from './usePoll'

/**
 * For keys with a mark of their visit, which no later one can ask for: when the caller goes or changes
 * its mark, the cache drops them. Else it would hold their answers until the page is closed.
 */
export function useForgetReads(mark: unknown) {
  const { cache, mutate } = useSWRConfig()
  useEffect(() => {
    function forget(key: unknown) {
      if (!Array.isArray(key) || !key.flat().includes(mark)) return false
      const id = unstable_serialize(key)
      cache.delete(id)
      cache.delete(stampKey(id))
      return false
    }
    // Changes nothing: it only hands over every key.
    return () => void mutate(forget)
  }, [cache, mutate, mark])
}
