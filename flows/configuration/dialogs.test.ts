import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { UnitTimeFormat } from '@/unit/site/preferences'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { largestStaging } from '../../simulator/sites/longMenus'
import { menuSite } from '../../simulator/sites/smallSites'
import { USERS } from '../../simulator/sites/users'
import { address, text } from '../../simulator/topics/menus/rows'
import type { Trouble } from '../../simulator/trouble'
import { configurationPage } from '../pages/configuration'
import { editorDialog, stagingDialog } from '../pages/configurationDialogs'
import { configurationRows } from '../pages/configurationRows'
import { type App, test } from '../support/fixtures'

const SUCTION = '/configuration/20091-5/20083-1/20059-0'
const USER_LIST = '/configuration/20091-2/20085-1'
const TIME = '/configuration/20091-1'
const SENSORS = '/configuration/20091-6/20079-1/20071-1'

const writesTo = ({ site }: App, action = 'write_list', unit = 0) =>
  site.units[unit]?.commands(action).map(({ attributes }) => attributes) ?? []

describe('boxes', () => {
  test('a check list: cancelled, refused, and saved once', async ({ enterApp }) => {
    const app = await enterApp(SUCTION, { site: menuSite() })
    const [unit] = app.site.units
    const days = configurationRows(app.page).row('Days')
    const dialog = editorDialog(app.page, `${en.t902}: Days`)

    await days.button.click()
    await dialog.check('Mon').check()
    await dialog.cancel.click()
    await days.button.click()
    expect(await dialog.check('Mon').isChecked()).toBe(false)

    unit.trouble({ error: XmlErrorCode.BAD_INPUT }, { action: 'write_list' })
    await dialog.check('Tue').check()
    await dialog.save.click()
    await days.failed.waitFor()
    await expect.poll(() => dialog.check('Tue').isChecked()).toBe(false)

    await dialog.check('Sat').uncheck()
    await dialog.save.dblclick()
    await dialog.box.waitFor({ state: 'detached' })
    expect(writesTo(app)).toMatchObject([{ ival: '69' }, { ival: '1', fval: '', audit3: 'Days' }])
    expect(unit.row('20059-0', 'Days', { device: 'Suction MT' }).value).toBe(1)
    await expect.poll(() => days.button.innerText()).toBe('Sun')
  })

  test('a box that another user has changed meanwhile is left as it is', async ({ enterApp }) => {
    const app = await enterApp(SUCTION, { site: menuSite() })
    const days = app.site.units[0].row('20059-0', 'Days', { device: 'Suction MT' })
    const dialog = editorDialog(app.page, `${en.t902}: Days`)
    await configurationRows(app.page).row('Days').button.click()
    await dialog.check('Mon').check()

    expect(days.value).toBe(65)
    days.value = 1
    await expect.poll(() => dialog.check('Sat').isChecked()).toBe(false)
    await dialog.save.click()
    await dialog.box.waitFor({ state: 'detached' })
    expect(days.value).toBe(3)

    // Also where the list does not tell in time.
    await configurationRows(app.page).row('Days').button.click()
    await dialog.check('Tue').check()
    days.value = 9
    await dialog.save.click()
    await dialog.box.waitFor({ state: 'detached' })
    expect(days.value).toBe(13)
  })

  test('permissions change for the user whose row was opened', async ({ enterApp }) => {
    const app = await enterApp(USER_LIST, { site: menuSite() })
    const stored = () => app.site.units[0].row('20085-1', 'Permissions', { under: 'Manager' }).value
    const wanted = Number(stored()) + 2 ** 6 - 2 ** 11
    const dialog = editorDialog(app.page, en.t656)

    await configurationRows(app.page).row('Permissions', 1).button.click()
    await dialog.check('Configuration').check()
    await dialog.check('Start defrost').uncheck()
    await dialog.save.click()
    await dialog.box.waitFor({ state: 'detached' })

    expect(writesTo(app)).toMatchObject([{ bnum: '2', ival: String(wanted), fval: '' }])
    expect(stored()).toBe(wanted)
  })
})

