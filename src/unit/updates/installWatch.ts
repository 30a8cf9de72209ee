import { pause } from '@/lib/pause'
import { withoutRenewal } from '../site/sessionRenewal'
import { withinLogin } from '../wire/loginNumber'
import { isCompatibleSecurityMode } from '../wire/metadata'
import { ExpiredTokenError } from '../wire/proxy'
import { getSessionToken } from '../wire/tokens'
import { stripXmlCgi } from '../wire/urls'
import { isSessionLost, isXmlError } from '../wire/xmlError'
import { hasRestarted, type InstallSigns, judgeInstall } from './installVerdict'
import { followVersion, type VersionCheck } from './newVersion'
import { failOnRefusal } from './refusal'
import { PROBE_DELAY_MS, type RestartOutcome, type UnitAccess } from './restartWatch'
import { pingUnit, type UpdateReply } from './updateCommands'

interface UnitWatch extends UnitAccess {
  /** In milliseconds, counted from the command. */
  timeout: number
  /** Sends the command that makes the unit restart. */
  send: () => Promise<UpdateReply>
  /** It does no harm twice: a restart, but no load. */
  isRepeatable?: boolean
  versionCheck?: VersionCheck
  /** Before the wait of the first probe, for a unit that has only accepted the command. */
  firstDelay?: number
  /** Added to the wait of every probe. */
  extraDelay?: number
  onDown?: () => void
}

/** While nothing is proved. Short, since a missed absence may leave no other trace. */
const PROOF_DELAY_MS = 2000

const REPEAT_DELAY_MS = 60_000

const LONGEST_LOOK_MS = 60_000

/**
 * Sends the last command of an install, and asks the unit until `judgeInstall` knows the end. Fails with
 * the unit's refusal, or with a message key.
 */
export async function watchUnit(watch: UnitWatch): Promise<RestartOutcome> {
  const { url, user, timeout, send, isRepeatable, versionCheck, onDown } = watch
  const { firstDelay = 0, extraDelay = 0 } = watch
  const baseUrl = stripXmlCgi(url)
  const signs: InstallSigns = {
    hasSession: Boolean(getSessionToken(baseUrl)) && !isCompatibleSecurityMode(baseUrl),
    version: versionCheck?.mayStay ? undefined : versionCheck,
  }
  const readVersion = versionCheck && signs.version && followVersion(versionCheck)
  let command = Promise.resolve()
  let sentAt = 0
  let wasRepeated = false
  let refusal: unknown

  return withoutRenewal(url, async (allowRenewal) => {
    command = order()
    for (;;) {
      const begunAt = Date.now()
      await look()
      // A computer that was asleep has not waited.
      sentAt += Math.max(Date.now() - begunAt - LONGEST_LOOK_MS, 0)
      // Till then, a new session would hide that the unit has lost the old one.
      if (hasRestarted(signs)) allowRenewal()
      const outcome = await conclude()
      if (outcome) return outcome
      repeatIfLost()
    }
  })

  async function order() {
    sentAt = Date.now()
    signs.isUnderWay = true
    let isAnswered = true
    try {
      isAnswered = await failOnRefusal(send())
      if (isAnswered) signs.isAccepted = true
    } catch (error) {
      const isRestart = signs.hasSession && isSessionLost(error) && (isRepeatable || readVersion)
      if (isRestart) signs.hasLostSession = true
      else signs.refusedAt = Date.now()
      refusal = error
    }
    // It was too busy for a probe.
    if (isAnswered) signs.wasAway = false
    signs.isUnderWay = false
    signs.upSince = undefined
  }

  /** Waits, then asks, unless the command has been refused meanwhile and nothing can follow. */
  async function look() {
    const delay = nextDelay()
    const wait = pause(delay)
    if (signs.isUnderWay) await withinLogin(Promise.race([command, wait]))
    if (judgeInstall(signs) === 'refused') return
    await withinLogin(wait)
    // A unit that has just accepted the command is given the time to restart.
    if (nextDelay() <= delay) await probe()
  }

  function nextDelay() {
    const isBack = hasRestarted(signs)
    if (!isBack && (!signs.isAccepted || signs.version)) return PROOF_DELAY_MS
    const rest = isBack ? 0 : sentAt + firstDelay - Date.now()
    return Math.max(rest, 0) + PROBE_DELAY_MS + extraDelay
  }

  async function probe() {
    const { isUnderWay, hasLostSession } = signs
    const failure = await withinLogin(
      withoutRenewal(url, () => pingUnit(url, user)).then(
        () => undefined,
        (error: unknown) => error,
      ),
    )
    // It tells nothing of the unit, and no later probe would get through.
    if (failure instanceof ExpiredTokenError) throw failure
    const isLost = isSessionLost(failure)
    // Asked before the command ended, it tells nothing of what came after.
    if (isUnderWay !== signs.isUnderWay && !isLost) return

    if (failure && !isXmlError(failure)) {
      signs.wasAway = true
      signs.upSince = undefined
      return onDown?.()
    }
    if (isLost) signs.hasLostSession = true
    if (!signs.upSince || hasLostSession !== signs.hasLostSession) signs.upSince = Date.now()
  }

  async function conclude(): Promise<RestartOutcome | undefined> {
    const { upSince, refusedAt } = signs
    const isDeciding = hasRestarted(signs) || refusedAt !== undefined
    if (readVersion && upSince) signs.version = await readVersion(upSince, isDeciding)

    const version = signs.version?.told
    const shouldLogout = Boolean(signs.hasLostSession)
    switch (judgeInstall(signs)) {
      case 'installed':
        return { completed: true, shouldLogout, version }
      case 'unchanged':
        throw new Error('t5201', { cause: version })
      case 'refused':
        return findChange(refusal)
    }
    // A unit that is back decides within minutes.
    if (Date.now() - sentAt <= timeout || (upSince && isDeciding)) return
    if (!upSince) throw new Error('t3222')
    return findChange(new Error('t5200'))
  }

  /** The restart may have been missed in a hidden window, or the refusal be that of a repeated load. */
  async function findChange(failure: unknown): Promise<RestartOutcome> {
    const version = await versionCheck?.read().catch(() => '')
    if (!version || version === versionCheck?.former) throw failure
    return { completed: true, shouldLogout: Boolean(signs.hasLostSession), version }
  }

  /** The unit may never have got the command. */
  function repeatIfLost() {
    if (!isRepeatable || Date.now() - sentAt < REPEAT_DELAY_MS) return
    signs.isUnderWay = false
    if (wasRepeated || signs.isAccepted || !signs.upSince || hasRestarted(signs)) return
    wasRepeated = true
    command = order()
  }
}
