import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { twoUnitSite } from '../../simulator/sites/smallSites'
import type { RunningSite } from '../../simulator/startSite'
import { acknowledgeDialog, alarmInfoDialog, alarmList } from '../pages/alarms'
import { deviceSelector, mainLayout } from '../pages/mainLayout'
import { test } from '../support/fixtures'

const ACKNOWLEDGE = 'write_alarm_ack'
const ALWAYS = { times: Infinity }

const acknowledged = ({ units }: RunningSite) =>
  units.map((unit) => unit.commands(ACKNOWLEDGE).map(({ attributes }) => attributes.ref))

test('an alarm of the second unit is acknowledged, and leads to its device', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/alarms/active', {
    site: twoUnitSite({ alarms: [] }, { alarms: [] }),
  })
  const annex = site.units[1]
  const [list, dialog, layout] = [alarmList(page), alarmInfoDialog(page), mainLayout(page)]
  await list.empty.waitFor()
  const name = 'Door <rear> & "front" open'
  annex.raiseAlarm({ name, device: 'Frozen food', setting: -18, value: -12 })
  await list.row(name).click()
  expect(await dialog.field(en.t133).innerText()).toBe('-12.0 °C')
  await dialog.box.getByRole('row', { name: 'Store buzzer Sent' }).waitFor()

  annex.trouble('http-500', { action: ACKNOWLEDGE })
  await dialog.acknowledge.click()
  await dialog.box.getByText(en.t958).waitFor()
  await dialog.acknowledge.dblclick()
  await list.empty.getByText(en.t33).waitFor()
  await dialog.box.getByText(en.t957).waitFor()
  expect(acknowledged(site)).toEqual([[], ['1001', '1001']])
  await dialog.done.click()
  await layout.alarmBadge.getByText('0').waitFor({ timeout: 5000 })

  await layout.tab(en.t191).click()
  await list.row(name).getByText('Supervisor').click()
  expect(await dialog.acknowledge.isDisabled()).toBe(true)
  await dialog.goToDevice.click()
  await deviceSelector(page).current.getByText('Frozen food').waitFor()
  expect(layout.route()).toMatch(/^\/equipment\/refrig_.+\/status$/)
  expect(await dialog.box.count()).toBe(0)
})

test('a second unit that does not list itself is asked and told, not the first in its place', async ({
  enterApp,
}) => {
  const site = twoUnitSite({}, { listsItself: false })
  const { page, site: running } = await enterApp('/alarms/active', { site })
  const [list, dialog] = [alarmList(page), alarmInfoDialog(page)]
  await list.footer.getByText('2 of 2').waitFor()
  await list.row('Dairy 1').waitFor()
  await list.row('Ice cream').click()
  await dialog.acknowledge.click()
  await dialog.box.getByText(en.t957).waitFor()
  expect(acknowledged(running)).toEqual([[], ['2001']])
})

test('an alarm of the unit itself has no device to go to', async ({ enterApp }) => {
  const { page } = await enterApp('/alarms/active', {
    site: twoUnitSite({ alarms: [{ name: 'Power failure' }] }),
  })
  const dialog = alarmInfoDialog(page)
  await alarmList(page).row('Power failure').click()
  await dialog.goToDevice.hover({ force: true })
  await page.getByRole('tooltip', { name: en.t376 }).waitFor()
  expect(await dialog.goToDevice.isDisabled()).toBe(true)
})

test('on a phone the details give a long alarm text whole', async ({ enterApp }) => {
  const name = 'Compressor 3 safety cut-out: discharge temperature too high'
  const { page } = await enterApp('/alarms/active', {
    site: twoUnitSite({ alarms: [{ name }] }),
    context: { viewport: { width: 390, height: 800 } },
  })
  await alarmList(page).row(name).click()
  const field = alarmInfoDialog(page).field(en.t132)
  expect(await field.innerText()).toBe(name)
  expect(await field.evaluate((box) => box.scrollWidth - box.clientWidth)).toBe(0)
})

