import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { twoUnitSite } from '../simulator/sites/smallSites'
import { acknowledgeDialog, alarmList, exportDialog } from './pages/alarms'
import { configurationPage } from './pages/configuration'
import { dashboardOf } from './pages/dashboard'
import { equipmentList } from './pages/equipment'
import { deviceSelector, mainLayout } from './pages/mainLayout'
import { reportsPage } from './pages/reports'
import { systemPage, updateWizard } from './pages/system'
import { type App, type EnterOptions, test } from './support/fixtures'

const UNREAD = 'Unit 1: Annex could not be read'

/** As in a store without remote access: by its host name, only the login unit can be reached. */
const BY_HOST_NAME: EnterOptions = {
  site: twoUnitSite({ alarms: [], internet: { ip: '0' } }, { internet: { ip: '0' } }),
  prepare({ site: { units } }: App) {
    units[0].url = units[0].url.replace('127.0.0.1', 'localhost')
  },
}

test('no alarm list or command passes over a unit without an address', async ({ enterApp }) => {
  const { page, site } = await enterApp('/', BY_HOST_NAME)
  const [main, annex] = site.units
  const [layout, dashboard, list] = [mainLayout(page), dashboardOf(page), alarmList(page)]
  await dashboard.unreadUnits.getByText(UNREAD).waitFor()
  await dashboard.tile('alarms').placeholder.getByText(en.t66).waitFor()
  expect(await layout.alarmWarning.getAttribute('aria-label')).toContain(UNREAD)

  await page.goto('#/alarms/active')
  await list.warning.getByText(UNREAD).waitFor()
  await page.getByText(en.t30).waitFor()
  expect(await page.getByText(en.t33).count()).toBe(0)

  main.raiseAlarm({ name: 'Power failure' })
  await list.row('Power failure').waitFor()
  await list.acknowledgeAllButton.click()
  await acknowledgeDialog(page).ok.click()
  await page.getByText('The alarms there were not acknowledged.').waitFor()
  // By keyboard: the notice may lie over the button, and stays for as long as the mouse is on it.
  await list.exportButton.press('Enter')
  await exportDialog(page).box.getByText(UNREAD).waitFor()
  expect(annex.log).toEqual([])
})

test('the lists of devices miss a unit without an address', async ({ enterApp }) => {
  const { page } = await enterApp('/equipment', BY_HOST_NAME)
  await equipmentList(page).warning.getByText(UNREAD).waitFor()
  await equipmentList(page).open('Dairy 1')
  await deviceSelector(page).current.click()
  await deviceSelector(page).list.getByText(UNREAD).waitFor()
  await page.goto('#/equipment/refrig_1-300-1-1/status')
  await page.getByText(UNREAD).waitFor()
})

test('no kind of device passes for missing while a unit is unread', async ({ enterApp }) => {
  const { page } = await enterApp('/equipment', {
    ...BY_HOST_NAME,
    site: twoUnitSite({ racks: [], alarms: [], internet: { ip: '0' } }, { internet: { ip: '0' } }),
  })
  await page.getByText(en.t951).first().waitFor()
  await page.getByText(UNREAD).waitFor()
  expect(await page.getByText(en.t960).or(page.getByText(en.t916)).count()).toBe(0)
})

test('a unit without an address is listed where units are chosen, but cannot be', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/configuration', BY_HOST_NAME)
  const [system, wizard, reports] = [systemPage(page), updateWizard(page), reportsPage(page)]
  await configurationPage(page).unitSelect.click()
  const option = page.getByRole('option', { name: 'Annex' })
  expect(await option.getAttribute('aria-disabled')).toBe('true')

  await page.goto('#/reports')
  await reports.open(en.t150)
  expect(await reports.dialog.unit('Unit 1: Annex').isDisabled()).toBe(true)
  await page.keyboard.press('Escape')

  await page.goto('#/system/software-management')
  await system.card('Unit 1: Annex').getByText(en.t4310).waitFor()
  await system.tile(en.t2260).click()
  expect(await wizard.unitBox(1).isDisabled()).toBe(true)
  expect(await wizard.unitBox(0).isChecked()).toBe(true)
})
