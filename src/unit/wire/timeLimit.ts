/** The site's reads wait for all units: one that hangs must not hold up the polls for good. */
export const READ_TIME_LIMIT_MS = 30_000

export class TimeLimitError extends Error {
  override name = 'TimeLimitError'
}

/** Aborts the request when it has not settled within the limit. Without a limit it just runs it. */
export async function withTimeLimit<Result>(
  limitMs: number | undefined,
  request: (signal?: AbortSignal) => Promise<Result>,
): Promise<Result> {
  if (limitMs === undefined) return request()

  const controller = new AbortController()
  const abort = () => controller.abort(new TimeLimitError(`No answer within ${limitMs / 1000} s`))
  const timer = setTimeout(abort, limitMs)
  try {
    return await request(controller.signal)
  } finally {
    clearTimeout(timer)
  }
}
