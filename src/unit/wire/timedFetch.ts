import { bindToLogin } from './loginNumber'
import { NO_TIME_LIMIT, READ_TIME_LIMIT_MS, TimeLimitError } from './timeLimit'
import { originOf, throwIfUnknown } from './urls'

export interface TimedRequest extends RequestInit {
  timeLimitMs?: number
  /** Until the answer begins, where its end may take long. */
  answerLimitMs?: number
  /** The unit that a request to the proxy is meant for. */
  unitUrl?: string
  /** Goes out however long it has waited, also after its login: for the logout's own commands. */
  isNeverDropped?: boolean
}

/** No connection, or one that broke. A bare `TypeError` can be a mistake in the program, too. */
export class ConnectionError extends TypeError {}

/**
 * A fetch that fails with a `TimeLimitError` unless `read` is done with the answer in time. It waits
 * for its turn at that host, and its time counts from the sending.
 */
export function timedFetch<Result>(
  url: string,
  read: (response: Response) => Promise<Result>,
  {
    timeLimitMs = READ_TIME_LIMIT_MS,
    answerLimitMs = NO_TIME_LIMIT,
    unitUrl = url,
    isNeverDropped,
    signal,
    ...request
  }: TimedRequest = {},
): Promise<Result> {
  const queue = queueOf(unitUrl)
  const isSameLogin = bindToLogin()

  return inTurn(queue, async () => {
    throwIfUnknown(unitUrl)
    signal?.throwIfAborted()
    // It carries the credentials of its login, and nobody would hear what it has done.
    if (!isNeverDropped && !isSameLogin()) throw new Error('The login has ended')
    if (!isNeverDropped && isBacklogged(queue)) throw new TimeLimitError('No answer')

    const controller = new AbortController()
    const abortAfter = (limitMs: number) => {
      const abort = () =>
        controller.abort(new TimeLimitError(`No answer within ${limitMs / 1000} s`))
      return limitMs === NO_TIME_LIMIT ? undefined : setTimeout(abort, limitMs)
    }
    signal?.addEventListener('abort', () => controller.abort(signal.reason))
    const [timer, answerTimer] = [timeLimitMs, answerLimitMs].map(abortAfter)
    try {
      const response = await fetch(url, { ...request, signal: controller.signal })
      clearTimeout(answerTimer)
      return await read(response)
    } catch (error) {
      // Some browsers fail an aborted body with an error of their own.
      const failure = controller.signal.reason ?? error
      // A body that nobody reads would keep its connection.
      controller.abort()
      if (!(failure instanceof TypeError)) throw failure
      throw new ConnectionError(failure.message, { cause: failure })
    } finally {
      clearTimeout(timer)
      clearTimeout(answerTimer)
      const hasTimedOut = controller.signal.reason instanceof TimeLimitError
      queue.timeoutsInARow = hasTimedOut ? queue.timeoutsInARow + 1 : 0
    }
  })
}

/** A browser opens no more connections to one host, and does not tell when a request only waits. */
const MOST_UNDER_WAY = 6

interface Queue {
  underWay: number
  waiting: (() => void)[]
  timeoutsInARow: number
}

const queues = new Map<string, Queue>()

function queueOf(url: string): Queue {
  const origin = originOf(url)
  const queue = queues.get(origin) ?? { underWay: 0, waiting: [], timeoutsInARow: 0 }
  queues.set(origin, queue)
  return queue
}

/**
 * A hung host has a whole round of newer requests waiting. If each older one took its time limit
 * first, a poll would tell of the failure minutes late, and old values pass for live ones till then.
 */
function isBacklogged({ timeoutsInARow, waiting }: Queue) {
  return timeoutsInARow >= MOST_UNDER_WAY && waiting.length >= MOST_UNDER_WAY
}

async function inTurn<Result>(queue: Queue, request: () => Promise<Result>): Promise<Result> {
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
