import { deleteCookie, getCookie, setCookie } from '@/lib/cookies'
import { EMPTY_VALUE } from '@/lib/text'
import { createUuid } from '@/lib/uuid'
import {
  type AddressBookEntry,
  BOOK_COOKIE,
  getAddressBookEntries,
  getRecentSites,
  isSameSite,
  readAddressBook,
  type SiteIdentity,
  saveAddressBookEntries,
  toAddressBook,
} from './entries'
import { hasRetiredPassword } from './retiredPasswords'

// A browser keeps one store for http and another for https, but shares a host's cookies between
// them: so the book, and the site to open, travel to the other scheme in cookies.
const SITE_COOKIE = 'crd'
const SITE_COOKIE_SECONDS = 100

/** Never fails: a book that cannot be taken over stays in its cookie. */
export function restoreAddressBookFromCookie(): void {
  const record = readJsonCookie(BOOK_COOKIE)
  if (!record) return
  const carried = toAddressBook(record)
  const own = readAddressBook()
  // This page's own copy, which still waits for the other scheme.
  if (JSON.stringify(carried) === JSON.stringify(own)) return

  // Under another address-book password, a carried password would replace a readable one.
  const isForeign = carried.hash && own.hash && carried.hash !== own.hash
  const hasOwnPassword = (site: SiteIdentity) =>
    own.data.some((entry) => entry.password && isSameSite(entry, site))
  const sites = carried.data.filter(
    (site) => !hasRetiredPassword(site) && !(isForeign && hasOwnPassword(site)),
  )
  try {
    mergeImportedSites(sites, false)
  } catch {}
}

/** Takes in the sites of an imported file or of the other scheme's book. */
export function mergeImportedSites(
  sites: readonly AddressBookEntry[],
  markNeverAccessed = true,
): void {
  const entries = [
    ...getRecentSites().filter((entry) => !entry.inAddressBook),
    ...getAddressBookEntries(),
  ]
  for (const site of sites) {
    const known = entries.find((entry) => isSameSite(entry, site))
    if (known) {
      if (site.password) known.password = site.password
      known.inAddressBook ||= site.inAddressBook
    } else {
      // A site edited since its export comes back under an id that is in use.
      const isIdFree = site.id && entries.every((entry) => entry.id !== site.id)
      entries.push({
        ...site,
        id: isIdFree ? site.id : createUuid(),
        lastAccessed: markNeverAccessed ? EMPTY_VALUE : site.lastAccessed,
      })
    }
  }
  saveAddressBookEntries(entries)
  deleteCookie(BOOK_COOKIE)
}

/** Names the site that a new tab should offer. A cookie goes to the host: it gets no password. */
export function setCredentialsCookie({ ipAddress, user }: SiteIdentity): void {
  setCookie(SITE_COOKIE, JSON.stringify({ ipAddress, user }), { 'max-age': SITE_COOKIE_SECONDS })
}

/** The site that another tab handed over. It can be taken only once. */
export function takeCredentialsCookie(): SiteIdentity | undefined {
  const { ipAddress, user }: Partial<SiteIdentity> = readJsonCookie(SITE_COOKIE) ?? {}
  deleteCookie(SITE_COOKIE)
  if (typeof ipAddress !== 'string') return undefined
  return { ipAddress, user: typeof user === 'string' ? user : '' }
}

function readJsonCookie(name: string): unknown {
  try {
    return JSON.parse(getCookie(name) ?? '')
  } catch {
    return undefined
  }
}