test('an acknowledge that fails after Back has closed its dialog is told', async ({ enterApp }) => {
  const { page, site } = await enterApp('/alarms/cleared')
  const [main] = site.units
  const dialog = alarmInfoDialog(page)
  await mainLayout(page).tab(en.t0).click()
  await alarmList(page).row('Dairy 1').click()
  const closed = dialog.box.waitFor().then(() => dialog.box.waitFor({ state: 'detached' }))
  await page.route(main.url, async (route) => {
    if (!route.request().postData()?.includes(ACKNOWLEDGE)) return route.fallback()
    await closed
    await route.fulfill({ status: 500 })
  })
  await dialog.acknowledge.click()
  await page.goBack()
  await page.getByText(en.t958).waitFor()
})

test('acknowledge all takes the alarms as they are each time it is opened', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/alarms/active')
  const [list, dialog] = [alarmList(page), acknowledgeDialog(page)]
  await list.footer.getByText('2 of 2').waitFor()
  await list.acknowledgeAllButton.click()
  await dialog.ok.click()
  await page.getByText(en.t1002).waitFor()
  await list.empty.getByText(en.t33).waitFor()
  expect(await list.acknowledgeAllButton.isDisabled()).toBe(true)

  site.units[1].raiseAlarm({ name: 'Power failure' })
  await list.acknowledgeAllButton.click()
  await dialog.ok.click()
  await dialog.box.waitFor({ state: 'detached' })
  expect(acknowledged(site)).toEqual([['1043'], ['2001', '2002']])
})

test('what a unit refuses is counted, and can be tried again', async ({ enterApp }) => {
  const { page, site } = await enterApp('/alarms/active')
  const [main, annex] = site.units
  const [list, dialog] = [alarmList(page), acknowledgeDialog(page)]
  main.trouble('closed-connection', { action: ACKNOWLEDGE, ...ALWAYS })
  annex.trouble({ error: XmlErrorCode.ALARM_REF }, { action: ACKNOWLEDGE, times: 2 })
  await list.acknowledgeAllButton.click()
  await dialog.ok.click()
  await page.getByText(en.t1003).waitFor()

  main.recover()
  await dialog.ok.click()
  await page.getByText('1 of 2 alarms were acknowledged').waitFor()
  await dialog.box.getByText('Alarms of Unit 1: Annex were not acknowledged').waitFor()
  await list.row('Dairy 1').waitFor({ state: 'detached' })
  await dialog.ok.click()
  await page.getByText(en.t1002).waitFor()
  await list.empty.getByText(en.t33).waitFor()
})

test.for(['closed-connection', 'no-answer'] as const)(
  'a unit with %s is named, and no success is claimed',
  async (trouble, { enterApp }) => {
    const { page, site } = await enterApp('/alarms/active')
    const [list, dialog] = [alarmList(page), acknowledgeDialog(page)]
    await list.footer.getByText('2 of 2').waitFor()
    // What the unit tells this first dialog must not serve the second.
    await list.acknowledgeAllButton.click()
    await dialog.cancel.click()

    site.units[1].trouble(trouble, ALWAYS)
    await list.acknowledgeAllButton.click()
    await dialog.box.getByText('Unit 1: Annex could not be read').waitFor()
    await dialog.ok.click()
    await page.getByText(en.t4341.replace('{{units}}', 'Unit 1: Annex')).waitFor()
    expect(await page.getByText(en.t1002).count()).toBe(0)
    expect(acknowledged(site)).toEqual([['1043'], []])
  },
)

test('without the flag for writing, nothing can be acknowledged', async ({ enterApp }) => {
  const { page } = await enterApp('/alarms/active', { flags: { AlarmManagementWrite: false } })
  const list = alarmList(page)
  await list.footer.getByText('2 of 2').waitFor()
  async function expectBarred(button: typeof list.acknowledgeAllButton) {
    await button.hover({ force: true })
    await page.getByRole('tooltip', { name: en.t3213 }).waitFor()
    expect(await button.isDisabled()).toBe(true)
  }
  await expectBarred(list.acknowledgeAllButton)
  await list.row('Dairy 1').click()
  await expectBarred(alarmInfoDialog(page).acknowledge)
})

test('a session that is lost under a dialog ends on the login page', async ({ enterApp }) => {
  const { page, site } = await enterApp('/alarms/active')
  const dialog = alarmInfoDialog(page)
  await alarmList(page).row('Dairy 1').click()
  await dialog.box.waitFor()
  site.units[0].sessions.clear()
  await page.getByText(en.t2100).first().waitFor()
  await expect.poll(mainLayout(page).route).toBe('/login')
  expect(await dialog.box.count()).toBe(0)
})
