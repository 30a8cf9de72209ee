/*
 * Tests the address book of the login page, whose entries lie in the browser's localStorage with
 * passwords encrypted under a password of the book's own. Some tests build the book through its
 * dialogs, others write a record with `storeBook` and see how the app copes with it. Seeded
 * records are encrypted and hashed with `BOOK_PASSWORD`, so a test must answer prompts with that
 * one to open them. Where a password could leak or be lost, the tests read the stores, cookies or
 * exported file directly instead of trusting the screen.
 */
import type { Page } from 'playwright'
import { expect } from 'vitest'
import { aesDecryptText, aesEncryptText } from '@/lib/cipher'
import { sha256Hex } from '@/lib/digest'
import { olderSite } from '../simulator/sites/smallSites'
import { USERS } from '../simulator/sites/users'
import {
  addressBook,
  entryDialog,
  passwordPrompt,
  recentSites,
  waitForNotice,
} from './pages/addressBook'
import { logIn, loginPage } from './pages/loginPage'
import { type App, test } from './support/fixtures'

/**
 * Used both to answer prompts and to encrypt the seeded records, so the two always fit together.
 */
const BOOK_PASSWORD = 'Cold@2024'
const { user, password } = USERS.supervisor

test('a login becomes a recent site, which fills the form in and can join the book', async ({
  openApp,
}) => {
  const app = await openApp()
  const { page } = app
  const { host } = app.site.units[0]
  const recents = recentSites(page)
  const login = loginPage(page)
  await logIn(app)
  // After the reload only what the browser has stored can bring the site back into the list.
  await page.reload()

  await recents.open()
  await recents.addButton('Store 7').click()
  // Two prompts follow each other: the book has no password yet, and a recent site does not hold
  // the one for its login.
  await passwordPrompt(page).answer(BOOK_PASSWORD, 'Create an address book password')
  await passwordPrompt(page).answer(password, 'Enter the password of the site')
  await waitForNotice(page, 'success', 'has been added')
  expect(await recents.addButton('Store 7').isDisabled()).toBe(true)

  await recents.logInButton('Store 7').click()
  await expect.poll(() => login.user.inputValue()).toBe(user)
  expect(await login.address.innerText()).toContain(host)
  // A recent site fills in address and user only; the password stays empty until the book supplies
  // it.
  expect(await login.password.inputValue()).toBe('')

  await expectLoginFromBook(app, BOOK_PASSWORD, 'Store 7')
})

test('the book is given a password, filled, sorted, searched, edited and thinned out', async ({
  openApp,
}) => {
  const { page } = await openApp()
  const book = addressBook(page, BOOK_PASSWORD)
  const entry = entryDialog(page)
  const north = { name: 'north', address: 'north.test', user: 'Ann', password: 'first' }
  await book.open()
  expect(await book.buttons.add.isDisabled()).toBe(true)

  await book.buttons.createPassword.click()
  // Refused for want of a digit. The prompt stays open, so the next answer goes straight into it.
  await passwordPrompt(page).answer('letters')
  await waitForNotice(page, 'error', 'at least one letter and one digit')
  await passwordPrompt(page).answer(BOOK_PASSWORD)

  // Added before "north", so that the sorting below has an order to change.
  await book.add({ name: 'Quay', address: 'quay.test:8080', user: 'Bob', password: 'second' })
  await book.add(north)
  await book.startAdding()
  // A user name of blanks counts as missing. The dialog stays open after each refusal, and the
  // following saves correct the same entry.
  await entry.save({ ...north, user: ' ' })
  await entry.dialog.getByText('User name is required.').waitFor()
  await entry.save(north)
  await waitForNotice(page, 'error', 'already in the address book')
  // With a new address it is no duplicate any more, and an empty name is allowed: the list shows
  // it as "-".
  await entry.save({ name: '', address: 'south.test' })

  await book.sortBy('Name')
  // The order ignores case. By character codes the capital Q would come before the small n.
  await expect.poll(book.names).toEqual(['-', 'north', 'Quay'])
  // Matches the user "Bob" of the entry, so the search covers more than names and ignores case as
  // well.
  await book.search.fill('bob')
  await expect.poll(book.names).toEqual(['Quay'])

  await book.startEditing('Quay')
  expect(await entry.password.inputValue()).toBe('second')
  await entry.save({ name: 'Harbour' })
  // The search for "bob" is still active, and the renamed entry stays listed because its user has
  // not changed.
  await expect.poll(book.names).toEqual(['Harbour'])

  await book.search.clear()
  await book.remove('south.test')
  await book.startEditing('north')
  await entry.removeButton.click()
  // Removal from within the dialog asks for the book password again before the entry goes.
  await passwordPrompt(page).answer(BOOK_PASSWORD)
  await entry.dialog.waitFor({ state: 'detached' })
  await expect.poll(book.names).toEqual(['Harbour'])
})

