/** Fails with `message` when the time is up. The operation itself is not cancelled. */
export function withTimeout<Result>(
  operation: Promise<Result>,
  milliseconds: number,
  message: string,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(message)), milliseconds)
    operation.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}
