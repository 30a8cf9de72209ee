import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { persistentStore } from '@/lib/stores'
import {
  backupAddressBookToCookie,
  clearAddressBook,
  createEntry,
  getAddressBookEntries,
  getAddressBookHash,
  getRecentSites,
  nameUnnamedSite,
  readAddressBook,
  recordSiteAccess,
  removeAddressBookHash,
  removeFromAddressBook,
} from './entries'
import {
  buildAddressBookExport,
  buildAddressBookFileName,
  checkImportedFilePassword,
  convertImportedSites,
  parseAddressBookFile,
} from './exportFile'
import {
  mergeImportedSites,
  restoreAddressBookFromCookie,
  setCredentialsCookie,
  takeCredentialsCookie,
} from './handOver'
import {
  addSiteToAddressBook,
  checkAddressBookPassword,
  decryptSitePassword,
  editAddressBookEntry,
} from './passwords'

const cookies = vi.hoisted(() => new Map<string, string>())
vi.mock('@/lib/cookies', () => ({
  getCookie: (name: string) => cookies.get(name),
  setCookie: (name: string, value: string) => cookies.set(name, value),
  deleteCookie: (name: string) => cookies.delete(name),
}))

const site = (host: string, password = `secret of ${host}`) => ({
  protocol: { label: 'HTTPS', value: 'https:' },
  ipAddress: `${host}.test`,
  user: 'Supervisor',
  password,
})

function visit(...hosts: string[]) {
  for (const host of hosts) {
    vi.advanceTimersByTime(1000)
    recordSiteAccess(site(host))
  }
}

/** Starts over, as another installation or the other scheme would, with a book of these sites. */
function startBook(bookPassword: string, ...sites: ReturnType<typeof site>[]) {
  const carried = cookies.get('adrb')
  persistentStore.clear()
  checkAddressBookPassword(bookPassword)
  for (const each of sites) addSiteToAddressBook(each, bookPassword)
  // That book was there before the cookie came.
  if (carried) cookies.set('adrb', carried)
}

const passwordsUnder = (bookPassword: string) =>
  Object.fromEntries(
    getAddressBookEntries().map((entry) => [
      entry.ipAddress,
      decryptSitePassword(entry, bookPassword),
    ]),
  )
const storedHosts = () =>
  readAddressBook()
    .data.map(({ ipAddress }) => ipAddress[0])
    .join('')