test('a login that the browser has saved gets into no password of the address book', async ({
  prepareApp,
}) => {
  const { page, url } = await prepareApp()
  // As Firefox does with every password field that asks for no new one, be it "off".
  await page.addInitScript(() => {
    // The setter of the prototype gets past a `value` property that a framework may have put on
    // the field itself. The input event then tells the app of the change, as real typing would.
    const { set } = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value') ?? {}
    new MutationObserver(() => {
      // The class marks fields already filled. Without it, each later change of the page would
      // overwrite what the test has typed.
      const fields = '[type=password]:not([autocomplete=new-password], .filled)'
      for (const field of document.querySelectorAll(fields)) {
        field.classList.add('filled')
        set?.call(field, 'saved')
        field.dispatchEvent(new Event('input', { bubbles: true }))
      }
    }).observe(document, { childList: true, subtree: true })
  })
  // An init script runs only in documents loaded after it was added, so the page is opened here
  // and not earlier.
  await page.goto(url)
  // Proves that the imitation works; otherwise the empty fields below would show nothing.
  await expect.poll(() => loginPage(page).password.inputValue()).toBe('saved')

  const book = addressBook(page, BOOK_PASSWORD)
  await book.open()
  await book.buttons.createPassword.click()
  expect(await passwordPrompt(page).input.inputValue()).toBe('')
  await passwordPrompt(page).answer(BOOK_PASSWORD)
  await book.startAdding()
  expect(await entryDialog(page).password.inputValue()).toBe('')
})

