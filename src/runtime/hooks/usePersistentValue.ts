import { useCallback, useRef, useState } from 'react'
import { persistentStore } from '@/lib/stores'

/** A value that survives restarts. The store is read once, when the component is first shown. */
export function usePersistentValue<T>(key: string, initialValue: T): [T, (value: T) => void] {
  const [value, setValue] = useState(() => {
    if (!persistentStore.get(key)) persistentStore.setJson(key, initialValue)
    return persistentStore.getJson<T>(key) ?? initialValue
  })
  const store = useCallback(
    (next: T) => {
      setValue(next)
      persistentStore.setJson(key, next)
    },
    [key],
  )
  return [value, store]
}

/** A list of texts without repeats that survives restarts. `remove` drops the stored list, not `all`. */
export function usePersistentSet(key: string) {
  const [stored, store] = usePersistentValue<unknown>(key, [])
  const all = Array.isArray(stored) ? stored.filter((value) => typeof value === 'string') : []
  const latest = useRef(all)
  const add = useCallback(
    (value: string) => {
      latest.current = [...new Set([...latest.current, value])]
      store(latest.current)
    },
    [store],
  )
  const remove = useCallback(() => persistentStore.remove(key), [key])
  return { all, add, remove }
}
