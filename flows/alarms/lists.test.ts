import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { UnitTimeFormat } from '@/unit/site/preferences'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import type { AlarmRecord } from '../../simulator/records'
import { TWELVE_HOURS } from '../../simulator/sites/shorthand'
import { oneUnitSite, twoUnitSite } from '../../simulator/sites/smallSites'
import type { RunningUnit } from '../../simulator/startSite'
import { alarmList } from '../pages/alarms'
import { configurationPage } from '../pages/configuration'
import { configurationRows } from '../pages/configurationRows'
import { mainLayout } from '../pages/mainLayout'
import { test } from '../support/fixtures'

const DETAILS = 'alarm_detail_group'
const ALWAYS = { times: Infinity }

/** "Alarm 1" is the oldest. Every tenth has the action number 2. */
function numberedAlarms(length: number, state: AlarmRecord['state']): AlarmRecord[] {
  return Array.from({ length }, (_, index) => ({
    ref: index + 1,
    name: `Alarm ${index + 1}`,
    actionNumber: (index + 1) % 10 === 0 ? 2 : 1,
    state,
  }))
}

async function waitForPolls(unit: RunningUnit, count: number) {
  const before = unit.commands('alarm_summary').length
  await expect.poll(() => unit.commands('alarm_summary').length).toBeGreaterThan(before + count)
}

test('a long list is read as far as it is scrolled, and follows its changes', async ({
  enterApp,
}) => {
  const site = oneUnitSite({ alarms: numberedAlarms(2000, 'cleared') })
  const { page, site: running } = await enterApp('/alarms/cleared', { site })
  const [main] = running.units
  const list = alarmList(page)
  await list.footer.getByText('48 of 2000').waitFor()
  await waitForPolls(main, 2)
  expect(main.commands(DETAILS)).toHaveLength(4)

  const release = main.hold({ action: DETAILS, ...ALWAYS })
  main.clearAlarm(main.raiseAlarm({ name: 'Newest' }))
  await list.footer.getByText(en.t113).waitFor()
  expect((await list.names()).slice(0, 2)).toEqual(['Alarm 2000', 'Alarm 1999'])
  expect(await list.skeletons.count()).toBe(0)
  release()
  await expect.poll(async () => (await list.names())[0]).toBe('Newest')

  await list.scrollToEnd()
  await list.footer.getByText('2001 of 2001').waitFor({ timeout: 40_000 })
  expect((await list.names()).at(-1)).toBe('Alarm 1')
  await list.topButton.click()
  await list.row('Newest').waitFor()
})

test('at 1024 px the time of an acknowledgement is whole, on a 12-hour clock too', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/alarms/acked', {
    site: oneUnitSite({ ...TWELVE_HOURS, alarms: numberedAlarms(1, 'acked') }),
    context: { viewport: { width: 1024, height: 768 } },
  })
  const acknowledged = alarmList(page)
    .row('Alarm 1')
    .getByText(/^Supervisor .*M$/)
  const findExcess = () => acknowledged.evaluate((text) => text.scrollWidth - text.clientWidth)
  await expect.poll(findExcess).toBe(0)
})

test('filters and sorting act on the loaded alarms, and end with the tab', async ({ enterApp }) => {
  const { page } = await enterApp('/alarms', {
    site: oneUnitSite({ alarms: numberedAlarms(200, 'active') }),
  })
  const list = alarmList(page)
  await list.footer.getByText('48 of 200').waitFor()
  expect(mainLayout(page).route()).toBe('/alarms/active')

  await list.toggleFilter(5)
  await list.empty.getByText('Action Filter "action5"').waitFor()
  await list.toggleFilter(2)
  await list.sortBy(en.t7)
  await list.footer.getByText('Only loaded alarms sorted: 48').waitFor()
  expect(await list.names()).toEqual([160, 170, 180, 190, 200].map((ref) => `Alarm ${ref}`))

  await mainLayout(page).tab(en.t191).click()
  await list.empty.getByText(en.t33).waitFor()
  await mainLayout(page).tab(en.t0).click()
  await expect
    .poll(async () => (await list.names()).slice(0, 2))
    .toEqual(['Alarm 200', 'Alarm 199'])
})

test('the newest comes first, whichever way each unit writes its dates, also on a phone', async ({
  enterApp,
}) => {
  const alarmsAt = (...times: [month: number, day: number, hour: number][]) =>
    times.map(([month, day, hour]) => ({
      name: `${month}/${day} at ${hour}`,
      state: 'acked' as const,
      occurredAt: new Date(2024, month - 1, day, hour),
    }))
  const american = { dateformat: '0', timeformat: UnitTimeFormat.meridiem }
  const { page } = await enterApp('/alarms/acked', {
    site: twoUnitSite(
      { alarms: alarmsAt([10, 31, 13], [12, 1, 0], [10, 31, 11]), fields: american },
      { alarms: alarmsAt([11, 5, 9], [12, 27, 8]), fields: { dateformat: '3' } },
    ),
    context: { viewport: { width: 390, height: 800 } },
  })
  const list = alarmList(page)
  await list.row('10/31/24 01:00 PM').waitFor()
  await list.row('27/12/2024 08:00').waitFor()
  await list.sortBy(en.t8)
  await expect
    .poll(list.names)
    .toEqual(['12/27 at 8', '12/1 at 0', '11/5 at 9', '10/31 at 13', '10/31 at 11'])
  expect(await list.headings.allTextContents()).toEqual([en.t4, en.t7, en.t8])
})

