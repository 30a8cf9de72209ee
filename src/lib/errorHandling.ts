/**
 * Wraps an operation so that its failure goes to `onError`. The failed call then fails too
 * (`shouldPropagate`), or yields `returns`, or else the result of the last call that succeeded.
 */
export function withErrorHandling<Arguments extends unknown[], Result>(
  operation: (...args: Arguments) => Result | Promise<Result>,
  onError: (error: unknown) => void,
  { shouldPropagate = false, returns }: { shouldPropagate?: boolean; returns?: Result } = {},
): (...args: Arguments) => Promise<Result | undefined> {
  let lastResult: Result | undefined
  return async (...args) => {
    try {
      lastResult = await operation(...args)
      return lastResult
    } catch (error) {
      onError(error)
      if (shouldPropagate) throw error
      return returns === undefined ? lastResult : returns
    }
  }
}
