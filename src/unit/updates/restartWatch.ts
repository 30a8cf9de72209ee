import { pause } from '@/lib/pause'
import type { LoginUser } from '../session/user'
import { withoutRenewal } from '../site/sessionRenewal'
import { XmlErrorCode } from '../wire/errorCodes'
import { withinLogin } from '../wire/loginNumber'
import { isSessionLost, isXmlError, XmlError } from '../wire/xmlError'
import { pingUnit } from './updateCommands'

export enum UnitStatus {
  UP = 'up',
  DOWN = 'down',
}

export interface UnitAccess {
  url: string
  user: LoginUser | null
}

export interface RestartOutcome {
  completed: true
  /** The unit is back, and has forgotten the user's session. */
  shouldLogout: boolean
  /** What the unit itself says that it runs now. */
  version?: string
}

/** For a unit to be back, and then to tell its new version. */
export const UNIT_RESTART_TIMEOUT_MS = 1_200_000

export const PROBE_DELAY_MS = 5000
const HM60_EXTRA_DELAY_MS = 5000

/**
 * Waits, then asks. An answer with an error is neither up nor down: it is thrown. After a logout every
 * probe would read "down", and the watch go on asking beside the next user.
 */
export async function probeUnitStatus(url: string, user: LoginUser | null, extraDelay = 0) {
  await withinLogin(pause(PROBE_DELAY_MS + extraDelay))
  return withinLogin(
    pingUnit(url, user).then(
      () => UnitStatus.UP,
      (error: unknown) => {
        if (isXmlError(error)) throw error
        return UnitStatus.DOWN
      },
    ),
  )
}

/** Without `wait` it asks at once, and takes any failure for the end of the session. */
export async function probeUnitStatusAfterRestart(
  url: string,
  user: LoginUser | null,
  extraDelay = 0,
  wait = false,
) {
  if (wait) return probeUnitStatus(url, user, extraDelay)
  try {
    await pingUnit(url, user)
    return UnitStatus.UP
  } catch {
    throw new XmlError({ code: Number(XmlErrorCode.INVALID_USER_REQUEST) })
  }
}

export interface RestartWait extends UnitAccess {
  /** Sends the restart. */
  fn: () => Promise<unknown>
  /** In milliseconds, counted from before `fn`. */
  timeout: number
  /** Hears the milliseconds spent after every probe. */
  onTimespent?: (milliseconds: number) => void
  /** An older unit, which starts more slowly: the opposite of `isHM60A`. */
  isHm60?: boolean
  isLocalGraphics?: boolean
  /** The unit is in its compatible security mode. */
  isBCMode?: boolean
}

/** For a restart that proves itself: whatever the unit takes over then lies there already. */
export async function waitForUnitRestart(wait: RestartWait): Promise<RestartOutcome> {
  const { url, user, fn, timeout, onTimespent, isHm60, isLocalGraphics, isBCMode } = wait
  const start = Date.now()
  const extraDelay = isHm60 ? HM60_EXTRA_DELAY_MS : 0
  const probe = async () => {
    if (isLocalGraphics) await probeUnitStatusAfterRestart(url, user, extraDelay, isBCMode)
    return probeUnitStatus(url, user, extraDelay)
  }

  return withoutRenewal(url, async () => {
    await fn()
    for (;;) {
      const status = await probe().catch((error: unknown) => {
        if (!isSessionLost(error)) throw error
      })
      const spent = Date.now() - start
      onTimespent?.(spent)
      if (status !== UnitStatus.DOWN) return { completed: true, shouldLogout: !status }
      if (spent > timeout) throw new Error('Timeout error')
    }
  })
}
