import { aesDecryptText, aesEncryptText } from '@/lib/cipher'
import { sha256Hex } from '@/lib/digest'
import {
  type AddressBookEntry,
  createEntry,
  findAddressBookEntry,
  getAddressBookHash,
  isInAddressBook,
  isSameSite,
  readAddressBook,
  type Site,
  saveAddressBookEntries,
  saveAddressBookHash,
  updateEntry,
} from './entries'

/** A site as the user types it, with its password in clear. */
export interface SiteWithPassword extends Site {
  password: string
}

/** Gives the password back when it is accepted. The first one accepted becomes the book's. */
export function checkAddressBookPassword(password: string | null | undefined): string {
  if (password === undefined || password === null) return ''
  if (!password) throw new Error('t3516')

  const hash = getAddressBookHash()
  if (hash) {
    if (sha256Hex(password) !== hash) throw new Error('t3486')
  } else {
    if (!isAllowedPassword(password)) throw new Error('t3484')
    saveAddressBookHash(sha256Hex(password))
  }
  return password
}

/** A site that is already a recent one keeps its entry, and with it the time of its last visit. */
export function addSiteToAddressBook(site: SiteWithPassword, addressBookPassword: string): void {
  if (isInAddressBook(site)) throw new Error('t3487')

  const { data } = readAddressBook()
  const recent = data.find((entry) => isSameSite(entry, site))
  const membership = joinBook(site.password, addressBookPassword)
  if (recent) {
    updateEntry(recent.id, {
      protocol: site.protocol,
      name: site.name || recent.name,
      ...membership,
    })
  } else {
    saveAddressBookEntries([...data, { ...createEntry(site), ...membership }])
  }
}

export function addEntryToAddressBook(
  { id, name }: Pick<AddressBookEntry, 'id' | 'name'>,
  password: string,
  addressBookPassword: string,
): void {
  updateEntry(id, { ...(name && { name }), ...joinBook(password, addressBookPassword) })
}

export function editAddressBookEntry(
  id: string,
  { protocol, name, ipAddress, user, password }: SiteWithPassword,
  addressBookPassword: string,
): void {
  const stored = findAddressBookEntry(id)
  if (!stored) throw new Error('t3475')
  // Encrypted anew, an old password would pass for a changed one on the other scheme's page.
  const isUnchanged =
    isSameSite(stored, { ipAddress, user }) &&
    decryptSitePassword(stored, addressBookPassword) === password
  const encrypted = isUnchanged
    ? stored.password
    : encryptSitePassword(password, addressBookPassword)
  updateEntry(id, { protocol, name, ipAddress, user, password: encrypted })
}

/** An empty password stays empty, so that a merge can tell it from a real one. */
export function encryptSitePassword(password: string, addressBookPassword: string): string {
  return password && aesEncryptText(password, addressBookPassword)
}

/**
 * A password that does not decrypt counts as empty. A book carried over from the other scheme may
 * have been written under another address-book password.
 */
export function decryptSitePassword(
  { password = '' }: Pick<AddressBookEntry, 'password'>,
  addressBookPassword: string,
): string {
  try {
    return aesDecryptText(password, addressBookPassword)
  } catch {
    return ''
  }
}

function joinBook(password: string, addressBookPassword: string) {
  return { inAddressBook: true, password: encryptSitePassword(password, addressBookPassword) }
}

function isAllowedPassword(password: string): boolean {
  return /^\d+$/.test(password) || /^(?=.*\d)(?=.*[a-z])[a-z\d@&*]+$/i.test(password)
}
