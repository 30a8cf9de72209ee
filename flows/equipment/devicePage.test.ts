/*
 * Follows a single device through its alarms, settings, graph and status views, and checks what is
 * kept and what is dropped when the data, the address or the chosen device changes. The tests
 * enter at the equipment list, open a device by name, and then compare what the page shows with
 * what the simulated unit holds or was sent. Waits for one element to go often come before checks
 * on the next, as the old view could otherwise satisfy them.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { acknowledgeDialog } from '../pages/alarms'
import { editorDialog } from '../pages/configurationDialogs'
import { configurationRows } from '../pages/configurationRows'
import { devicePage, equipmentList, historySection, openDevice } from '../pages/equipment'
import { deviceSelector, mainLayout } from '../pages/mainLayout'
import { test } from '../support/fixtures'

test('the ticked alarm is acknowledged, though another has come since', async ({ enterApp }) => {
  const { page, site } = await enterApp('/equipment')
  const [, annex] = site.units
  const { alarms, badge } = await openDevice(page, 'Ice cream', 'Alarms')
  await page.waitForURL(/\/alarms\?alarm_type=active$/)
  await alarms.row('High temperature').waitFor()
  expect(await alarms.acknowledge.isDisabled()).toBe(true)

  await alarms.tickBox('High temperature').click()
  // Three alarms play different parts: High temperature is ticked and stays, Door open is ticked
  // but clears, and Fan fault comes later and is never ticked.
  const passing = annex.raiseAlarm({ name: 'Door open', device: 'Ice cream' })
  annex.raiseAlarm({ name: 'Fan fault', device: 'Ice cream' })
  await alarms.tickBox('Door open').click()
  annex.clearAlarm(passing)
  await alarms.row('Door open').waitFor({ state: 'detached' })
  // An alarm that clears has to leave the selection as well, or it would be acknowledged along
  // with the other.
  expect(await alarms.ticked.allTextContents()).toEqual([expect.stringMatching('High temp')])

  await alarms.acknowledge.click()
  await acknowledgeDialog(page).ok.click()
  await alarms.row('High temperature').getByText('Supervisor').waitFor()
  // Exactly one acknowledgement is sent, so neither the cleared alarm nor the newcomer was swept
  // along.
  expect(annex.commands('write_alarm_ack').map(({ attributes }) => attributes.ref)).toEqual([
    '2001',
  ])
  expect(await alarms.ticked.count()).toBe(0)
  expect(await alarms.row('High temperature').locator('input').isDisabled()).toBe(true)

  await alarms.clearedTab.click()
  expect(await alarms.row('Door open').locator('input').isDisabled()).toBe(true)
  // Door open is the one cleared row. High temperature and Fan fault are still active and make the
  // 2, as an acknowledged alarm goes on counting.
  expect([await alarms.rows.count(), await badge.textContent()]).toEqual([1, '2'])
})

test('without the write flag nothing is acknowledged', async ({ enterApp }) => {
  const { page } = await enterApp('/equipment', { flags: { AlarmManagementWrite: false } })
  const { alarms } = await openDevice(page, 'Dairy 1', 'Alarms')
  await alarms.tickBox('High temperature').click()
  // With a tick in place, the disabled button can no longer be put down to an empty selection.
  await alarms.ticked.waitFor()
  expect(await alarms.acknowledge.isDisabled()).toBe(true)
  // A disabled button may not receive pointer events itself, and force skips Playwright's check
  // for that.
  await alarms.acknowledge.hover({ force: true })
  await page.getByText(en.t3213).waitFor()
})

test('a failed read of the alarms does not pass for none', async ({ enterApp, allowErrors }) => {
  allowErrors(/500/)
  const { page, site } = await enterApp('/equipment')
  const [main] = site.units
  const { alarms } = await openDevice(page, 'Dairy 1', 'Alarms')
  await alarms.row('High temperature').waitFor()
  main.trouble('http-500', { action: 'read_device_alarms', times: Infinity })
  await page.getByText(en.t4100).waitFor()
  // Opened while the reads still fail, this tab must show the text for a failure. The one for an
  // empty list may come only after the recovery.
  await alarms.clearedTab.click()
  await alarms.row(en.t900).waitFor()
  main.recover()
  await alarms.row(en.t783).waitFor()
})

test.for([true, false])(
  'a setting is changed and read back, with EquipmentSettingsTable %s',
  async (isOn, { enterApp }) => {
    const { page, site } = await enterApp('/equipment', { flags: { EquipmentSettingsTable: isOn } })
    const history = historySection(page)
    const setpoint = configurationRows(page).row('Setpoint')
    const { badge, backButton } = await openDevice(page, 'Ice cream', 'Settings')
    await setpoint.enter('-26')
    // First the unit itself must hold the new value, then the page has to show what it read back.
    await expect.poll(() => site.units[1].device('Ice cream').setpoint).toBe(-26)
    await setpoint.line.getByText('-26.0 °C').waitFor()
    // The plus turns the flag into 1 or 0: with the table on there is a header for the history but
    // no open content, and with it off there is neither.
    expect([await history.header.count(), await history.content.count()]).toEqual([+isOn, 0])
    expect(await badge.textContent()).toBe('1')

    await backButton.click()
    await equipmentList(page).row('Ice cream').getByText('-26.0 °C').waitFor()
  },
)

test('the page follows a point to its new address', async ({ enterApp }) => {
  const { page } = await enterApp('/equipment?device_type=misc')
  const layout = mainLayout(page)
  const address = configurationRows(page).row('Bd-Pt')
  await openDevice(page, 'Outdoor temp', 'Settings')
  await address.line.waitFor()
  // The length of the browser's history is noted to show later that the new address replaced the
  // old entry and added none, so that Back does not lead to an address that is gone.
  const [before, steps] = [layout.route(), await page.evaluate(() => history.length)]

  const dialog = editorDialog(page, en.t163)
  await address.button.click()
  await dialog.field(en.t23).fill('5')
  await dialog.save.click()
  await expect.poll(layout.route).not.toBe(before)
  await address.line.waitFor({ state: 'detached' })
  // Between the two addresses the page must not claim that the device is unknown.
  expect(await page.getByText(en.t952).count()).toBe(0)
  await address.line.getByText('05-1.2').waitFor()
  expect(layout.route()).toMatch(/^\/equipment\/misc_[\d-]+\/settings$/)
  expect(await page.evaluate(() => history.length)).toBe(steps)
  expect(await deviceSelector(page).current.textContent()).toMatch('Outdoor temp')
})

test('a step to the next device starts everything anew', async ({ enterApp }) => {
  const { page, site } = await enterApp('/equipment')
  const [history, selector] = [historySection(page), deviceSelector(page)]
  const { alarms, badge, openTab } = await openDevice(page, 'Dairy 1')
  // Going back in time enables the button for newer data. That it is disabled again on Dairy 2
  // shows that the new device starts at the present.
  await history.older.click()
  await expect.poll(() => history.newer.isDisabled()).toBe(false)
  await badge.waitFor()
  await selector.next.click()
  await history.texts.getByText('Dairy 2').waitFor()
  expect([await history.newer.isDisabled(), await badge.count()]).toEqual([true, 0])

  site.units[0].raiseAlarm({ name: 'Door open', device: 'Dairy 2' })
  await openTab('Alarms')
  await alarms.tickBox('Door open').click()
  // Stepping away and back returns to the same alarm row, but its tick must not have survived.
  await selector.previous.click()
  await alarms.row('High temperature').waitFor()
  await selector.next.click()
  await alarms.row('Door open').waitFor()
  expect(await alarms.ticked.count()).toBe(0)

  await openTab('Graph')
  await mainLayout(page).activeTab.getByText('Graph').waitFor()
  expect(await badge.textContent()).toBe('1')
  await selector.next.click()
  await badge.waitFor({ state: 'detached' })
})

test('the chosen group outlasts another tab, but not a step to the next device', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/equipment')
  const service = page.getByRole('tab', { name: 'Service' })
  const select = page.getByTestId('deviceGroup-commandBarItem')
  const { openTab } = await openDevice(page, 'Dairy 1', 'Settings')
  await service.click()
  await select.click()
  await page.getByRole('option', { name: 'Defrost' }).click()
  await openTab('Alarms')
  // Waiting until the select is gone makes sure that the Defrost found later was remembered, and
  // is not the old element still on the page.
  await select.waitFor({ state: 'detached' })
  await openTab('Settings')
  await service.click()
  await select.getByText('Defrost').waitFor()

  await deviceSelector(page).next.click()
  await select.waitFor({ state: 'detached' })
  await service.click()
  await select.getByText('Controller').waitFor()
})

test('an address that names no device, or a view that is switched off', async ({ enterApp }) => {
  const { page, url } = await enterApp('/equipment', { flags: { DeviceConfiguration: false } })
  await openDevice(page, 'Dairy 1')
  // Serves as the known good address between the bad ones, and as the stem for the settings view.
  const bare = page.url().replace(/\/status$/, '')

  // Some of these look well formed but name no device, while others lack the numbers. Returning to
  // the good device after each one clears the message, so that the next must appear afresh.
  for (const id of ['refrig_0-9-9', 'freezers_0-1', 'refrig_7-1', 'refrig', 'misc_sensors']) {
    await page.goto(`${url}#/equipment/${id}/status`)
    await page.getByText(en.t952).waitFor()
    await page.goto(bare)
    await historySection(page).header.waitFor()
  }
  await page.goto(`${bare}/settings`)
  // The status view has to be gone first, or the check for an empty article could look at the
  // wrong content.
  await historySection(page).header.waitFor({ state: 'detached' })
  expect(await page.getByRole('article').last().textContent()).toBe('')
})

test('a device whose unit is away is not said to be unknown', async ({ enterApp, allowErrors }) => {
  allowErrors(/500/)
  const { page, site } = await enterApp('/equipment')
  await openDevice(page, 'Ice cream')
  site.units[1].trouble('http-500', { action: 'read_devices', times: Infinity })
  // After a reload the device has to be found by a new read, and that read fails. The page must
  // then name the unit that is away.
  await page.reload()
  await page.getByText('Unit 1: Annex could not be read.').waitFor()
  site.units[1].recover()
  await page.getByRole('button', { name: 'Retry' }).click()
  await devicePage(page).badge.waitFor()
})

test('a session lost under the open dialog ends on the login page', async ({ enterApp }) => {
  const { page, site } = await enterApp('/equipment')
  const { alarms } = await openDevice(page, 'Dairy 1', 'Alarms')
  await alarms.tickBox('High temperature').click()
  await alarms.acknowledge.click()
  await acknowledgeDialog(page).ok.waitFor()
  // Ends the session on the unit's side only, so the page learns of it from a later reply, with
  // the dialog still open.
  site.units[0].sessions.clear()
  await page.waitForURL(/#\/login/)
  await page.getByText(en.t2100).first().waitFor()
  await acknowledgeDialog(page).ok.waitFor({ state: 'detached' })
})