describe('date and time', () => {
  const secondsOf = (clock: string) => Date.parse(`${clock}Z`) / 1000

  test.for([
    ['America/New_York', 'March 11th', '2024-03-11'],
    ['Europe/Berlin', 'March 31st', '2024-03-31'],
    ['Pacific/Auckland', 'March 6th', '2024-03-06'],
  ] as const)(
    'in %s another day keeps the time that the row has now',
    async (row, { enterApp }) => {
      const [timezoneId, dayName, day] = row
      const app = await enterApp(TIME, {
        site: menuSite({ fields: { timeformat: UnitTimeFormat.meridiem } }),
        context: { timezoneId },
        // Which puts the days to be picked into the future.
        prepare: ({ page }) => page.clock.install({ time: '2024-03-01T12:00Z' }),
      })
      const stored = () => app.site.units[0].row('20091-1', 'Set date and time')
      const { button } = configurationRows(app.page).row('Set date and time')
      const dialog = editorDialog(app.page, en.t83)

      await button.waitFor()
      stored().value = secondsOf('2024-03-05T21:30')
      await app.page.clock.fastForward(60_000)
      await button.filter({ hasText: '05/03/2024 09:30 PM' }).click()
      await dialog.box.getByRole('combobox').click()
      await app.page.getByRole('button', { name: dayName }).click()
      stored().value = secondsOf('2024-03-05T21:34')
      await dialog.save.click()
      await dialog.box.waitFor({ state: 'detached' })

      expect(writesTo(app)).toMatchObject([{ ival: String(secondsOf(`${day}T21:34`)) }])
      expect(stored().value).toBe(secondsOf(`${day}T21:34`))
    },
  )

  test("the current time is the computer's wall clock, and can be typed over", async ({
    enterApp,
  }) => {
    const app = await enterApp(TIME, { context: { timezoneId: 'Asia/Kolkata' } })
    const dialog = editorDialog(app.page, en.t83)

    await configurationRows(app.page).row('Set date and time').button.click()
    await dialog.box.waitFor()
    await app.page.clock.setFixedTime('2025-06-30T20:15Z')
    await dialog.box.getByRole('button', { name: en.t859 }).click()
    expect(await dialog.field(en.t3184).inputValue()).toBe('01:45')
    await dialog.field(en.t3184).press('Home')
    await app.page.keyboard.type('1\n')
    await dialog.box.waitFor({ state: 'detached' })

    expect(writesTo(app)).toMatchObject([{ ival: String(secondsOf('2025-07-01T11:45')) }])
  })
})

