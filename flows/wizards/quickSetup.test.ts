import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { mixedSite, olderSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { configurationPage } from '../pages/configuration'
import { configurationRows } from '../pages/configurationRows'
import { mainLayout } from '../pages/mainLayout'
import { layoutWizard, QUICK_SETUP, quickSetup } from '../pages/wizards'
import { test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

const GATEWAYS = ['5 GW-A 192.168.1.20', '6 GW-A 192.168.1.21', '7 GW-B 192.168.1.22'] as const
const WRITE = { action: 'write_list' }

test('an older host offers no wizard, and has its users in another tab', async ({ enterApp }) => {
  const { page } = await enterApp(QUICK_SETUP, { site: olderSite() })
  const hub = quickSetup(page)
  const tile = hub.tile(en.t150, en.t501)

  expect(await tile.isDisabled()).toBe(true)
  await tile.hover({ force: true })
  await page.getByText(en.t3850).filter({ visible: true }).waitFor()

  await hub.tile(en.t502, en.t504).click()
  await expect.poll(configurationPage(page).path).toBe('20091-2/20085-2')
})

test('the users of an older unit beside a newer one open, too', async ({ enterApp }) => {
  const { page } = await enterApp(QUICK_SETUP, { site: mixedSite() })
  const { chooseUnit, path } = configurationPage(page)
  await chooseUnit('Annex')
  await quickSetup(page).tile(en.t502, en.t504).click()
  await expect.poll(path).toBe('20091-2/20085-2')
})

test('without the flag there is only the system setup', async ({ enterApp }) => {
  const { page } = await enterApp(QUICK_SETUP, { flags: { LayoutConfiguration: false } })
  const hub = quickSetup(page)
  await hub.headings.first().waitFor()
  expect(await hub.headings.allInnerTexts()).toEqual([en.t502])

  await hub.tile(en.t502, en.t504).click()
  await expect.poll(configurationPage(page).path).toBe('20091-2/20085-1')
})

test('a wizard is left only through its question', async ({ enterApp }) => {
  const app = await enterApp('/', { site: stillSupermarket() })
  const { page } = app
  const wizard = layoutWizard(app)
  await mainLayout(page).goTo(en.t156)
  await wizard.open()
  expect((await wizard.steps.allTextContents()).join()).toBe(
    '1Network,2Discovery,3Compressors/Packs,4Circuits,5Suction groups',
  )

  await wizard.next.dblclick()
  await wizard.discoveryTable.waitFor()
  await page.evaluate(() => history.back())
  await page.keyboard.press('Escape')
  await wizard.question.box.waitFor()
  await page.keyboard.press('Escape')
  await wizard.question.box.waitFor({ state: 'detached' })
  expect(await wizard.activeStep.textContent()).toBe('2Discovery')

  await wizard.back.click()
  await wizard.back.click()
  await wizard.question.ok.click()
  await wizard.box.waitFor({ state: 'detached' })
  expect(configurationPage(page).path()).toBe('20091-0')
})

test('a network line is saved and read again on its page', async ({ enterApp, allowErrors }) => {
  allowErrors(/500/)
  const app = await enterApp(QUICK_SETUP, { site: stillSupermarket() })
  const [unit] = app.site.units
  const wizard = layoutWizard(app)
  const { row, question } = configurationRows(app.page, wizard.box)
  await wizard.open()

  // The browser sends it again, which switches it back.
  unit.trouble('lost-answer', WRITE)
  await row('Scan LONWORKS').switch.click()
  await app.page.getByText(en.t5320).waitFor()

  unit.trouble('http-500', { action: 'read_list', attributes: { page: 1 } })
  await wizard.box.getByRole('combobox', { name: en.t282 }).press('ArrowDown')
  await app.page.getByRole('option', { name: '2' }).click()
  await wizard.retry.click()

  await row('Last address').line.waitFor()
  unit.row('20103-1', 'First address').value = 17
  await row('Last address').fill('120')
  await wizard.next.click()
  await question.ok.click()
  await row('First address').line.getByText('17').waitFor()
  expect(unit.row('20103-1', 'Last address').value).toBe(120)
})

test("the ticks of the gateways are the login unit's", async ({ enterApp, allowErrors }) => {
  allowErrors(/500/)
  const app = await enterApp(QUICK_SETUP, { site: stillSupermarket() })
  const { page } = app
  const [unit] = app.site.units
  const wizard = layoutWizard(app)
  const box = (name: string) => wizard.gateways.getByRole('checkbox', { name })
  const shown = () => Promise.all(GATEWAYS.map(async (name) => Number(await box(name).isChecked())))
  async function expectTicks(...ticks: number[]) {
    await expect.poll(() => wizard.next.isEnabled()).toBe(true)
    expect(await shown()).toEqual(ticks)
    expect(GATEWAYS.map((name) => unit.row('20103-2', name).value)).toEqual(ticks)
  }
  await configurationPage(page).chooseUnit('Building')
  await wizard.open()

  // Quicker than the unit: on, the third on with Shift, and the first off again.
  const release = unit.hold(WRITE)
  await box(GATEWAYS[0]).click()
  await box(GATEWAYS[2]).click({ modifiers: ['Shift'] })
  await box(GATEWAYS[0]).click()
  expect(await shown()).toEqual([0, 0, 1])
  expect(await wizard.next.isDisabled()).toBe(true)
  await expect.poll(() => unit.commands('write_list')).toHaveLength(1)
  release()
  await expectTicks(0, 0, 1)

  for (const [trouble, notice] of [
    [{ error: XmlErrorCode.FAILED_AUTHORIZATION }, GATEWAYS[1]],
    [{ reply: '<resp error="0"/>' }, en.t4770],
    ['http-500', en.t4220],
  ] as const) {
    unit.trouble(trouble, WRITE)
    await box(GATEWAYS[1]).click()
    await page.getByText(notice).waitFor()
    await expectTicks(0, 0, 1)
  }

  await box(en.t4773).click()
  await expectTicks(1, 1, 1)

  // What the unit has accepted stays shown when it cannot be read back.
  unit.trouble('http-500', { action: 'read_list', index: 2, times: Number.POSITIVE_INFINITY })
  await box(en.t4773).click()
  const unread = en.t4110.replace('{{units}}', 'Unit 0: Refrigeration')
  await wizard.gateways.getByText(unread).waitFor()
  await expectTicks(0, 0, 0)
})

test('a unit can withhold its gateways, or have none to choose', async ({ enterApp }) => {
  const app = await enterApp(QUICK_SETUP, {
    site: stillSupermarket(),
    prepare: ({ page }) => page.clock.install(),
  })
  const { record } = app.site.units[0]
  const wizard = layoutWizard(app)
  await wizard.open()
  await wizard.gateways.getByText('GW-B').waitFor()

  record.withholdsGateways = true
  await passTimeUntil(app, wizard.gateways.getByText('Not authorized'))
  expect(await wizard.gateways.getByRole('checkbox').count()).toBe(0)

  await wizard.back.click()
  await wizard.question.ok.click()
  record.skipsGateways = true
  await wizard.open()
  expect(await wizard.gateways.count()).toBe(0)
})