beforeEach(() => {
  vi.useFakeTimers()
  persistentStore.clear()
  cookies.clear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

describe('the address-book password', () => {
  test.each(['a1', '1234', 'A1@&*'])('%j is accepted, and then the only one', (password) => {
    expect(checkAddressBookPassword(password)).toBe(password)
    expect(() => checkAddressBookPassword('other1')).toThrow('t3486')
    removeAddressBookHash()
    expect(checkAddressBookPassword('other1')).toBe('other1')
  })

  test.each([
    ['', 't3516'],
    ['letters', 't3484'],
    ['12@', 't3484'],
    ['a1!', 't3484'],
  ])('%j is refused with %s', (password, key) => {
    expect(() => checkAddressBookPassword(password)).toThrow(key)
    expect(getAddressBookHash()).toBe('')
  })
})

describe('entries', () => {
  test('five recent sites are listed, and one surplus site is forgotten at each call', () => {
    visit(...'abcdefg', 'c')
    expect(getRecentSites().map(({ ipAddress }) => ipAddress[0])).toEqual([...'cgfed'])
    expect(storedHosts()).toBe('acdefg')
  })

  test('a site of the book is not forgotten, and no password is stored in clear', () => {
    startBook('a1', site('a'))
    visit(...'abcdef')
    getRecentSites()
    expect(storedHosts()).toBe('abcdef')
    expect(persistentStore.get('addressbook')).not.toContain('secret')
  })

  test('a recent site joins the book as the same entry, once, and leaves it as a recent site', () => {
    visit('a')
    nameUnnamedSite(site('a'), 'Store 7')
    nameUnnamedSite(site('a'), 'Another name')
    const id = getRecentSites()[0]?.id ?? ''
    const overHttp = { ...site('a'), protocol: { label: 'HTTP', value: 'http:' } }

    addSiteToAddressBook(site('a'), 'a1')
    expect(readAddressBook().data).toMatchObject([{ id, name: 'Store 7', inAddressBook: true }])
    expect(() => addSiteToAddressBook(overHttp, 'a1')).toThrow('t3487')

    removeFromAddressBook(id)
    expect(readAddressBook().data).toMatchObject([{ id, inAddressBook: false, password: '' }])
  })

  test('an entry is edited, and deleted when it was never visited', () => {
    startBook('a1', site('a'), site('b'))
    const [a = '', b = ''] = getAddressBookEntries().map(({ id }) => id)
    editAddressBookEntry(a, site('c', 'new'), 'a1')
    removeFromAddressBook(b)

    expect(storedHosts()).toBe('c')
    expect(passwordsUnder('a1')).toEqual({ 'c.test': 'new' })
  })

  test('an address loses its scheme and path, whether it is added, edited or was stored', () => {
    const pasted = (host: string) => ({ ...site(host), ipAddress: `https://${host}.test/#/login` })
    persistentStore.setJson('addressbook', { data: [{ ...pasted('a'), inAddressBook: true }] })
    addSiteToAddressBook(pasted('b'), 'a1')
    expect(() => addSiteToAddressBook(pasted('b'), 'a1')).toThrow('t3487')
    editAddressBookEntry(getAddressBookEntries()[1]?.id ?? '', pasted('c'), 'a1')
    mergeImportedSites(convertImportedSites([createEntry(pasted('c'))], '', 'a1', '1'))

    expect(Object.keys(passwordsUnder('a1'))).toEqual(['a.test', 'c.test'])
    expect(storedHosts()).toBe('ac')
  })

  test.each(['{', 'null', '{"data":7}', '{"data":[null,{}]}'])(
    'the record %s counts as empty',
    (text) => {
      persistentStore.set('addressbook', text)
      visit('a')
      expect(storedHosts()).toBe('a')
    },
  )

  test('a full store fails a save, but not a visit', () => {
    vi.spyOn(persistentStore, 'setJson').mockReturnValue(false)
    expect(() => addSiteToAddressBook(site('a'), 'a1')).toThrow('t4008')
    expect(() => visit('a')).not.toThrow()
  })
})

describe('export files', () => {
  function importFile(text: string, filePassword: string, bookPassword: string) {
    const file = parseAddressBookFile(text)
    checkImportedFilePassword(file, filePassword)
    mergeImportedSites(convertImportedSites(file.data, filePassword, bookPassword, file.version))
  }

  test('a book moves to an installation with another password', () => {
    startBook('a1', site('a'), site('b'), site('c'))
    visit('c', 'x')
    const text = JSON.stringify(buildAddressBookExport('a1'))
    expect(text).not.toMatch(/Supervisor|secret|x\.test/)

    startBook('b2', site('a', 'outdated'))
    visit('b')
    expect(() => importFile(text, 'b2', 'b2')).toThrow('t3497')
    importFile(text, 'a1', 'b2')

    expect(passwordsUnder('b2')).toEqual({
      'a.test': 'secret of a',
      'b.test': 'secret of b',
      'c.test': 'secret of c',
    })
    expect(getRecentSites()).toMatchObject([{ ipAddress: 'b.test' }])
  })

  test('a site that was edited since the export comes back as an entry of its own', () => {
    startBook('a1', site('a'))
    const file = buildAddressBookExport('a1')
    editAddressBookEntry(file.data[0]?.id ?? '', site('b'), 'a1')
    importFile(JSON.stringify(file), 'a1', 'a1')
    expect(new Set(getAddressBookEntries().map(({ id }) => id)).size).toBe(2)
  })

  test('a site whose password was lost does not spoil the export of the others', () => {
    startBook('a1', site('a', ''), site('b'))
    const text = JSON.stringify(buildAddressBookExport('a1'))
    startBook('b2')
    importFile(text, 'a1', 'b2')
    expect(passwordsUnder('b2')).toEqual({ 'a.test': '', 'b.test': 'secret of b' })
  })

  test.each([null, { label: 'HTTP', value: 'javascript:' }])(
    'an entry with the scheme %j is opened over HTTP',
    (protocol) => {
      const entry = { ...site('a'), protocol }
      importFile(JSON.stringify({ version: '1', data: [entry] }), '', 'a1')
      expect(getAddressBookEntries()).toMatchObject([{ protocol: { value: 'http:' } }])
    },
  )

  test('a file of version 1 holds clear names', () => {
    importFile(
      JSON.stringify({ version: '1', data: [{ ...site('a'), inAddressBook: true }] }),
      '',
      'a1',
    )
    expect(getAddressBookEntries()).toMatchObject([{ user: 'Supervisor' }])
    expect(passwordsUnder('a1')).toEqual({ 'a.test': 'secret of a' })
  })

  test.each([
    [null, 't3477'],
    [{ data: [site('a')] }, 't3477'],
    [{ version: '1', data: [site('a', '')] }, 't3477'],
    [{ version: '1.1', data: [site('a')] }, 't3477'],
    [{ version: '1.1', data: [] }, 't3515'],
  ])('%j is refused with %s', (file, key) => {
    expect(() => parseAddressBookFile(JSON.stringify(file))).toThrow(key)
  })

  test('a text that is no JSON is refused like any other wrong file', () => {
    expect(() => parseAddressBookFile('name;address')).toThrow('t3477')
  })

  test('the file is named after the time in UTC', () => {
    const name = buildAddressBookFileName(new Date('2024-03-05T14:07:09.500Z'))
    expect(name).toBe('address_book_2024_03_05_14_07_09.json')
  })
})

describe('the other scheme', () => {
  test('takes over sites and visits, but no visit erases a password', () => {
    startBook('a1', site('a', 'changed'))
    visit('b')
    backupAddressBookToCookie()
    startBook('a1', site('a'), site('b'))
    restoreAddressBookFromCookie()

    expect(passwordsUnder('a1')).toEqual({ 'a.test': 'changed', 'b.test': 'secret of b' })
    expect(cookies.size).toBe(0)
  })

  test('under another address-book password it keeps its own passwords', () => {
    startBook('a1', site('a', 'foreign'), site('b'))
    backupAddressBookToCookie()
    startBook('b2', site('a'))
    restoreAddressBookFromCookie()

    expect(passwordsUnder('b2')).toEqual({ 'a.test': 'secret of a', 'b.test': '' })
  })

  describe.each([
    ['a new password', (id: string) => editAddressBookEntry(id, site('a', 'new'), 'a1')],
    ['a new address', (id: string) => editAddressBookEntry(id, site('b', 'old'), 'a1')],
    ['a removal', removeFromAddressBook],
    ['clearing the book', clearAddressBook],
  ])('%s', (_, change) => {
    test.each(['before', 'after'])('is not undone by an old copy written %s it', (when) => {
      startBook('a1', site('a', 'old'))
      visit('a')
      backupAddressBookToCookie()
      const oldCopy = cookies.get('adrb') ?? ''
      change(getAddressBookEntries()[0]?.id ?? '')
      const changed = passwordsUnder('a1')
      expect(cookies.get('adrb')).not.toBe(oldCopy)

      if (when === 'after') cookies.set('adrb', oldCopy)
      restoreAddressBookFromCookie()
      expect(passwordsUnder('a1')).toEqual(changed)
    })
  })

  test('gets a changed password even after a reload here, and a renaming there is no change', () => {
    startBook('a1', site('a', 'old'))
    const id = getAddressBookEntries()[0]?.id ?? ''
    const otherBook = readAddressBook()
    editAddressBookEntry(id, site('a', 'new'), 'a1')
    restoreAddressBookFromCookie()
    const carried = cookies.get('adrb') ?? ''

    persistentStore.clear()
    persistentStore.setJson('addressbook', otherBook)
    editAddressBookEntry(id, { ...site('a', 'old'), name: 'Renamed' }, 'a1')
    expect(getAddressBookEntries()[0]?.password).toBe(otherBook.data[0]?.password)
    cookies.set('adrb', carried)
    restoreAddressBookFromCookie()
    expect(passwordsUnder('a1')).toEqual({ 'a.test': 'new' })
  })

  test('is handed the site to open once, and never its password', () => {
    const identity = { ipAddress: 'a.test', user: 'Supervisor' }
    setCredentialsCookie(site('a'))
    expect(cookies.get('crd')).toBe(JSON.stringify(identity))

    cookies.set('crd', JSON.stringify(site('a')))
    expect(takeCredentialsCookie()).toEqual(identity)
    expect(takeCredentialsCookie()).toBeUndefined()
  })
})