describe('the address of a point', () => {
  async function openOutdoorSensor(app: App) {
    await configurationRows(app.page).row('Bd-Pt', 1).button.click()
    const stored = (name: string) =>
      app.site.units[0].row('20071-1', name, { under: 'Outdoor temp' })
    return { dialog: editorDialog(app.page, en.t163), stored }
  }

  test("changing only a sensor's type makes exactly two writes", async ({ enterApp }) => {
    const app = await enterApp(SENSORS, { site: menuSite() })
    const { dialog, stored } = await openOutdoorSensor(app)
    const before = stored('Bd-Pt').text

    await dialog.choose(en.t34, 'NTC 10K')
    await dialog.save.click()
    await dialog.box.waitFor({ state: 'detached' })

    expect(writesTo(app).sort((a, b) => Number(b.pnum) - Number(a.pnum))).toMatchObject([
      { pnum: '4703', bnum: '2', ival: '0', iotype: '20', node: '41', mod: '1', point: '2' },
      { pnum: '4565', bnum: '2', ival: '1' },
    ])
    expect([stored('Bd-Pt').text, stored('Type').text]).toEqual([before, 'NTC 10K'])
    // This list is not polled.
    await configurationRows(app.page).row('Type', 1).line.getByText('NTC 10K').waitFor()
  })

  test('a new type takes along the address that the unit has by then', async ({ enterApp }) => {
    const app = await enterApp(SENSORS, { site: menuSite() })
    const [unit] = app.site.units
    const { dialog, stored } = await openOutdoorSensor(app)
    const place = { iotype: 20, node: 41, mod: 1, point: 7 }
    stored('Bd-Pt').value = place
    await dialog.choose(en.t34, 'NTC 10K')

    const reading = { action: 'read_list', tableaddress: 20071 }
    for (const trouble of ['http-500', { bend: 'missing', fields: ['pnum'] }] satisfies Trouble[]) {
      unit.trouble(trouble, { ...reading, times: Number.POSITIVE_INFINITY })
      await dialog.save.click()
      await app.page.getByText(`Bd-Pt, Unit 0: Main. ${en.t3403}`).waitFor()
      await configurationRows(app.page).row('Bd-Pt', 1).failed.waitFor({ state: 'detached' })
      unit.recover()
    }
    expect(writesTo(app)).toEqual([])

    await dialog.save.click()
    await dialog.box.waitFor({ state: 'detached' })
    expect([stored('Bd-Pt').value, stored('Type').text]).toEqual([place, 'NTC 10K'])
  })

  test('naming an input that is not connected yet leaves it so', async ({ enterApp }) => {
    const app = await enterApp(SENSORS, { site: menuSite() })
    const place = { iotype: 255, node: 0, mod: 0, point: 0 }
    app.site.units[0].row('20071-1', 'Bd-Pt', { under: 'Outdoor temp' }).value = place
    await app.page.reload()
    const { dialog } = await openOutdoorSensor(app)

    await dialog.box.getByText(en.t423, { exact: true }).waitFor()
    await dialog.field(en.t76).fill('Roof')
    await dialog.choose(en.t34, 'NTC 10K')
    await dialog.save.click()
    await dialog.box.waitFor({ state: 'detached' })
    expect(app.site.units[0].row('20071-1', 'Bd-Pt', { under: 'Roof' }).value).toEqual(place)
    expect(writesTo(app)).toHaveLength(3)
  })

  test('a bad number is never sent, and a refusal keeps what was entered', async ({ enterApp }) => {
    const app = await enterApp(SENSORS, { site: menuSite() })
    const { dialog, stored } = await openOutdoorSensor(app)

    for (const [label, typed] of [
      [en.t23, '100'],
      [en.t23, '12abc'],
      [en.t24, '1,5'],
      [en.t24, '1.000'],
      [en.t35, ''],
    ] as const) {
      await dialog.field(label).fill(typed)
      await dialog.field(label).press('Enter')
      await dialog.box.getByRole('alert').waitFor()
      await dialog.field(label).fill('7')
    }
    expect(writesTo(app)).toEqual([])

    app.site.units[0].trouble({ error: XmlErrorCode.BAD_INPUT }, { action: 'write_list' })
    await dialog.save.click()
    await configurationRows(app.page).row('Bd-Pt', 1).failed.waitFor()
    await dialog.save.click()
    await dialog.box.waitFor({ state: 'detached' })
    expect(stored('Bd-Pt').text).toBe('07-7.7')

    await openOutdoorSensor(app)
    await dialog.choose(en.t56, en.t477)
    await dialog.choose(en.t167, 'Any door open')
    await dialog.save.click()
    await expect.poll(() => stored('Bd-Pt').text).toBe('CA-02')
  })

  test('when one of two writes is refused, the next try takes the other back', async ({
    enterApp,
  }) => {
    const app = await enterApp(SENSORS, { site: menuSite() })
    const { dialog, stored } = await openOutdoorSensor(app)
    const refused = { action: 'write_list', attributes: { pnum: 4553 } }
    app.site.units[0].trouble({ error: XmlErrorCode.BAD_INPUT }, refused)

    await dialog.field(en.t76).fill('Roof')
    await dialog.field(en.t35).fill('7')
    await dialog.save.click()
    await configurationRows(app.page).row('Bd-Pt', 1).failed.waitFor()
    expect(stored('Bd-Pt').text).toBe('41-1.7')

    await dialog.field(en.t76).fill('Outdoor temp')
    await dialog.field(en.t35).fill('2')
    await dialog.save.click()
    await dialog.box.waitFor({ state: 'detached' })
    expect(stored('Bd-Pt').text).toBe('41-1.2')
  })

  test('a point that is neither analog nor digital has a name and a number', async ({
    enterApp,
  }) => {
    const place = { iotype: 21, node: 5, mod: 2, point: 3 }
    const rows = [text('Name', 'Panel', { pnum: 4657 }), address('Address', place, { pnum: 4708 })]
    const site = menuSite({ menus: { 20091: { 12: { label: 'Panels', rows } } } })
    const app = await enterApp('/configuration/20091-12', { site })
    const dialog = editorDialog(app.page, en.t163)

    await configurationRows(app.page).row('Address').button.click()
    await dialog.field(en.t76).fill(' Hall panel ')
    await dialog.field(en.t77).fill('12')
    const stored = (name: string) => app.site.units[0].row('20091-12', name)
    stored('Address').value = { ...place, point: 8 }
    await dialog.save.click()
    await dialog.box.waitFor({ state: 'detached' })

    const moved = { ...place, node: 12, point: 8 }
    expect([stored('Name').value, stored('Address').value]).toEqual(['Hall panel', moved])
  })
})