test('the polls let the sessions end; opening a list and refreshing it do not', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/alarms/active')
  const list = alarmList(page)
  const [main, annex] = site.units
  await list.row('Ice cream').waitFor()
  const countUnmarked = () =>
    [main, annex].map(
      (unit) =>
        unit.commands('alarm_summary').filter(({ attributes }) => !attributes.session_update)
          .length,
    )
  // The bell and the sound have their own, slower polls, which mark only the login unit's.
  async function expectUnmarked(count: number, action: () => Promise<unknown>) {
    const [toMain = 0, toAnnex = 0] = countUnmarked()
    const polled = annex.commands('alarm_summary').length
    await action()
    await waitForPolls(annex, 4)
    const [nowToMain, nowToAnnex = 0] = countUnmarked()
    expect(nowToMain).toBe(toMain + count)
    expect(nowToAnnex - toAnnex).toBeGreaterThanOrEqual(count)
    expect(annex.commands('alarm_summary').length - polled).toBeGreaterThan(nowToAnnex - toAnnex)
  }

  await expectUnmarked(0, async () => {})
  await expectUnmarked(1, () => mainLayout(page).tab(en.t1).click())
  await expectUnmarked(1, () => list.refreshButton.click())
})

test.for([
  ['is away', 'closed-connection'],
  ['refuses', { error: XmlErrorCode.FAILED_AUTHORIZATION }],
  ['hangs', undefined],
] as const)(
  "a unit that %s is named, and the other's alarms come",
  async ([, trouble], { enterApp }) => {
    const { page, site } = await enterApp('/alarms/active')
    const [main, annex] = site.units
    const list = alarmList(page)
    await list.row('Ice cream').waitFor()

    const release = trouble ? () => {} : annex.hold(ALWAYS)
    if (trouble) annex.trouble(trouble, ALWAYS)
    await waitForPolls(main, 1)
    main.raiseAlarm({ name: 'Power failure' })
    await list.row('Power failure').waitFor({ timeout: 4000 })
    await list.warning.getByText('Unit 1: Annex could not be read').waitFor()
    expect(await list.row('Ice cream').count()).toBe(1)

    annex.clearAlarm(2001)
    annex.recover()
    release()
    await list.warning.waitFor({ state: 'detached' })
    await expect.poll(list.names).toEqual(['Power failure', 'High temperature'])
  },
)

test('an empty list says "no alarms" only when every unit has answered', async ({ enterApp }) => {
  const { page, site } = await enterApp('/alarms/active', {
    site: twoUnitSite({ alarms: [] }, { alarms: [] }),
    prepare: ({ site }) =>
      site.units[1].trouble('http-500', { action: 'alarm_summary', ...ALWAYS }),
  })
  const list = alarmList(page)
  await list.warning.getByText('Unit 1: Annex').waitFor()
  await page.getByText(en.t30).waitFor()
  expect(await page.getByText(en.t33).count()).toBe(0)

  site.units[1].recover()
  await list.empty.getByText(en.t33).waitFor()
})

test('details that fail at the first try are told of, and come by themselves', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/alarms/active', {
    prepare: ({ site }) => site.units[1].trouble('http-500', { action: DETAILS, ...ALWAYS }),
  })
  const list = alarmList(page)
  await list.footer.getByText(en.t30).waitFor()
  expect(await list.warning.innerText()).toContain('Unit 1: Annex')
  expect(await list.rows.allInnerTexts()).toEqual([expect.stringContaining('Dairy 1')])

  site.units[1].recover()
  await list.footer.getByText('2 of 2').waitFor()
})

test("the status tab shows each unit's own menus, and can raise a test alarm", async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/alarms/status')
  const [menus, rows] = [configurationPage(page), configurationRows(page)]
  const count = () => rows.row('Acknowledged alarms').line.innerText()
  await expect.poll(count).toContain('1')
  expect(mainLayout(page).route()).toBe('/alarms/status/20027/20027-0')
  await menus.chooseUnit('Annex')
  await expect.poll(count).toContain('0')

  await menus.open('Service', 'Test')
  await rows.row('System Test Alarm').button.click()
  await expect.poll(() => site.units[1].commands('write_list')).toHaveLength(1)
  await mainLayout(page).tab(en.t0).click()
  await alarmList(page).row('System test alarm').getByText('Unit: 1').waitFor()
})
