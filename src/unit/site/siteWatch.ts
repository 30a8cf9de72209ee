import { getBackendIp, getUnitProtocol } from '../session/address'
import { bindToLogin } from '../wire/loginNumber'
import { ExpiredTokenError } from '../wire/proxy'
import { originOf } from '../wire/urls'
import type { UnitRecord } from './unitRecord'

/** What answers tell of the site, whoever has asked for them. */
export interface SiteWatch {
  /** Who answers where a session was renewed: the unit, or another at its address. */
  renewed(unit: UnitRecord): void
  /** Another store's unit answers at the login unit's address. */
  otherStore(): void
  /** The cloud proxy passes on nothing more for this login. */
  expiredToken(): void
}

const NOBODY: SiteWatch = { renewed() {}, otherStore() {}, expiredToken() {} }

export let tellSite = NOBODY

/** Gives the call that ends it. */
export function watchSite(watch: SiteWatch): () => void {
  tellSite = watch
  return () => {
    tellSite = NOBODY
  }
}

/**
 * Stands around each command of a logged-in user. Only the login unit's tells of the token: at the address
 * of another, some other machine may refuse. The failure stays what it is: a lost session would be renewed,
 * or taken for the restart of a unit.
 */
export function heedProxy<Reply>(url: string, answer: Promise<Reply>): Promise<Reply> {
  const isSameLogin = bindToLogin()
  return answer.catch((cause) => {
    if (cause instanceof ExpiredTokenError && isSameLogin() && isOfLoginUnit(url)) {
      tellSite.expiredToken()
    }
    throw cause
  })
}

function isOfLoginUnit(url: string) {
  return originOf(url) === originOf(`${getUnitProtocol()}//${getBackendIp()}`)
}
