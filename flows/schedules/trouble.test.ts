import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import type { RunningUnit } from '../../simulator/startSite'
import { loginPage } from '../pages/loginPage'
import { schedulesPage } from '../pages/schedules'
import { test } from '../support/fixtures'

const ALWAYS = { times: Number.POSITIVE_INFINITY }
const MONDAY = 0

test('a failed read never passes for "no schedules", and Retry reads again', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/500/)
  const { page, site } = await enterApp('/schedules', {
    site: stillSupermarket(),
    prepare: ({ site }) => site.units[0].trouble('http-500', { action: 'read_devices', ...ALWAYS }),
  })
  const [plant, building] = site.units as [RunningUnit, RunningUnit]
  const screen = schedulesPage(page)
  async function expectFailureThenRetry(unit: RunningUnit, message: string) {
    await screen.content.getByText(message).waitFor()
    expect(await screen.exportButton.isDisabled()).toBe(true)
    unit.recover()
    await screen.retryButton.click()
  }

  await expectFailureThenRetry(plant, en.t914)
  await expect.poll(() => screen.bars(MONDAY)).toEqual(['06:00-22:00'])

  plant.trouble('broken-xml', { action: 'read_holidays' })
  await screen.open('Store', 'Holidays')
  await expectFailureThenRetry(plant, en.t4440)
  await expect.poll(screen.rows).toHaveLength(3)

  await screen.chooseUnit('Building')
  await screen.open('Lighting', 'Outside')
  await expect.poll(() => screen.bars(MONDAY)).toEqual(['00:00-06:00', '22:00-23:59'])
  building.trouble('http-500', { action: 'read_store_schedule' })
  await screen.open('Lighting', 'Sales floor')
  await expectFailureThenRetry(building, en.t4443)
  await expect.poll(() => screen.bars(MONDAY)).toEqual(['05:30-22:30'])

  building.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'read_hvac_unit' })
  await screen.open('HVAC', 'Offices')
  await loginPage(page).button.waitFor()
})

test('a unit that goes away is named, the other stays in use, and it comes back whole', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/net::ERR/)
  const { page, site } = await enterApp('/schedules', { site: stillSupermarket() })
  const building = site.units[1] as RunningUnit
  const screen = schedulesPage(page)
  await screen.open('Refrigeration', 'Defrost', 'Pack C', 'Suction C LT')
  await expect.poll(() => screen.bars(MONDAY)).toHaveLength(4)

  building.trouble('closed-connection', ALWAYS)
  await screen.chooseUnit('Building')
  for (const notice of [en.t4441, en.t4442]) {
    await page.getByText(notice.replace('{{unit}}', 'Unit 1: Building')).waitFor()
  }
  await screen.retryButton.waitFor()
  await screen.open('Lighting', en.t3195)
  await screen.caption.getByText(en.t3195).waitFor()
  await screen.retryButton.waitFor()

  building.recover()
  await screen.retryButton.click()
  await expect.poll(() => screen.bars(MONDAY)).toEqual(['05:30-22:30'])
  await screen.node('Lighting', 'Outside').waitFor()
  expect(building.commands('read_schedule')).toEqual([])

  building.trouble('no-answer', ALWAYS)
  await screen.open('HVAC', 'Offices')
  await screen.chooseUnit('Refrigeration')
  await screen.open('Store', 'Holidays')
  await expect.poll(screen.rows).toHaveLength(3)
})

test('a list that failed or is late never passes for an empty group, and is read again', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/500/)
  const { page, site } = await enterApp('/schedules', { site: stillSupermarket() })
  const building = site.units[1] as RunningUnit
  const screen = schedulesPage(page)
  building.trouble('http-500', { action: 'read_hvacs' })
  building.trouble('http-500', { action: 'read_lighting' })
  await screen.chooseUnit('Building')

  await screen.open('Lighting', en.t3195)
  await screen.caption.getByText('Sales floor').waitFor()
  await screen.node('Lighting', 'Outside').waitFor()

  await screen.open('HVAC')
  await screen.retryButton.click()
  await screen.caption.getByText('Store hours').waitFor()
  await screen.open('HVAC', 'Offices')
})

test("Back after a change of unit asks no unit for another's item", async ({ enterApp }) => {
  const { page, site } = await enterApp('/schedules', { site: stillSupermarket() })
  const screen = schedulesPage(page)
  await screen.chooseUnit('Building')
  await screen.open('Lighting', 'Outside')
  await screen.open('Store', 'Holidays')
  await page.goBack()
  await screen.caption.getByText('Outside').waitFor()
  await page.goForward()
  await screen.chooseUnit('Refrigeration')

  await page.goBack()
  await page.waitForURL(/store-hours/)
  expect(site.units[0].commands('read_lighting_zone')).toEqual([])
})

test('a period whose times are missing keeps its row, and draws no bar', async ({ enterApp }) => {
  const { page, site } = await enterApp('/schedules/store-hours/tableview', {
    site: stillSupermarket(),
  })
  const screen = schedulesPage(page)
  site.units[0].trouble(
    { bend: 'missing', fields: ['on_time', 'holidays'] },
    { action: 'read_schedule' },
  )
  await screen.open('Refrigeration', 'Shutdown', 'Rack A chilled', 'Suction A1 meat')
  await expect
    .poll(screen.rows)
    .toEqual(['3|Deli Sunday|Deli counter|Standard|Shutdown||23:59||S------'])
  await screen.tab('Calendar').click()
  await screen.content.getByText('Sunday', { exact: true }).waitFor()
  expect(await screen.content.getByRole('button').count()).toBe(0)
})
