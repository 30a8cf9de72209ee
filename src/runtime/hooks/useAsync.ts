import { useCallback, useEffect, useState } from 'react'

export interface AsyncOperation<Arguments extends unknown[], Value> {
  /** Never fails: a failure is kept in `error`. */
  execute: (...args: Arguments) => Promise<void>
  pending: boolean
  value: Value | undefined
  error: Error | undefined
}

/** When `immediate`, the operation also runs, without arguments, each time another one is passed. */
export function useAsync<Arguments extends unknown[], Value>(
  operation: (...args: Arguments) => Promise<Value>,
  immediate = true,
): AsyncOperation<Arguments, Value> {
  return useAsyncWithCount(operation, immediate)
}

/** As `useAsync`, with the number of runs that have settled. */
export function useAsyncWithCount<Arguments extends unknown[], Value>(
  operation: (...args: Arguments) => Promise<Value>,
  immediate = true,
): AsyncOperation<Arguments, Value> & { executeCount: number } {
  const [state, setState] = useState<{ pending: boolean; value?: Value; error?: Error }>({
    pending: false,
  })
  const [executeCount, setExecuteCount] = useState(0)

  const execute = useCallback(
    async (...args: Arguments) => {
      setState({ pending: true })
      try {
        setState({ pending: false, value: await operation(...args) })
      } catch (cause) {
        const error = cause instanceof Error ? cause : new Error(String(cause), { cause })
        setState({ pending: false, error })
      }
      setExecuteCount((count) => count + 1)
    },
    [operation],
  )

  useEffect(() => {
    if (immediate) Reflect.apply(execute, undefined, [])
  }, [execute, immediate])

  return { execute, pending: state.pending, value: state.value, error: state.error, executeCount }
}
