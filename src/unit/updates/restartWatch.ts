import { pause } from '@/lib/pause'
import type { LoginUser } from '../session/user'
import { withoutRenewal } from '../site/sessionRenewal'
import { XmlErrorCode } from '../wire/errorCodes'
import { bindToLogin } from '../wire/loginNumber'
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

const PROBE_DELAY_MS = 5000
const HM60_EXTRA_DELAY_MS = 5000

/** Short, since in the compatible security mode a missed absence leaves no other trace. */
const PROOF_DELAY_MS = 2000

/** Waits, then asks. An answer with an error is neither up nor down: it is thrown. */
export async function probeUnitStatus(url: string, user: LoginUser | null, extraDelay = 0) {
  await withinLogin(pause(PROBE_DELAY_MS + extraDelay))
  return readStatus({ url, user })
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
  /** `fn` tells whether the unit has answered. If not, its restart must be seen. */
  needsProof?: boolean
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

export async function waitForUnitRestart(wait: RestartWait): Promise<RestartOutcome> {
  const { url, user, fn, timeout, onTimespent, isHm60, isLocalGraphics, isBCMode } = wait
  const start = Date.now()
  const extraDelay = isHm60 ? HM60_EXTRA_DELAY_MS : 0
  const probe = async () => {
    if (isLocalGraphics) await probeUnitStatusAfterRestart(url, user, extraDelay, isBCMode)
    return probeUnitStatus(url, user, extraDelay)
  }

  return withoutRenewal(url, async () => {
    if (wait.needsProof) await confirmRestart(wait, fn().then(Boolean))
    else await fn()
    return probeUntilUp(probe, (status) => {
      const spent = Date.now() - start
      onTimespent?.(spent)
      if (status === UnitStatus.DOWN && spent > timeout) throw new Error('Timeout error')
    })
  })
}

export interface UnitWatch extends UnitAccess {
  timeout: number
  /** Makes the unit restart, and tells whether the unit has answered. Its failure ends the watching. */
  command: Promise<boolean>
  /** The unit works on the command, perhaps for minutes, before it restarts. */
  isLoad?: boolean
  /** For a unit that tells by itself what it runs, which then counts in place of the answer. */
  isUpdated?: () => Promise<boolean>
  /** Before the wait of the first probe. */
  firstDelay?: number
  /** Added to the wait of every probe. */
  extraDelay?: number
  onDown?: () => void
}

/** Follows an install's unit until it is back. Fails with the key t3222 when its time is up. */
export async function watchUnit(watch: UnitWatch): Promise<RestartOutcome> {
  const { url, user, timeout, command, firstDelay = 0, extraDelay, onDown } = watch
  const start = Date.now()
  return withoutRenewal(url, async () => {
    await confirmRestart(watch, command)
    const restOfDelay = start + firstDelay - Date.now()
    if (restOfDelay > 0) await withinLogin(pause(restOfDelay))

    const probe = () => probeUnitStatus(url, user, extraDelay)
    return probeUntilUp(probe, (status) => {
      if (status === UnitStatus.UP) return
      onDown?.()
      if (Date.now() - start > timeout) throw new Error('t3222')
    })
  })
}

/**
 * Waits until the unit has answered the command, or proves by itself that it has restarted: it is away,
 * or has lost the session. Till then its answer to a probe tells nothing: it may never have got the
 * command.
 */
async function confirmRestart(
  watch: UnitAccess & Pick<UnitWatch, 'timeout' | 'isLoad' | 'isUpdated'>,
  command: Promise<boolean>,
): Promise<void> {
  const { timeout, isUpdated } = watch
  const start = Date.now()
  let isAtWork = watch.isLoad ?? false
  let wasAway = false
  let isDecided = false
  const answer = new Promise<void>((resolve, reject) => {
    command.then((isAnswered) => {
      isAtWork = false
      if (!isAnswered) return
      // A unit that answers has not been away: it was too busy for a probe.
      wasAway = false
      if (!isUpdated) resolve()
    }, reject)
  }).finally(() => {
    isDecided = true
  })

  async function findProof() {
    for (;;) {
      await withinLogin(pause(PROOF_DELAY_MS))
      if (isDecided) return
      const sign = await findRestartSign(watch)
      if (sign === 'away') wasAway = true
      if (sign === 'lost session' || (wasAway && !isAtWork) || (await isUpdated?.())) return
      if (Date.now() - start > timeout) throw new Error('t5200')
    }
  }
  await Promise.race([answer, findProof()])
}

async function findRestartSign(access: UnitAccess) {
  try {
    return (await readStatus(access)) === UnitStatus.DOWN ? 'away' : undefined
  } catch (error) {
    // A unit that is still at work may refuse a probe.
    if (!isXmlError(error)) throw error
    return isSessionLost(error) ? 'lost session' : undefined
  }
}

/** A chain, so never two probes are in flight. `afterProbe` throws to give up. */
async function probeUntilUp(
  probe: () => Promise<UnitStatus>,
  afterProbe: (status: UnitStatus) => void,
): Promise<RestartOutcome> {
  for (;;) {
    let shouldLogout = false
    const status = await probe().catch((error: unknown) => {
      if (!isSessionLost(error)) throw error
      shouldLogout = true
      return UnitStatus.UP
    })
    afterProbe(status)
    if (status === UnitStatus.UP) return { completed: true, shouldLogout }
  }
}

function readStatus({ url, user }: UnitAccess): Promise<UnitStatus> {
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

/** After a logout every probe reads "down", and would go on asking beside the next user. */
export function withinLogin<Result>(step: Promise<Result>): Promise<Result> {
  const isSameLogin = bindToLogin()
  return step.finally(() => {
    if (!isSameLogin()) throw new Error('The login has ended')
  })
}
