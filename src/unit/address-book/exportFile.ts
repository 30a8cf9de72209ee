import { aesDecryptText, aesEncryptText } from '@/lib/cipher'
import { sha256Hex } from '@/lib/digest'
import {
  ADDRESS_BOOK_VERSION,
  type AddressBookEntry,
  type AddressBookFile,
  getAddressBookEntries,
  getAddressBookHash,
} from './entries'
import { decryptSitePassword, encryptSitePassword } from './passwords'

/** The book as a file holds it: there the user names are encrypted too. */
export function buildAddressBookExport(addressBookPassword: string): AddressBookFile {
  return {
    version: ADDRESS_BOOK_VERSION,
    data: getAddressBookEntries().map((entry) => ({
      ...entry,
      user: aesEncryptText(entry.user, addressBookPassword),
      // An import refuses the whole file when one password is the empty text.
      password: entry.password || aesEncryptText('', addressBookPassword),
    })),
    hash: getAddressBookHash(),
  }
}

/** Such as address_book_2024_03_05_14_07_09.json, in UTC. */
export function buildAddressBookFileName(now = new Date()): string {
  return `address_book_${now.toISOString().slice(0, 19).replace(/\D/g, '_')}.json`
}

export function parseAddressBookFile(text: string): AddressBookFile {
  const { version, data, hash }: Partial<AddressBookFile> = parseJson(text) ?? {}
  if (!version || !Array.isArray(data) || !hasCompleteCredentials(data)) throw new Error('t3477')
  if (data.length === 0) throw new Error('t3515')
  if (hasEncryptedUsers(version) && !hash) throw new Error('t3477')
  return { version, data, hash }
}

export function hasCompleteCredentials(
  entries: readonly (Partial<AddressBookEntry> | null)[],
): boolean {
  return entries.every((entry) =>
    [entry?.user, entry?.password, entry?.ipAddress].every(
      (field) => typeof field === 'string' && field !== '',
    ),
  )
}

export function checkImportedFilePassword({ hash }: AddressBookFile, filePassword: string): void {
  if (hash && sha256Hex(filePassword) !== hash) throw new Error('t3497')
}

/** A file's entries as this book stores them. A file without a password holds clear passwords. */
export function convertImportedSites(
  sites: readonly AddressBookEntry[],
  filePassword: string,
  addressBookPassword: string,
  fileVersion: string,
): AddressBookEntry[] {
  return sites.map((site) => {
    const password = filePassword ? decryptSitePassword(site, filePassword) : site.password
    return {
      ...site,
      user: hasEncryptedUsers(fileVersion) ? decryptUser(site.user, filePassword) : site.user,
      inAddressBook: true,
      password: encryptSitePassword(password ?? '', addressBookPassword),
    }
  })
}

function parseJson(text: string) {
  try {
    return JSON.parse(text)
  } catch (cause) {
    throw new Error('t3477', { cause })
  }
}

function hasEncryptedUsers(fileVersion: string): boolean {
  return Number(fileVersion) > 1
}

function decryptUser(user: string, filePassword: string): string {
  try {
    return aesDecryptText(user, filePassword)
  } catch (cause) {
    throw new Error('t3477', { cause })
  }
}
