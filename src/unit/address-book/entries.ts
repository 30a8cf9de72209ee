import { deleteCookie, getCookie, setCookie } from '@/lib/cookies'
import { persistentStore } from '@/lib/stores'
import { EMPTY_VALUE } from '@/lib/text'
import { createUuid } from '@/lib/uuid'
import { toUnitAddress } from '../session/address'
import { retirePasswords } from './retiredPasswords'

// The stored record and what can be done with it without the address-book password. Failures in
// this folder are errors whose message is a message key.

export interface AddressBookFile {
  version: string
  /** The sites of the book, and those that were only visited. */
  data: AddressBookEntry[]
  /** SHA-256 of the address-book password; empty or absent while none is set. */
  hash?: string
}

export interface AddressBookEntry extends Site {
  id: string
  /** ISO 8601, or "-" for a site that was never visited. */
  lastAccessed: string
  inAddressBook: boolean
  /** Encrypted with the address-book password; empty or absent on sites outside the book. */
  password?: string
}

export interface Site extends SiteIdentity {
  protocol: { label: string; value: string }
  name?: string
}

/** What makes two entries the same site: the scheme and the name do not count. */
export interface SiteIdentity {
  /** Host, with its port where one was given. */
  ipAddress: string
  user: string
}

export const ADDRESS_BOOK_VERSION = '1.1'
/** The first is the default. */
export const PROTOCOL_OPTIONS = [
  { label: 'HTTP', value: 'http:' },
  { label: 'HTTPS', value: 'https:' },
] as const
/** Carries the book to the page of the other scheme. */
export const BOOK_COOKIE = 'adrb'
const STORE_KEY = 'addressbook'
const RECENT_SITE_COUNT = 5

/** A missing or damaged record counts as an empty one. */
export function readAddressBook(): Required<AddressBookFile> {
  return toAddressBook(persistentStore.getJson(STORE_KEY))
}

/** Takes what is usable of a record that comes from a store, a cookie or a file. */
export function toAddressBook(record: unknown): Required<AddressBookFile> {
  const { data, hash }: Partial<AddressBookFile> = record ?? {}
  return {
    version: ADDRESS_BOOK_VERSION,
    data: Array.isArray(data) ? data.filter(isEntry).map(repairEntry) : [],
    hash: typeof hash === 'string' ? hash : '',
  }
}

export function backupAddressBookToCookie(): void {
  // The browser refuses a book too large for a cookie, and would keep an outdated one instead.
  deleteCookie(BOOK_COOKIE)
  setCookie(BOOK_COOKIE, JSON.stringify(readAddressBook()))
}

export function getAddressBookEntries(): AddressBookEntry[] {
  return readAddressBook().data.filter((entry) => entry.inAddressBook)
}

/** The entry as it is stored now: another window may have changed it, or taken it out of the book. */
export function findAddressBookEntry(id: string): AddressBookEntry | undefined {
  return getAddressBookEntries().find((entry) => entry.id === id)
}

export function isInAddressBook(site: SiteIdentity): boolean {
  return getAddressBookEntries().some((entry) => isSameSite(entry, site))
}

export function saveAddressBookEntries(entries: AddressBookEntry[]): void {
  save({ data: entries })
}

export function getAddressBookHash(): string {
  return readAddressBook().hash
}

export function saveAddressBookHash(hash: string): void {
  save({ hash })
}

export function removeAddressBookHash(): void {
  save({ hash: undefined })
}

/** The five sites visited last. Each call also forgets the sixth, unless it is in the book. */
export function getRecentSites(): AddressBookEntry[] {
  const { data } = readAddressBook()
  const visited = data
    .filter((entry) => entry.lastAccessed !== EMPTY_VALUE)
    .sort((a, b) => Date.parse(b.lastAccessed) - Date.parse(a.lastAccessed))
  const surplus = visited[RECENT_SITE_COUNT]
  if (surplus && !surplus.inAddressBook)
    trySave({ data: data.filter((entry) => entry !== surplus) })
  return visited.slice(0, RECENT_SITE_COUNT)
}

