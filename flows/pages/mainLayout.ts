import type { Page } from 'playwright'

type MenuName = 'Information' | 'Settings' | 'User Info'

/** The frame around every screen behind the login. */
export function mainLayout(page: Page) {
  const header = page.getByTestId('appLayout-header')
  const sideMenu = page.getByTestId('side-menu')
  const homeButton = page.getByTestId('layout-home-headerNavItem')
  const activeTab = header.locator('nav [aria-current=page]')
  const alarmCount = page.getByTestId('layout-alarmCount-headerNavItem')
  const menuButton = (name: MenuName) => header.getByRole('button', { name, exact: true })
  const tile = (name: string) => sideMenu.getByRole('link', { name })

  async function openSideMenu() {
    await header.getByTestId('menu').click()
    await sideMenu.waitFor()
  }

  async function choose(menu: MenuName, name: string) {
    await menuButton(menu).click()
    await header.getByRole('menuitem', { name }).click()
  }

  return {
    header,
    homeButton,
    siteName: page.getByTestId('layout-siteName'),
    muteButton: page.getByTestId('mute-alarm'),
    alarmCount,
    alarmBadge: alarmCount.getByTestId('badge'),
    alarmWarning: alarmCount.getByTestId('layout-alarmCount-warning'),
    softwareWarning: page.getByTestId('warning-Alert').filter({ hasText: 'runs software' }),
    sideMenu,
    menuEntries: header.getByRole('menuitem'),
    tiles: sideMenu.getByRole('link'),
    activeTab,
    tab: (name: string) => header.locator('nav').getByText(name, { exact: true }),
    /** The path and query of the open screen. */
    route: () => new URL(page.url()).hash.slice(1),
    menuButton,
    tile,
    openSideMenu,
    choose,
    logOut: () => choose('User Info', 'Log out'),
    /** Whether the browser would ask before it closes or reloads the page. */
    isCloseQuestioned: () =>
      page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true }))),

    /** Waits for the dashboard: the former screen is never left if the next is chosen sooner. */
    async goHome() {
      await homeButton.click()
      await activeTab.getByText('Dashboard').waitFor()
    },

    async goTo(name: string) {
      await openSideMenu()
      await tile(name).click()
      await sideMenu.waitFor({ state: 'hidden' })
    },
  }
}

/** The header's selector on the page of a device. */
export function deviceSelector(page: Page) {
  const select = page.getByTestId('equipment-treeViewSelect')
  const rows = select.getByTestId('equipmentTreeSelect-treeViewContentDiv')
  return {
    current: select.locator('button[aria-expanded] [title]'),
    /** Open after a click on the current one. */
    list: select,
    previous: select.getByTestId('prev-arrow'),
    next: select.getByTestId('next-arrow'),
    row: (name: string) => rows.filter({ hasText: name }),
  }
}

export function alarmPreferences(page: Page) {
  const dialog = page.getByTestId('alarm-preferences-modal')
  const actionSwitch = (number: number) =>
    dialog.getByRole('switch', { name: `Action number ${number}` })
  return {
    actionSwitch,
    open: () => mainLayout(page).choose('Settings', 'Alarm sound settings'),
    close: () => dialog.getByRole('button', { name: 'Close' }).click(),
    flip: (number: number) => actionSwitch(number).press('Space'),
    stored: () => page.evaluate(() => JSON.parse(localStorage.alarmPref)),

    async switchSound(name: 'Yes' | 'No') {
      await dialog.getByRole('combobox').press('ArrowDown')
      await page.getByRole('option', { name }).click()
    },
  }
}

/**
 * Counts the sounds that the browser has really begun to play, under Safari's rule, which is the
 * strictest: a press must have loaded or played that very element. Call it before the page loads.
 */
export async function listenForSounds(page: Page) {
  const heard = { count: 0 }
  await page.exposeFunction('reportSound', () => heard.count++)
  await page.addInitScript(`{
    const { load, play } = HTMLMediaElement.prototype
    const allowed = new WeakSet()
    const allowInPress = (sound) => {
      if (window.event instanceof UIEvent && navigator.userActivation.isActive) allowed.add(sound)
    }
    HTMLMediaElement.prototype.load = function () {
      allowInPress(this)
      load.call(this)
    }
    HTMLMediaElement.prototype.play = async function () {
      allowInPress(this)
      if (!allowed.has(this)) throw new DOMException('No press', 'NotAllowedError')
      await play.call(this)
      void reportSound()
    }
  }`)
  return heard
}
