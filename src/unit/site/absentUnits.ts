import { getUnitMetadata } from '../wire/metadata'
import { forgetMissingToken } from '../wire/tokens'
import { stripXmlCgi } from '../wire/urls'
import { isXmlError } from '../wire/xmlError'
import { findListedAddress, type UnitNetworkInfo } from './networks'
import { readUnits } from './unitRecord'
import type { FailedNetwork } from './unitsState'
import { buildNetworkUrl } from './unitUrls'

const KNOCK_INTERVAL_MS = 20_000

/**
 * The sub-units that failed to load, but for those that refused the login and would do so again. One
 * whose metadata could not be read was not logged in to, and refuses a command only for that.
 */
export function listAbsentUrls(failed: readonly FailedNetwork[], protocol: string): string[] {
  return failed
    .map(({ network }) => buildNetworkUrl(network, protocol))
    .filter((url) => !getUnitMetadata(stripXmlCgi(url))?.isLoginRefused)
}

export function hasRefusedUser({ network, error }: FailedNetwork, protocol: string): boolean {
  // A unit without metadata gets no login command, and refuses the read itself.
  const metadata = getUnitMetadata(stripXmlCgi(buildNetworkUrl(network, protocol)))
  return metadata ? Boolean(metadata.isLoginRefused) : isXmlError(error)
}

/**
 * Whether the login unit's present table moves a unit from where one of the absent ones was sought.
 * That can be another unit, which has held the address of the absent one.
 */
export function hasUnitMoved(
  absent: readonly string[],
  loaded: UnitNetworkInfo | undefined,
  present: UnitNetworkInfo,
): boolean {
  const soughtAt = absent.map((addr) => findListedAddress(loaded, addr))
  return present.validUnitNetworks.some(({ addr }) => {
    const former = findListedAddress(loaded, addr)
    return former !== findListedAddress(present, addr) && soughtAt.includes(former)
  })
}

/** Whether the unit answers at all, within the time of any other read. Never fails. */
export function answersKnock(url: string): Promise<boolean> {
  // Without a user: a refusal is answer enough.
  return readUnits(url, null, undefined, true).then(() => true, isXmlError)
}

/** To stand before a command that may take long: of a hung unit the user would hear minutes later. */
export async function requireAnswer(url: string): Promise<void> {
  if (!(await answersKnock(url))) throw new Error('t2259')
}

/**
 * Calls `onReturn` whenever the unit answers, until the function that it gives is called. Else a
 * unit that was restarting during the login would never be asked for its alarms.
 */
export function watchForReturn(url: string, onReturn: () => void): () => void {
  let pauseMs = KNOCK_INTERVAL_MS
  let isStopped = false
  let timer = setTimeout(knock, pauseMs)

  async function knock() {
    const isBack = await answersKnock(url)
    if (isStopped) return
    if (isBack) {
      forgetMissingToken(stripXmlCgi(url))
      onReturn()
      // Loading the site keeps its sessions alive, so a unit that will not load is tried ever later.
      pauseMs *= 2
    }
    timer = setTimeout(knock, pauseMs)
  }

  return () => {
    isStopped = true
    clearTimeout(timer)
  }
}
