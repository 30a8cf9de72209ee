import { deleteCookie, getCookie, setCookie } from '@/lib/cookies'
import { backupAddressBookToCookie } from '@/unit/address-book/entries'
import type { UnitProtocol } from '@/unit/wire/urls'

// A browser page reaches units only under its own scheme, so the other one needs another page.
const NEXT_SCHEME_COOKIE = 'nextProtocol'

export function reloadUnder(scheme: UnitProtocol) {
  setCookie(NEXT_SCHEME_COOKIE, scheme, { 'max-age': 10 })
  backupAddressBookToCookie()
  location.protocol = scheme
}

/** Whether the browser has just answered `reloadUnder` with the scheme that the page had before. */
export function wasSchemeRefused(): boolean {
  const asked = getCookie(NEXT_SCHEME_COOKIE)
  return Boolean(asked) && asked !== location.protocol
}

export function forgetAskedScheme() {
  deleteCookie(NEXT_SCHEME_COOKIE)
}
