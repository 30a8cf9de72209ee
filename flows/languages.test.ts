import type { Page, Route } from 'playwright'
import { expect } from 'vitest'
import de from '@/runtime/messages/de.json'
import en from '@/runtime/messages/en.json'
import zh from '@/runtime/messages/zh.json'
import { twoUnitSite } from '../simulator/sites/smallSites'
import { FOREIGN_USERS, withForeignUsers } from '../simulator/sites/users'
import { readPdf } from '../testing/readPdf'
import { logIn, loginPage } from './pages/loginPage'
import { mainLayout } from './pages/mainLayout'
import { reportsPage } from './pages/reports'
import { test } from './support/fixtures'
import { savedFile } from './support/savedFile'

const CATALOGUE_FILE = /\/assets\/(\w\w)-[\w-]+\.json$/
const site = withForeignUsers(twoUnitSite())

const pageLanguage = (page: Page) => page.locator('html').getAttribute('lang')

async function logOut(page: Page, texts: Record<'t3829' | 't998', string>) {
  await page.getByRole('button', { name: texts.t3829, exact: true }).click()
  await page.getByRole('menuitem', { name: texts.t998 }).click()
  await loginPage(page).form.waitFor()
}

const LANGUAGES = [
  { user: FOREIGN_USERS.german, texts: de, code: 'de', tag: 'de', lang: 'ger' },
  { user: FOREIGN_USERS.chinese, texts: zh, code: 'zh', tag: 'zh-Hans', lang: 'chi' },
]

test.for(LANGUAGES)(
  'a $user.language user reads screens, dialogs and PDFs in it, from the first frame to the logout',
  async ({ user, texts, code, tag, lang }, { prepareApp }) => {
    const app = await prepareApp({ site, context: { locale: 'de-DE' } })
    const { page } = app
    const fetched: string[] = []
    // Slower than the site, so that the screens would be ready first.
    await page.route(CATALOGUE_FILE, async (route) => {
      fetched.push(CATALOGUE_FILE.exec(route.request().url())?.[1] ?? '')
      await new Promise((resolve) => setTimeout(resolve, 700))
      await route.continue()
    })
    await page.goto(app.url)
    const firstHeader = page.evaluate(
      () =>
        new Promise<string>(function look(resolve) {
          const text = document.querySelector('[data-testid=appLayout-header] nav')?.textContent
          if (text) resolve(text)
          else requestAnimationFrame(() => look(resolve))
        }),
    )
    await logIn(app, { user })
    expect(await firstHeader).toContain(texts.t346)
    expect([await pageLanguage(page), fetched]).toEqual([tag, [code]])

    await mainLayout(page).goTo(texts.t3036)
    const { open, dialog } = reportsPage(page)
    await open(texts.t150)
    await dialog.box.getByText(texts.t3832).waitFor()
    await dialog.box.getByText(/Main/).click()
    await dialog.choose(texts.t921)
    const download = dialog.box.getByRole('button', { name: texts.t2269 })
    const [first] = await readPdf((await savedFile(page, () => download.click())).bytes)
    const written = first?.lines.join('').replaceAll(' ', '')
    for (const title of [texts.t4, texts.t161, texts.t403]) expect(written).toContain(title)
    const langs = app.site.units[0]
      .commands('read_devices')
      .map(({ attributes }) => attributes.lang)
    expect(new Set(langs)).toEqual(new Set([lang]))

    await page.keyboard.press('Escape')
    await logOut(page, texts)
    expect(await loginPage(page).button.textContent()).toBe(en.t924)
    expect(await pageLanguage(page)).toBe('en')
  },
)

test.for(['refused', 'hung'])(
  'a catalogue that is %s leaves English, and comes with the next login',
  async (trouble, { prepareApp, allowErrors }) => {
    allowErrors(/Failed to load resource/, /could not be loaded; showing English/)
    const app = await prepareApp({ site })
    const { page } = app
    await page.clock.install()
    await page.goto(app.url)
    let isBack = false
    await page.route(CATALOGUE_FILE, (route) => {
      if (isBack) return route.continue()
      if (trouble === 'refused') return route.fulfill({ status: 503 })
    })
    await logIn(app, { user: FOREIGN_USERS.german })
    await mainLayout(page).tab(en.t346).waitFor()
    expect(await pageLanguage(page)).toBe('en')

    await page.clock.fastForward(30_000)
    await logOut(page, en)
    isBack = true
    await logIn(app, { user: FOREIGN_USERS.german })
    await mainLayout(page).tab(de.t346).waitFor()
  },
)

test('a catalogue that hangs does not keep the alarms from the screen', async ({ openApp }) => {
  const app = await openApp({ site })
  const held: Route[] = []
  await app.page.route(CATALOGUE_FILE, (route) => void held.push(route))
  await logIn(app, { user: FOREIGN_USERS.german })
  await mainLayout(app.page).tab(en.t346).waitFor()

  await held[0]?.continue()
  await mainLayout(app.page).tab(de.t346).waitFor()
})

test('a browser that translates foreign pages leaves this one to its own languages', async ({
  openApp,
}) => {
  const app = await openApp({ site })
  await loginPage(app.page).form.waitFor()
  await app.page.evaluate(translateAsBrowsersDo)
  await logIn(app)
  await mainLayout(app.page).tab(en.t346).waitFor()
})

/** Moves each text into an element of the translator's, unless the page forbids it. */
function translateAsBrowsersDo() {
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)
  for (const text of texts.filter(({ parentElement }) => parentElement?.translate)) {
    const translation = document.createElement('font')
    translation.append(text.data)
    text.replaceWith(translation)
  }
}
