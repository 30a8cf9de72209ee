/*
 * Checks where the keyboard focus stands after something on the page was locked, removed or
 * replaced: tile buttons during a read, the login form, alarm rows, the history panel and a
 * setting being written. Answers of the unit are held back or made to fail where a moment between
 * two states has to be looked at. Focus often moves a little after the visible change, so most
 * checks poll for it.
 */
import type { Locator } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { oneUnitSite } from '../simulator/sites/smallSites'
import { alarmInfoDialog, alarmList } from './pages/alarms'
import { dashboardOf } from './pages/dashboard'
import { historyPage } from './pages/history'
import { loginPage } from './pages/loginPage'
import { test } from './support/fixtures'

/**
 * Gives the state at one instant and does not wait, so callers poll it unless the focus must
 * already be settled.
 */
const hasFocus = (element: Locator) => element.evaluate((self) => self === document.activeElement)

test('a tile’s button keeps the focus through a read, and takes no second press', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/')
  const { refreshButton, maximizeButton, restoreButton } = dashboardOf(page).tile('refrig')
  await dashboardOf(page).waitUntilFilled()
  await expect.poll(() => refreshButton.isEnabled()).toBe(true)

  // A stand-by function until the promise below puts its own `resolve` here. That happens at once,
  // so `answer` is ready before the route is set.
  let answer = () => {}
  const held = new Promise<void>((resolve) => {
    answer = resolve
  })
  // All requests to the unit wait for the same promise, which keeps the tile in its reading state
  // until `answer` is called.
  await page.route('**/xml.cgi', (route) => held.then(() => route.continue()))
  await refreshButton.press('Enter')
  await expect.poll(() => refreshButton.isDisabled()).toBe(true)
  // Tab can reach the neighbouring button only if the disabled one kept the focus. The Enter that
  // follows must not maximise the tile, so no restore button may be there afterwards.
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
  // Every further request is refused, which the app takes as the end of the session. The refresh
  // click brings the first refusal.
  site.units[0].trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { times: Infinity })
  await dashboardOf(page).tile('refrig').refreshButton.click()
  await expect.poll(() => hasFocus(loginPage(page).user)).toBe(true)
})

test.for(['before', 'after'])(
  'when an acknowledged alarm goes %s its dialog, the next one has the focus',
  async (moment, { enterApp }) => {
    const alarms = ['First', 'Second', 'Third'].map((name) => ({ name }))
    const { page, site } = await enterApp('/alarms/active', { site: oneUnitSite({ alarms }) })
    const [list, dialog] = [alarmList(page), alarmInfoDialog(page)]
    await list.row('First').waitFor()
    // Takes the second and third names in the order shown, so the test does not depend on how the
    // list is sorted. The row acted on has a neighbour on either side.
    const [, acknowledged = '', next = ''] = await list.names()
    const row = list.row(acknowledged)
    await row.getByRole('cell').first().press('Enter')
    // For "after", reading the list is held so that the acknowledged row outlives the dialog. For
    // "before" nothing is held, and the row goes while the dialog is open.
    const readList =
      moment === 'after'
        ? site.units[0].hold({ action: 'alarm_summary', times: Infinity })
        : undefined
    await dialog.acknowledge.press('Enter')
    if (!readList) await row.waitFor({ state: 'detached' })
    await expect.poll(() => dialog.acknowledge.isDisabled()).toBe(true)
    await dialog.done.press('Enter')
    await dialog.box.waitFor({ state: 'detached' })
    // While the row is still there the focus returns to it. Only when it disappears does the focus
    // move on to the next row.
    if (readList) await expect.poll(() => hasFocus(row.getByRole('cell').first())).toBe(true)
    readList?.()
    await row.waitFor({ state: 'detached' })
    await expect.poll(() => hasFocus(list.row(next).getByRole('cell').first())).toBe(true)
  },
)

test('no button in the bars above and below a list has its focus frame cut off', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/alarms/active')
  await alarmList(page).row('Dairy 1').waitFor()
  // Browsers show the focus frame on a button focused by script only if the keyboard was used
  // last, so one key is pressed first.
  await page.keyboard.press('Tab')
  const buttons = page.getByRole('main').locator('button[aria-label]:enabled')
  // Without this count, an empty set of buttons would pass the check below.
  await expect.poll(() => buttons.count()).toBe(5)
  expect(await buttons.evaluateAll(findCutFrames)).toEqual([])
})

/** The names of those whose frame lies beyond the window, or on what does not hold the button. */
function findCutFrames(buttons: Element[]) {
  const cut = buttons.filter((button) => {
    // Computed styles show the frame only while the button has the focus, so each is focused
    // before it is measured.
    if (button instanceof HTMLElement) button.focus()
    const { outlineStyle, outlineOffset } = getComputedStyle(button)
    // One pixel beyond the offset lies within the frame: an offset of 2 gives 3. On the right and
    // bottom 1 is taken off again, because those edges already lie just past the button.
    const gap = Number.parseFloat(outlineOffset) + 1
    const { left, right, top, bottom } = button.getBoundingClientRect()
    const [x, y] = [(left + right) / 2, (top + bottom) / 2]
    const below = [
      document.elementFromPoint(x, top - gap),
      document.elementFromPoint(x, bottom + gap - 1),
      document.elementFromPoint(left - gap, y),
      document.elementFromPoint(right + gap - 1, y),
    ]
    // A point outside the window finds no element, and a point covered by something else finds one
    // that does not contain the button. Either counts as cut off.
    return outlineStyle === 'none' || !below.every((element) => element?.contains(button))
  })
  return cut.map((button) => button.getAttribute('aria-label'))
}

test('the button that hides the points of the history, and shows them, keeps the focus', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/history')
  const { panelButton } = historyPage(page)
  // The button's name changes with each press. The second round shows that the focus also survives
  // the way back.
  for (const next of [en.t4405, en.t4406]) {
    await panelButton.press('Enter')
    await page.getByRole('button', { name: next }).waitFor()
    await expect.poll(() => hasFocus(panelButton)).toBe(true)
  }
})

test('a setting that was locked while it was written has the focus again', async ({ enterApp }) => {
  const { page } = await enterApp('/configuration/20091-2')
  const select = page.getByRole('combobox', { name: 'Date format' })
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter']) await select.press(key)
  // The kit hides the input of a locked select.
  await select.waitFor({ state: 'hidden' })
  // Visible again means the write is over and the lock is gone; only then can the input take the
  // focus back.
  await select.waitFor()
  await expect.poll(() => hasFocus(select)).toBe(true)
})
