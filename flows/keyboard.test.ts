import type { Locator } from 'playwright'
import { expect } from 'vitest'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { dashboardOf } from './pages/dashboard'
import { loginPage } from './pages/loginPage'
import { test } from './support/fixtures'

const hasFocus = (element: Locator) => element.evaluate((self) => self === document.activeElement)

test('a tile’s button keeps the focus through a read, and takes no second press', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/')
  const { refreshButton, maximizeButton, restoreButton } = dashboardOf(page).tile('refrig')
  await dashboardOf(page).waitUntilFilled()
  await expect.poll(() => refreshButton.isEnabled()).toBe(true)

  let answer = () => {}
  const held = new Promise<void>((resolve) => {
    answer = resolve
  })
  await page.route('**/xml.cgi', (route) => held.then(() => route.continue()))
  await refreshButton.press('Enter')
  await expect.poll(() => refreshButton.isDisabled()).toBe(true)
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  answer()

  await expect.poll(() => refreshButton.isEnabled()).toBe(true)
  expect(await restoreButton.count()).toBe(0)
  expect(await hasFocus(maximizeButton)).toBe(true)
})

test('after a lost session the cursor stands in the first empty field', async ({ enterApp }) => {
  const { page, site } = await enterApp('/')
  await dashboardOf(page).waitUntilFilled()
  site.units[0].trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { times: Infinity })
  await dashboardOf(page).tile('refrig').refreshButton.click()
  await expect.poll(() => hasFocus(loginPage(page).user)).toBe(true)
})