test('a wrong book password opens nothing, and the right one can follow it', async ({
  openApp,
}) => {
  const { page, site } = await openApp()
  const [main] = site.units
  await storeBook(page, [storedSite('Store 7', main.host)])
  // This helper answers the app's prompt with the wrong password.
  const book = addressBook(page, 'Wrong1')
  await book.open()

  await book.logIn('Store 7')
  await waitForNotice(page, 'error', 'The address book password is wrong')
  // The unit has received nothing, so the password is checked before any login is sent.
  expect(main.log).toEqual([])

  // The prompt is still open after the refusal and takes the right password without a new start.
  await passwordPrompt(page).answer(BOOK_PASSWORD)
  await page.waitForURL(/#\/$/)
})

test('an exported book logs in from another browser, under that browser’s password', async ({
  openApp,
}) => {
  const [office, laptop] = [await openApp(), await openApp()]
  // The address is that of the laptop's unit, since the login from the imported book takes place
  // there.
  const { host } = laptop.site.units[0]
  const source = addressBook(office.page, BOOK_PASSWORD)
  await source.open()
  await source.createPassword()
  await source.add({ protocol: 'HTTPS', name: 'Store 7', address: host, user, password })

  const file = await source.exportFile()
  const { data, ...head } = JSON.parse(file.text)
  // A year and five groups of two digits, as in address_book_2024_03_09_14_05_59.json.
  expect(file.name).toMatch(/^address_book_\d{4}(_\d\d){5}\.json$/)
  // `head` is all but the entries, so this also rules out any further field beside version and
  // hash.
  expect(head).toEqual({ version: '1.1', hash: sha256Hex(BOOK_PASSWORD) })
  // Joined into one string, the keys are compared in their order too.
  expect(Object.keys(data[0]).join()).toBe(
    'id,protocol,name,ipAddress,user,lastAccessed,inAddressBook,password',
  )
  expect(aesDecryptText(data[0].user, BOOK_PASSWORD)).toBe(user)
  expect(file.text).not.toContain(password)

  const target = addressBook(laptop.page, '4711')
  await target.open()
  await target.createPassword()
  await target.importFile(file.text)
  // The import needs the password under which the file was exported. The laptop's own one is
  // refused first, and the prompt stays for a second try.
  await passwordPrompt(laptop.page).answer('4711', 'imported address book')
  await waitForNotice(laptop.page, 'error', 'imported address book is wrong')
  await passwordPrompt(laptop.page).answer(BOOK_PASSWORD)
  await expect.poll(target.names).toEqual(['Store 7'])

  await laptop.page.reload()
  // The laptop's password now opens the entry, so the import must have encrypted it anew.
  await expectLoginFromBook(laptop, '4711', 'Store 7')
})

test('a bad file is refused and changes nothing; a bare old one is taken in', async ({
  openApp,
}) => {
  const { page } = await openApp()
  await storeBook(page, [storedSite('Kept', 'kept.test')])
  const book = addressBook(page, BOOK_PASSWORD)
  await book.open()
  // A snapshot of both stores, so that a refused file leaving any trace would show.
  const before = await readStores(page)

  for (const [text, message] of [
    ['<html>', /not a valid address book/],
    ['{"version":"1","data":[{"ipAddress":"a.test","user":"Ann"}]}', /not a valid address book/],
    ['{"version":"1.1","data":[]}', /is empty/],
  ] as const) {
    await book.importFile(text)
    await waitForNotice(page, 'error', message)
  }
  expect(await readStores(page)).toBe(before)

  // Unlike the refused file, its version is the number 1. It has no hash and holds its password in
  // clear text, which is taken over as it is.
  await book.importFile(
    '{"version":1,"data":[{"ipAddress":"a.test","user":"Ann","password":"x1"}]}',
  )
  // The entry came without a name and is found by its address.
  await book.startEditing('a.test')
  expect(await entryDialog(page).password.inputValue()).toBe('x1')
})

test('what is left of a damaged book stays usable', async ({ openApp }) => {
  const { page, site } = await openApp()
  const book = addressBook(page, BOOK_PASSWORD)
  // JSON that breaks off in the middle is treated like no book at all: a password can be created
  // again.
  await page.evaluate(() => localStorage.setItem('addressbook', '{"data":[{'))
  await book.open()
  await book.buttons.createPassword.waitFor()
  await book.buttons.close.click()

  // Readable JSON with bad contents: an entry that is null, fields of the wrong type, and a
  // password that cannot be decrypted.
  await storeBook(page, [
    null,
    { ipAddress: 'bare.test', user: 'Ann', inAddressBook: true, name: {}, lastAccessed: 'never' },
    { ...storedSite('Store 7', site.units[0].host), password: 'not a cipher text' },
  ])
  await book.open()
  // The null entry is dropped, and a name that is no text is shown as "-".
  expect(await book.names()).toEqual(['-', 'Store 7'])
  await book.remove('bare.test')
  await expect.poll(book.names).toEqual(['Store 7'])

  // As the password cannot be recovered, the login form is filled with the user and left without a
  // password, instead of a login being tried.
  await book.logIn('Store 7')
  await expect.poll(() => loginPage(page).user.inputValue()).toBe(user)
  expect(await loginPage(page).password.inputValue()).toBe('')
})

test('clearing leaves the recent sites without passwords; Enter on Cancel clears nothing', async ({
  openApp,
}) => {
  const { page } = await openApp()
  // A real time of access makes this a recent site; the other entry keeps the "-" of `storedSite`.
  const visited = { ...storedSite('Visited', 'a.test'), lastAccessed: '2024-01-02T03:04:05.678Z' }
  await storeBook(page, [visited, storedSite('Never visited', 'b.test')])
  const book = addressBook(page, BOOK_PASSWORD)
  await book.open()

  await book.buttons.clear.click()
  // The key has to act on the focused button and not as the dialog's confirmation.
  await book.clearDialog.getByRole('button', { name: 'Cancel' }).press('Enter')
  await book.clearDialog.waitFor({ state: 'detached' })
  expect(await book.names()).toHaveLength(2)

  await book.buttons.clear.click()
  // The same key on the dialog itself does confirm.
  await book.clearDialog.press('Enter')
  await book.buttons.createPassword.waitFor()
  expect(await book.names()).toEqual([])
  expect(await readStores(page)).not.toMatch(/password|hash/)

  await book.buttons.close.click()
  // Only the visited site outlives the book, and it can be added again.
  expect(await recentSites(page).names()).toEqual(['Visited'])
  await expect.poll(() => recentSites(page).addButton('Visited').isEnabled()).toBe(true)
})

test('a site of the other scheme opens in a new tab, and no password travels in clear', async ({
  openApp,
}) => {
  const app = await openApp({ site: olderSite() })
  const { page } = app
  const { host } = app.site.units[0]
  // The page runs on https while the site to be added speaks HTTP, which forces the change of
  // scheme.
  await page.goto(app.url.replace('http:', 'https:'))
  const book = addressBook(page, BOOK_PASSWORD)
  await book.open()
  await book.createPassword()
  await book.add({ protocol: 'HTTP', name: 'Corner Market', address: host, user, password })

  // The new tab deletes the cookies as it starts, so it has to wait until they have been read.
  const context = page.context()
  let cookies: Record<string, string> = {}
  await context.route(app.url, async (route) => {
    const jar = await context.cookies()
    // The values are decoded, or a password with special characters could slip through the search
    // below in its encoded form.
    cookies = Object.fromEntries(jar.map(({ name, value }) => [name, decodeURIComponent(value)]))
    await route.fallback()
  })
  // The wait for the tab is set up before the login is triggered, so the event cannot be missed.
  const [tab] = await Promise.all([context.waitForEvent('page'), book.logIn('Corner Market')])
  await expect.poll(() => loginPage(tab).user.inputValue()).toBe(user)
  expect(tab.url()).toBe(`${app.url}#/login`)
  expect(await loginPage(tab).address.innerText()).toContain(host)
  expect(await loginPage(tab).password.inputValue()).toBe('')

  // localStorage is separate for each scheme. That the new tab finds the entry shows that the book
  // has come across, still locked by its password.
  await expectLoginFromBook({ ...app, page: tab }, BOOK_PASSWORD, 'Corner Market')
  expect(cookies.crd).toBe(JSON.stringify({ ipAddress: host, user }))
  // Everything that could carry a secret, from the cookies to the stores of both tabs, is searched
  // as one text.
  const traces = [...Object.values(cookies), await readStores(page), await readStores(tab)]
  expect(traces.join()).not.toContain(password)
  expect(traces.join()).not.toContain(BOOK_PASSWORD)
})

test("a login on the other scheme's page brings back no old password", async ({ openApp }) => {
  const app = await openApp()
  const { page } = app
  const book = addressBook(page, BOOK_PASSWORD)
  await book.open()
  await book.createPassword()
  // The address is given with scheme and slash; further down it reads back as the bare host.
  await book.add({ name: 'Store 9', address: 'http://store9.test/', user, password: 'old' })

  // A page of the same context shares the cookies but, on http, not the localStorage. It is loaded
  // while the password is still "old" and logs in only after the change, so it could hand the old
  // one back.
  const other = { ...app, page: await page.context().newPage() }
  await other.page.goto(app.url.replace('https:', 'http:'))
  await loginPage(other.page).form.waitFor()

  await page.bringToFront()
  await book.startEditing('Store 9')
  expect(await entryDialog(page).address.inputValue()).toBe('store9.test')
  await entryDialog(page).save({ password: 'new' })
  await entryDialog(page).dialog.waitFor({ state: 'detached' })

  await other.page.bringToFront()
  await logIn(other)
  // The reload must not come before the other page's login has reached the cookies, or the test
  // would pass without trying anything.
  await expect.poll(() => page.evaluate('document.cookie')).toContain('127.0.0.1')
  await other.page.close()
  await page.reload()
  await book.open()
  await book.startEditing('Store 9')
  expect(await entryDialog(page).password.inputValue()).toBe('new')
})

test('what another window has stored meanwhile is not undone', async ({ openApp }) => {
  const { page } = await openApp()
  const book = addressBook(page, BOOK_PASSWORD)
  const entry = entryDialog(page)
  const store8 = storedSite('Store 8', 'b.test')
  // The parameter `password` hides the supervisor's of the same name. The write comes from the
  // page itself and so raises no storage event there: the app learns of it only by reading again.
  const storeElsewhere = (name: string, password: string, ...others: object[]) => {
    // The fixed id keeps it the same entry for the app, whatever its name.
    const site = { ...storedSite(name, 'a.test'), id: 'a' }
    return storeBook(page, [
      { ...site, password: aesEncryptText(password, BOOK_PASSWORD) },
      ...others,
    ])
  }
  const storedPassword = async () => {
    const { data } = await page.evaluate(() => JSON.parse(localStorage.addressbook))
    // Relies on the entry of `storeElsewhere` being the first.
    return aesDecryptText(data[0].password, BOOK_PASSWORD)
  }
  await storeElsewhere('Store 7', 'old', store8)
  await book.open()

  await storeElsewhere('Store 7', 'new', store8)
  await book.startEditing('Store 7')
  expect(await entry.password.inputValue()).toBe('new')
  await storeElsewhere('Store 7', 'newer', store8)
  // Only the name was edited. Saving must keep the password stored meanwhile and not write back
  // the "new" that the dialog had loaded.
  await entry.save({ name: 'Harbour' })
  await entry.dialog.waitFor({ state: 'detached' })
  expect(await storedPassword()).toBe('newer')

  await book.startEditing('Harbour')
  await storeElsewhere('Harbour', 'theirs', store8)
  // Here both sides changed the password. The first save is refused and leaves "theirs" in place;
  // a second one, after the notice, overrides it.
  await entry.save({ password: 'mine' })
  await waitForNotice(page, 'error', 'Save again')
  expect(await storedPassword()).toBe('theirs')
  await entry.save({})
  await entry.dialog.waitFor({ state: 'detached' })
  expect(await storedPassword()).toBe('mine')

  await book.startEditing('Store 8')
  // Without further entries this write removes Store 8 while its dialog is open.
  await storeElsewhere('Harbour', 'mine')
  await entry.save({ name: 'Gone' })
  await waitForNotice(page, 'error', 'has been removed')
  await entry.dialog.getByRole('button', { name: 'Cancel' }).click()
  // The list still offers the removed site; trying to log in to it brings the list up to date.
  await book.logIn('Store 8')
  await expect.poll(book.names).toEqual(['Harbour'])
})

test('the desktop window changes its protocol for a site of the other scheme', async ({
  openApp,
}) => {
  const app = await openApp({ settings: { IS_DESKTOP_PACKAGE: 'true' } })
  // Puts the window on http, while the stored site asks for https.
  await app.page.goto(app.url.replace('https:', 'http:'))
  await storeBook(app.page, [storedSite('Store 7', app.site.units[0].host)])

  await expectLoginFromBook(app, BOOK_PASSWORD, 'Store 7')
  // The login happens in the same window, and the last request for it went out encrypted. If there
  // was none, the value is undefined and the check fails.
  expect(app.site.units[0].commands('getauth').at(-1)?.secure).toBe(true)
})

/**
 * Passes once the route is exactly "/", which the app shows after a login; "#/login" does not
 * match the pattern.
 */
async function expectLoginFromBook({ page }: App, bookPassword: string, site: string) {
  const book = addressBook(page, bookPassword)
  await book.open()
  await book.logIn(site)
  await page.waitForURL(/#\/$/)
}

/**
 * The name doubles as the id, so entries stored together need different names.
 */
function storedSite(name: string, ipAddress: string) {
  return {
    id: name,
    protocol: { label: 'HTTPS', value: 'https:' },
    name,
    ipAddress,
    user,
    lastAccessed: '-',
    inAddressBook: true,
    password: aesEncryptText(password, BOOK_PASSWORD),
  }
}

/**
 * Replaces the whole book. The text is built here and passed as an argument, because the function
 * runs in the browser and sees no variables of the test.
 */
function storeBook(page: Page, data: unknown[]) {
  const record = JSON.stringify({ version: '1.1', data, hash: sha256Hex(BOOK_PASSWORD) })
  return page.evaluate((text) => localStorage.setItem('addressbook', text), record)
}

function readStores(page: Page) {
  return page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))
}
