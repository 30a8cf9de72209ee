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
}

const PROBE_DELAY_MS = 5000
const HM60_EXTRA_DELAY_MS = 5000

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
  /** In milliseconds, counted from before `fn`. */
  timeout: number
  /** Hears the milliseconds spent after every probe. */
  onTimespent?: (milliseconds: number) => void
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
    await fn()
    return probeUntilUp(probe, (status) => {
      const spent = Date.now() - start
      onTimespent?.(spent)
      if (status === UnitStatus.DOWN && spent > timeout) throw new Error('Timeout error')
    })
  })
}

export interface UnitWatch extends UnitAccess {
  timeout: number
  /** Before the wait of the first probe. */
  firstDelay?: number
  /** Added to the wait of every probe. */
  extraDelay?: number
  /** A restart that is not waited for. Its failure ends the watching. */
  restart?: Promise<void>
  onDown?: () => void
}

/** Follows an install's unit until it is back. Fails with the key t3222 when its time is up. */
export async function watchUnit(watch: UnitWatch): Promise<RestartOutcome> {
  const { timeout, firstDelay = 0, extraDelay = 0, restart, onDown } = watch
  const start = Date.now()
  const refusal = new Promise<never>((_, reject) => restart?.catch(reject))
  const unlessRefused = <Result>(step: Promise<Result>) => Promise.race([refusal, step])
  const probe = async () => {
    await unlessRefused(withinLogin(pause(PROBE_DELAY_MS + extraDelay)))
    return unlessRefused(readStatus(watch))
  }

  return withoutRenewal(watch.url, async () => {
    if (firstDelay) await unlessRefused(withinLogin(pause(firstDelay)))
    return probeUntilUp(probe, (status) => {
      if (status === UnitStatus.UP) return
      onDown?.()
      if (Date.now() - start > timeout) throw new Error('t3222')
    })
  })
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
function withinLogin<Result>(step: Promise<Result>): Promise<Result> {
  const isSameLogin = bindToLogin()
  return step.finally(() => {
    if (!isSameLogin()) throw new Error('The login has ended')
  })
}