export function recordSiteAccess(site: Site): void {
  const { data } = readAddressBook()
  const lastAccessed = new Date().toISOString()
  trySave({
    data: data.some((entry) => isSameSite(entry, site))
      ? data.map((entry) => (isSameSite(entry, site) ? { ...entry, lastAccessed } : entry))
      : [...data, { ...createEntry(site), lastAccessed }],
  })
}

export function nameUnnamedSite(site: SiteIdentity, name: string): void {
  const data = readAddressBook().data.map((entry) =>
    isSameSite(entry, site) && !entry.name ? { ...entry, name } : entry,
  )
  trySave({ data })
}

/** A recent site stays in the recent list, without its password. */
export function removeFromAddressBook(id: string): void {
  if (getRecentSites().some((entry) => entry.id === id)) {
    updateEntry(id, { inAddressBook: false, password: '' })
  } else {
    saveAddressBookEntries(readAddressBook().data.filter((entry) => entry.id !== id))
  }
}

/** Also the way out for whoever has forgotten the password. The recent sites stay. */
export function clearAddressBook(): void {
  saveAddressBookEntries(
    getRecentSites().map((entry) => ({ ...entry, inAddressBook: false, password: undefined })),
  )
  removeAddressBookHash()
}

/** An entry that is neither visited nor in the book yet. It never takes the site's password. */
export function createEntry({ protocol, name, ipAddress, user }: Site): AddressBookEntry {
  const id = createUuid()
  return { id, protocol, name, ipAddress, user, lastAccessed: EMPTY_VALUE, inAddressBook: false }
}

export function updateEntry(id: string, changes: Partial<AddressBookEntry>): void {
  saveAddressBookEntries(
    readAddressBook().data.map((entry) => (entry.id === id ? { ...entry, ...changes } : entry)),
  )
}

export function isSameSite(a: SiteIdentity, b: SiteIdentity): boolean {
  return toUnitAddress(a.ipAddress) === toUnitAddress(b.ipAddress) && a.user === b.user
}

function isEntry(entry: Partial<AddressBookEntry> | null): boolean {
  return typeof entry?.ipAddress === 'string' && typeof entry.user === 'string'
}

/** Address and user are all that a site needs. The order of the fields is that of export files. */
function repairEntry(entry: AddressBookEntry): AddressBookEntry {
  const { id, protocol, name, ipAddress, user, lastAccessed, inAddressBook, password, ...rest } =
    entry
  const isKnownProtocol = PROTOCOL_OPTIONS.some(({ value }) => value === protocol?.value)
  return {
    // Not a random one: it has to be the same at the next reading.
    id: id || `${user}@${ipAddress}`,
    protocol: isKnownProtocol ? protocol : PROTOCOL_OPTIONS[0],
    ...(typeof name === 'string' && { name }),
    ipAddress: toUnitAddress(ipAddress),
    user,
    lastAccessed: Number.isNaN(Date.parse(lastAccessed)) ? EMPTY_VALUE : lastAccessed,
    inAddressBook: Boolean(inAddressBook),
    ...(typeof password === 'string' && { password }),
    ...rest,
  }
}

/** For what the user asked for, and would believe saved. */
function save(changes: Partial<AddressBookFile>): void {
  if (!trySave(changes)) throw new Error('t4008')
  backupAddressBookToCookie()
}

/** For bookkeeping, which a full store must not turn into a failed login. */
function trySave(changes: Partial<AddressBookFile>): boolean {
  const before = readAddressBook()
  if (!persistentStore.setJson(STORE_KEY, { ...before, ...changes })) return false
  retirePasswords(before.data, changes.data ?? before.data)
  // A visit starts no cookie: pages that a unit serves would send it along with every command.
  if (getCookie(BOOK_COOKIE)) backupAddressBookToCookie()
  return true
}
