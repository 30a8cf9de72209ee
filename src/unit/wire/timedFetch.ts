import { NO_TIME_LIMIT, READ_TIME_LIMIT_MS, TimeLimitError } from './timeLimit'
import { splitUrl } from './urls'

export interface TimedRequest extends Omit<RequestInit, 'signal'> {
  timeLimitMs?: number
  /** The unit that a request to the proxy is meant for. */
  unitUrl?: string
}

/**
 * A fetch that fails with a `TimeLimitError` unless `read` is done with the answer in time. It waits
 * for its turn at that host, and its time counts from the sending.
 */
export function timedFetch<Result>(
  url: string,
  read: (response: Response) => Promise<Result>,
  { timeLimitMs = READ_TIME_LIMIT_MS, unitUrl = url, ...request }: TimedRequest = {},
): Promise<Result> {
  return inTurn(originOf(unitUrl), async () => {
    const controller = new AbortController()
    const abort = () =>
      controller.abort(new TimeLimitError(`No answer within ${timeLimitMs / 1000} s`))
    const timer = timeLimitMs === NO_TIME_LIMIT ? undefined : setTimeout(abort, timeLimitMs)
    try {
      return await read(await fetch(url, { ...request, signal: controller.signal }))
    } catch (error) {
      // Some browsers fail an aborted body with an error of their own.
      const failure = controller.signal.reason ?? error
      // A body that nobody reads would keep its connection.
      controller.abort()
      throw failure
    } finally {
      clearTimeout(timer)
    }
  })
}

/** A browser opens no more connections to one host, and does not tell when a request only waits. */
const MOST_UNDER_WAY = 6

const queues = new Map<string, { underWay: number; waiting: (() => void)[] }>()

async function inTurn<Result>(origin: string, request: () => Promise<Result>): Promise<Result> {
  const queue = queues.get(origin) ?? { underWay: 0, waiting: [] }
  queues.set(origin, queue)
  if (queue.underWay < MOST_UNDER_WAY) queue.underWay += 1
  else await new Promise<void>((start) => queue.waiting.push(start))

  try {
    return await request()
  } finally {
    const startNext = queue.waiting.shift()
    if (startNext) startNext()
    else queue.underWay -= 1
  }
}

/** The login unit is addressed both with and without its default port. */
function originOf(url: string) {
  const { protocol, host } = splitUrl(url)
  return protocol + host.replace(protocol === 'https:' ? /:443$/ : /:80$/, '')
}