describe('the staging pattern', () => {
  test('is edited, saved to the unit shown, and opened again', async ({ enterApp }) => {
    const app = await enterApp(SUCTION, { site: menuSite() })
    const annex = app.site.units[1]
    const { button } = configurationRows(app.page).row('Staging pattern')
    const dialog = stagingDialog(app.page)
    await configurationPage(app.page).chooseUnit('Annex')
    await app.page.goto(`${app.url}#${SUCTION}`)
    await app.page.getByText('Suction LT', { exact: true }).waitFor()

    await button.click()
    expect(await dialog.button(0, 1).isDisabled()).toBe(true)
    // On the way to 4 the count is 0 and then 40, which must lose no step.
    await dialog.count.fill('')
    await expect.poll(() => dialog.capacities.count()).toBe(0)
    await dialog.count.pressSequentially('40')
    await dialog.count.press('Backspace')
    await dialog.button(1, 3).click()
    await dialog.button(3, 1, 1).click()
    expect(await dialog.capacities.allInnerTexts()).toEqual(['0', '40', '15', '10'])
    await dialog.ok.click()

    await app.page.getByText(en.t3790).waitFor()
    expect(writesTo(app, 'write_patterns', 1)).toMatchObject([{ arg1: '1', steps: '4' }])
    expect(annex.device('Suction LT').staging?.steps).toEqual([0, 17, 3, 1])
    await button.filter({ hasText: '4' }).click()
    await expect.poll(() => dialog.capacities.allInnerTexts()).toEqual(['0', '40', '15', '10'])
  })

  test('takes its count from the reply, and keeps all 40 bits of a step', async ({ enterApp }) => {
    const app = await enterApp(SUCTION, { site: menuSite() })
    const [unit] = app.site.units
    const { button } = configurationRows(app.page).row('Staging pattern')
    const dialog = stagingDialog(app.page)

    await button.filter({ hasText: '7' }).waitFor()
    unit.hold({ action: 'read_list', times: Number.POSITIVE_INFINITY })
    unit.device('Suction MT').staging = largestStaging()
    await button.click()
    await dialog.button(1, 8, 4).click()
    await dialog.ok.click()

    await app.page.getByText(en.t3790).waitFor()
    const wanted = largestStaging().steps.with(1, 31 * 2 ** 35 + 1)
    expect(unit.device('Suction MT').staging?.steps).toEqual(wanted)
  })

  test('says when it cannot be read or saved', async ({ enterApp }) => {
    const app = await enterApp(SUCTION, { site: menuSite() })
    const { button } = configurationRows(app.page).row('Staging pattern')
    const dialog = stagingDialog(app.page)
    app.site.units[0].trouble('broken-xml', { action: 'get_patterns' })
    app.site.units[0].trouble({ error: XmlErrorCode.BAD_INPUT }, { action: 'write_patterns' })

    await button.click()
    await app.page.getByText(en.t3788).waitFor()
    expect(await dialog.box.count()).toBe(0)

    await button.click()
    for (const typed of ['1.000', '1,000', '2,5', '']) {
      await dialog.count.fill(typed)
      await expect.poll(() => dialog.ok.isDisabled()).toBe(true)
    }
    await dialog.count.fill('100')
    await dialog.ok.click()
    await app.page.getByText('Staging pattern, Unit 0: Main.').waitFor()
    expect(writesTo(app, 'write_patterns')).toMatchObject([{ steps: '80' }])

    // What was entered is still there. The pattern of a write without an answer is nobody else's.
    app.site.units[0].trouble('lost-answer', { action: 'write_patterns', times: 9 })
    await dialog.ok.click()
    await app.page.getByText(en.t4220).waitFor()
    app.site.units[0].recover()
    await dialog.ok.click()
    await dialog.box.waitFor({ state: 'detached' })
    expect(app.site.units[0].device('Suction MT').staging?.steps).toHaveLength(80)
  })

  test('one that somebody else has saved meanwhile is replaced only when asked', async ({
    enterApp,
  }) => {
    const app = await enterApp(TIME, { site: menuSite() })
    await configurationRows(app.page).row('Set date and time').button.waitFor()
    await app.page.goto(`${app.url}#${SUCTION}`)
    const group = app.site.units[0].device('Suction MT')
    const { row, question } = configurationRows(app.page)
    const dialog = stagingDialog(app.page)
    await row('Staging pattern').button.click()
    await dialog.count.fill('3')

    const compressors = [{ capacity: 20, unloaders: [25, 25] }, { capacity: 15 }, { capacity: 30 }]
    const theirs = { compressors, steps: [0, 1] }
    group.staging = theirs
    // Who leaves in the middle would not be asked.
    const release = app.site.units[0].hold({ action: 'get_patterns' })
    await dialog.ok.click()
    await app.page.goBack()
    release()
    await question.box.getByText('Somebody else has changed Staging pattern').waitFor()
    await question.cancel.click()
    expect([await dialog.capacities.count(), group.staging]).toEqual([3, theirs])

    // The answer is about the pattern that was asked about, not about a later one.
    await dialog.ok.click()
    await question.box.waitFor()
    const later = { compressors, steps: [0, 2] }
    group.staging = later
    const looks = () => app.site.units[0].commands('get_patterns').length
    const before = looks()
    await question.ok.click()
    await expect.poll(looks).toBe(before + 1)
    await question.box.waitFor()
    expect(group.staging).toEqual(later)
    await question.ok.click()
    await dialog.box.waitFor({ state: 'detached' })
    expect(group.staging?.steps).toEqual([0, 1, 3])
  })
})

test.for([
  ['as Manager', { user: USERS.manager }],
  ['with writing switched off', { flags: { SystemConfigurationWrite: false } }],
] as const)('%s no dialog opens', async ([, options], { enterApp }) => {
  const { page, url } = await enterApp(SUCTION, { site: menuSite(), ...options })

  for (const [path, label, value] of [
    [SUCTION, 'Staging pattern', '7'],
    [SUCTION, 'Days', 'Sun Sat'],
    [TIME, 'Set date and time', '2024'],
    [USER_LIST, 'Permissions', 'rights'],
    [SENSORS, 'Bd-Pt', '41-1.1'],
  ] as const) {
    await page.goto(`${url}#${path}`)
    const { line } = configurationRows(page).row(label)
    await line.getByText(value).waitFor()
    expect(await line.getByRole('button', { disabled: false }).count(), label).toBe(0)
  }
})
