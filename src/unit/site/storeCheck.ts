import { nextTask } from '@/lib/pause'
import { withTimeout } from '@/lib/withTimeout'
import type { LoginUser } from '../session/user'
import { perLogin } from '../wire/loginNumber'
import { isSessionLost } from '../wire/xmlError'
import { getInitialUnit } from './storedUnits'
import { readUnits } from './unitRecord'

const TIME_LIMIT_MS = 5000
const VALID_FOR_MS = 1000

interface Look {
  outcome: Promise<void>
  endedAt?: number
}

const login = perLogin((): { lastLook?: Look } => ({}))

/**
 * To stand before a write that no session guards: fails, like a lost session, when the unit of another
 * store answers in place of the login unit. One that does not answer at all holds up no write for long.
 */
export async function requireSameStore(user: Pick<LoginUser, 'user' | 'password'>): Promise<void> {
  const url = getInitialUnit()?.url
  if (!url) return
  const held = login()
  if (!held.lastLook || !isFresh(held.lastLook)) held.lastLook = startLook(url, user)
  await held.lastLook.outcome
}

/** For who logs out at once after a change: a write that still waits would be dropped without a word. */
export async function untilWritesHaveGone(): Promise<void> {
  const { lastLook } = login()
  if (!lastLook || lastLook.endedAt) return
  await lastLook.outcome.catch(() => {})
  await nextTask()
}

function startLook(url: string, user: Pick<LoginUser, 'user' | 'password'>): Look {
  const read = readUnits(url, user, { timeLimitMs: TIME_LIMIT_MS }, true)
  // The request's own limit leaves out the time in which it waits for its turn.
  const outcome = withTimeout(read, TIME_LIMIT_MS, 'No answer').then(
    () => {},
    (error: unknown) => {
      if (isSessionLost(error)) throw error
    },
  )
  const look: Look = { outcome }
  const end = () => {
    look.endedAt = Date.now()
  }
  outcome.then(end, end)
  return look
}

/** By the clock, since a computer that sleeps stops the page's own time. */
function isFresh({ endedAt = Date.now() }: Look) {
  return Math.abs(Date.now() - endedAt) < VALID_FOR_MS
}
