/*
 * Checks the history chart of a device: the stretch of time it covers, what it says when there is
 * nothing to draw, and how it goes on from poll to poll. Each test builds a small site whose cases
 * differ in what they log or whether they are off line. Where polls matter, the page's clock is
 * installed through prepare and afterPolls skips ahead, while the simulated unit is changed in
 * between.
 */
import type { Page } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import type { CaseRecord, UnitRecord } from '../../simulator/records'
import { oneUnitSite } from '../../simulator/sites/smallSites'
import { historySection, openDevice } from '../pages/equipment'
import { deviceSelector } from '../pages/mainLayout'
import { type App, test } from '../support/fixtures'

const [MINUTE, HOUR] = [60_000, 3_600_000]

/**
 * The changes are spread last, so a caller can replace even the racks or the empty list of alarms.
 */
function siteWith(cases: CaseRecord[], changes: Partial<UnitRecord> = {}) {
  const racks = [{ name: 'Rack', suctionGroups: [{ name: 'Suction', cases }] }]
  return oneUnitSite({ racks, alarms: [], ...changes })
}

const installClock = ({ page }: App) => page.clock.install()

/** Needs the page's clock: skips from poll to poll until the probe gives what is expected. */
function afterPolls<Value>(page: Page, probe: () => Promise<Value>) {
  // Each try skips five seconds of page time but costs only 200 ms of real time. What comes back
  // is the pending assertion, so callers must await the matcher.
  return expect.poll(() => page.clock.fastForward(5000).then(probe), { interval: 200 })
}

test("three sections lie over the same two hours of the computer's clock", async ({ enterApp }) => {
  const { page } = await enterApp('/equipment', {
    site: siteWith([{ name: 'Island', threeSections: true }], { clockAhead: HOUR }),
    // Its reply then has another clock offset than the others.
    prepare: ({ site }) =>
      site.units[0].trouble({ delay: 1200 }, { action: 'read_history', after: 2 }),
  })
  const history = historySection(page)
  await openDevice(page, 'Island')
  await expect.poll(() => history.lines.count()).toBe(3)

  // One distinct set of columns for three lines means that they cover the same stretch, despite
  // the late reply.
  expect(new Set(await history.columnsOfLines()).size).toBe(1)
  const [first = 0] = await history.axisTimes()
  // The axis must begin two hours before the computer's time, give or take six minutes. If the
  // unit's clock were taken as it is, the start would be a whole hour off.
  expect(Math.abs(Date.now() - 2 * HOUR - first)).toBeLessThan(6 * MINUTE)
  await history.chart.hover()
  for (const name of ['u17 Ther air', 'U77 Ther. Air B', 'U86 Ther. Air C']) {
    await history.chart.locator('div').getByText(`Island: ${name}`, { exact: true }).waitFor()
  }
})

test('an empty page is no dead end', async ({ enterApp }) => {
  // Only one hour has been logged, so the page before the present one has nothing to show.
  const site = siteWith([{ name: 'Dairy' }], { hasLoggedFor: HOUR })
  const { page } = await enterApp('/equipment', { site })
  const history = historySection(page)
  await openDevice(page, 'Dairy')
  await history.older.click()
  await history.content.getByText(en.t3142).waitFor()
  // The way back to newer data has to remain even though no chart is drawn.
  await history.newer.click()
  await history.chart.waitFor()
})

test('a failed read keeps the lines under a warning, or says so', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/500/)
  const { page, site } = await enterApp('/equipment', {
    site: siteWith([{ name: 'Dairy' }], { hasLoggedFor: HOUR }),
    prepare: installClock,
  })
  const [unit] = site.units
  const history = historySection(page)
  const fail = () => unit.trouble('http-500', { action: 'read_history', times: Infinity })
  await openDevice(page, 'Dairy')
  await history.chart.waitFor()

  fail()
  await afterPolls(page, () => history.warning.allInnerTexts()).toEqual([
    expect.stringMatching(en.t4100),
  ])
  // The line read before the failure stays, with the warning added to it.
  expect(await history.lines.count()).toBe(1)
  unit.recover()
  await afterPolls(page, () => history.warning.count()).toBe(0)

  await history.older.click()
  await history.content.getByText(en.t3142).waitFor()
  // This page is empty, so there are no lines to keep, and the failure has to take the place of
  // the message that nothing was logged.
  fail()
  await afterPolls(page, () => history.content.getByText(en.t66).count()).toBe(1)
})

test('a device that logs nothing is followed live, without a reload of the view', async ({
  enterApp,
}) => {
  const cases = ['Dairy', 'Meat'].map((name) => ({ name, logsNothing: true, value: 3 }))
  const { page, site } = await enterApp('/equipment', {
    site: siteWith(cases),
    prepare: installClock,
  })
  const history = historySection(page)
  await openDevice(page, 'Dairy')
  await history.chart.waitFor()
  const label = page.getByRole('main').getByText('u17 Ther air').first()
  // Handles are bound to these very nodes, whereas a locator would also find replacements. If the
  // view were built anew, the old nodes would no longer be connected.
  const shown = await Promise.all([label, history.chart].map((part) => part.elementHandle()))

  site.units[0].device('Dairy').value = 7.625
  // The 7.625 is to appear rounded to one decimal.
  await afterPolls(page, () => history.texts.allTextContents()).toContain('7.6')
  expect(await history.texts.allTextContents()).toContain('3')
  for (const part of shown) expect(await part.evaluate((node) => node.isConnected)).toBe(true)
  expect(await history.older.count()).toBe(0)

  await deviceSelector(page).next.click()
  await history.texts.getByText('Meat').waitFor()
  // Values gathered live for the first device must not be carried over to the next.
  expect(await history.texts.allTextContents()).not.toContain('7.6')
})

test('the chart of a case that was off line goes on when the case is back', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/equipment', {
    site: siteWith([{ name: 'Deli', offline: true }]),
    prepare: installClock,
  })
  const history = historySection(page)
  await openDevice(page, 'Deli')
  await history.content.getByText(en.t128).waitFor()
  // The device is not opened again, so the chart has to come from the polls alone.
  site.units[0].device('Deli').offline = false
  await afterPolls(page, () => history.lines.count()).toBe(1)
})

test('a light is drawn as on and off, and a case that is off line says so', async ({
  enterApp,
}) => {
  const { page, url, site } = await enterApp('/equipment?device_type=lights', {
    site: siteWith([{ name: 'Deli', offline: true, logsNothing: true }]),
  })
  const history = historySection(page)
  await openDevice(page, 'Aisles')
  await expect
    .poll(() => history.texts.allTextContents())
    .toEqual(expect.arrayContaining(['On', 'Off']))

  await page.goto(`${url}#/equipment`)
  await openDevice(page, 'Deli')
  await history.content.getByText(en.t128).waitFor()
  // Opening a device is no background poll, so the first read of its history must come without the
  // mark.
  expect(site.units[0].commands('read_history').at(0)?.attributes.session_update).toBeUndefined()
})
