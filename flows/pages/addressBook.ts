import { readFile } from 'node:fs/promises'
import type { Locator, Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { loginPage } from './loginPage'

export interface SiteFields {
  protocol?: 'HTTP' | 'HTTPS'
  name?: string
  address?: string
  user?: string
  password?: string
}

/** The second tab of the login page. */
export function recentSites(page: Page) {
  const table = siteTable(page.getByTestId('recents-table'))
  return {
    ...table,
    search: page.getByTestId('recentSite-search-input'),
    addButton: (site: string) => table.button(en.t3470, site),
    logInButton: (site: string) => table.button(en.t3471, site),
    open: () => loginPage(page).tab('Recent sites').click(),
  }
}

/** The book's dialog. Its actions answer the password prompt with `password`. */
export function addressBook(page: Page, password: string) {
  const table = siteTable(page.getByTestId('addressbook-table'))
  const prompt = passwordPrompt(page)
  const entry = entryDialog(page)
  const buttons = {
    add: page.getByTestId('addAddressBookItem'),
    import: page.getByTestId('importAddressBook'),
    export: page.getByTestId('exportAddressBook'),
    createPassword: page.getByTestId('create-address-book-pwd'),
    clear: page.getByTestId('clear-address-book'),
    close: page.getByTestId('close-address-book'),
  }

  async function unlock(button: Locator) {
    await button.click()
    await prompt.answer(password)
  }

  async function chooseFromMenu(site: string, item: 'edit' | 'remove') {
    await table.button(en.t3478, site).click()
    await unlock(table.row(site).getByTestId(`address-book-btn-${item}`))
  }

  return {
    ...table,
    buttons,
    search: page.getByTestId('search-input'),
    clearDialog: page.getByTestId('login-confirmation-modal'),
    createPassword: () => unlock(buttons.createPassword),
    startAdding: () => unlock(buttons.add),
    startEditing: (site: string) => chooseFromMenu(site, 'edit'),
    remove: (site: string) => chooseFromMenu(site, 'remove'),
    logIn: (site: string) => unlock(table.button(en.t3471, site)),

    async open() {
      await recentSites(page).open()
      await page.getByTestId('recentSite-openAddress-button').click()
      await buttons.close.waitFor()
    },

    async add(site: SiteFields) {
      await unlock(buttons.add)
      await entry.save(site)
      await entry.dialog.waitFor({ state: 'detached' })
    },

    async exportFile() {
      await unlock(buttons.export)
      const [download] = await Promise.all([
        page.waitForEvent('download'),
        page.getByTestId('export-addressbook-passwords-btn').click(),
      ])
      const text = await readFile(await download.path(), 'utf8')
      return { name: download.suggestedFilename(), text }
    },

    /** Ends where the file's own password is asked for, if it has one. */
    async importFile(text: string) {
      const [chooser] = await Promise.all([
        page.waitForEvent('filechooser'),
        unlock(buttons.import),
      ])
      await prompt.dialog.waitFor({ state: 'detached' })
      const file = { name: 'book.json', mimeType: 'application/json', buffer: Buffer.from(text) }
      await chooser.setFiles(file)
    },
  }
}

export function entryDialog(page: Page) {
  const fields = {
    name: page.getByTestId('addrInfo-name-modal-input'),
    address: page.getByTestId('addrInfo-ipAddr-modal-input'),
    user: page.getByTestId('addrInfo-user-modal-input'),
    password: page.getByTestId('addressInfo-passwordInput'),
  }
  return {
    ...fields,
    dialog: page.getByTestId('addressBook-info-modal'),
    removeButton: page.getByTestId('addressInfo-remove-button'),

    async save(site: SiteFields) {
      if (site.protocol) {
        await page.getByTestId('addressInfo-protocol-selectInput').click()
        await page.getByRole('option', { name: site.protocol, exact: true }).click()
      }
      for (const name of ['name', 'address', 'user', 'password'] as const) {
        if (site[name] !== undefined) await fields[name].fill(site[name])
      }
      await page.getByTestId('addressInfo-save-button').click()
    },
  }
}

export function passwordPrompt(page: Page) {
  const dialog = page.getByTestId('password-prompt-modal')
  const field = 'address-book-passwordInput'
  return {
    dialog,
    input: dialog.getByTestId(field),
    cancel: () => page.getByTestId('passwordPrompt-cancel-button').click(),

    /** `question` tells a prompt from the one that it follows. */
    async answer(password: string, question = '') {
      const input = dialog.filter({ hasText: question }).getByTestId(field)
      await input.fill(password)
      await input.press('Enter')
    },
  }
}

export function waitForNotice(page: Page, kind: 'success' | 'error', text: string | RegExp) {
  return page.getByTestId(`show-${kind}-notification`).filter({ hasText: text }).last().waitFor()
}

function siteTable(table: Locator) {
  const rows = table.locator('tbody tr').filter({ has: table.page().getByRole('button') })
  return {
    row: (text: string) => rows.filter({ hasText: text }),
    /** `site` is its name, or its address if it has none. */
    button: (label: string, site: string) =>
      table.getByRole('button', { name: `${label}: ${site}`, exact: true }),
    names: () => rows.locator('td:first-child').allInnerTexts(),
    sortBy: (title: string) =>
      table.getByRole('columnheader', { name: title, exact: true }).click(),
  }
}
