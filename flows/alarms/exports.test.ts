import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { oneUnitSite } from '../../simulator/sites/smallSites'
import { alarmList, clearedAlarmsLog, exportDialog } from '../pages/alarms'
import { mainLayout } from '../pages/mainLayout'
import { test } from '../support/fixtures'

const ALWAYS = { times: Infinity }
const AWKWARD_NAME = 'Door open, "rear" <2> & 3'

test('the export waits for a late unit, and holds the alarms of that moment', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/alarms/active')
  const annex = site.units[1]
  const [list, dialog] = [alarmList(page), exportDialog(page)]
  await list.footer.getByText('2 of 2').waitFor()
  await list.exportButton.click()
  await dialog.ok.click()
  await dialog.box.getByText(en.t1007).waitFor()
  await dialog.cancel.click()

  const release = annex.hold({ action: 'alarm_summary', ...ALWAYS })
  annex.raiseAlarm({ name: AWKWARD_NAME, device: 'Frozen food' })
  await list.exportButton.click()
  expect(await dialog.ok.isDisabled()).toBe(true)
  release()
  await dialog.toggle(en.t0)
  await dialog.toggle(en.t1)
  const lines = await dialog.save('alarms.csv')
  await dialog.box.getByText(en.t1006).waitFor()
  expect(lines.slice(3).map((cells) => cells.slice(0, 2))).toEqual([
    [en.t0],
    ['High temperature', 'Dairy 1'],
    [AWKWARD_NAME, 'Frozen food'],
    ['High temperature', 'Ice cream'],
    [en.t1],
    ['Defrost time exceeded', 'Fresh meat'],
  ])
})

test('a failed export saves nothing; one without a unit names it', async ({ enterApp }) => {
  const { page, site } = await enterApp('/alarms/active')
  const [main, annex] = site.units
  const [list, dialog] = [alarmList(page), exportDialog(page)]
  const saved: string[] = []
  page.on('download', (file) => saved.push(file.suggestedFilename()))
  await list.footer.getByText('2 of 2').waitFor()
  annex.trouble('http-500', ALWAYS)
  main.trouble('http-500', { action: 'alarm_detail_group', ...ALWAYS })
  await list.exportButton.click()
  await dialog.toggle(en.t0)
  await dialog.ok.click()
  await dialog.box.getByText(en.t1005).waitFor()

  main.recover()
  const lines = await dialog.save('alarms.csv')
  expect(lines.slice(4).map(([, device]) => device)).toEqual(['Dairy 1'])
  expect(await dialog.box.getByRole('alert').innerText()).toBe(
    en.t4342.replace('{{units}}', 'Unit 1: Annex'),
  )
  expect(saved).toEqual(['alarms.csv'])
})

test('the log page shows the rows of the exported log, and reads it only on request', async ({
  enterApp,
}) => {
  const alarms = Array.from({ length: 45 }, (_, index) => ({
    name: index === 44 ? AWKWARD_NAME : `Alarm ${index}`,
    state: 'cleared' as const,
  }))
  const { page, site, url } = await enterApp('/alarms/active', { site: oneUnitSite({ alarms }) })
  const [main] = site.units
  const [dialog, log] = [exportDialog(page), clearedAlarmsLog(page)]
  await alarmList(page).exportButton.click()
  await dialog.toggle(en.t3799)
  expect(await dialog.choice(en.t0).isDisabled()).toBe(true)
  const file = await dialog.save('alarm_history_export.csv')
  const lines = file.slice(file.findIndex(([first]) => first === '#') + 1)
  expect(lines[0]).toContain(AWKWARD_NAME)

  await page.goto(`${url}#/cleared-alarms`)
  await expect.poll(log.cells).toEqual(lines.slice(0, 20))
  await log.nextPageButton.click()
  await log.nextPageButton.click()
  await expect.poll(log.cells).toEqual(lines.slice(40, 45))

  await mainLayout(page).goTo('Alarms')
  await page.goBack()
  await expect.poll(log.cells).toEqual(lines.slice(0, 20))
  expect(main.commands('export_alarms')).toHaveLength(2)

  main.trouble('http-500', { action: 'export_alarms' })
  main.clearAlarm(main.raiseAlarm({ name: 'Newest' }))
  await log.refreshButton.click()
  await page.getByText(en.t4100).waitFor()
  expect(await log.rows.count()).toBe(20)
  await log.refreshButton.click()
  await log.rows.getByText('Newest').waitFor()
  expect(await page.getByText(en.t4100).count()).toBe(0)
})

test('a log that cannot be read does not pass for an empty one', async ({ enterApp }) => {
  const { page } = await enterApp('/cleared-alarms', {
    site: oneUnitSite({ alarms: [] }),
    prepare: ({ site }) => site.units[0].trouble('http-500', { action: 'export_alarms' }),
  })
  await page.getByText(en.t900).waitFor()
  await clearedAlarmsLog(page).refreshButton.click()
  await page.getByText('No alarms found').waitFor()
})
