import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { withUnits } from '../../simulator/sites/shorthand'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import type { RunningUnit } from '../../simulator/startSite'
import { copyTestClient } from '../../simulator/topics/wizards/copyTestClient'
import { configurationPage } from '../pages/configuration'
import { type CopyStepName, copyWizard } from '../pages/copyWizard'
import { QUICK_SETUP } from '../pages/wizards'
import { type App, type EnterOptions, test } from '../support/fixtures'
import { savedFile } from '../support/savedFile'

type EnterApp = (route: string, options: EnterOptions) => Promise<App>

/** The unit finishes nothing by itself within a test: its clock has to be moved. */
const SLOW = 600_000
const REFUSAL = { error: XmlErrorCode.BAD_INPUT }
const read = (index: number) => ({ action: 'read_list', tableaddress: 20104, index })
const write = (index: number) => ({ action: 'write_list', tableaddress: 20104, index })

function sent(unit: RunningUnit, { action, index }: ReturnType<typeof read>) {
  return unit
    .commands(action)
    .map(({ attributes }) => attributes)
    .filter((command) => command.tableaddress === '20104' && command.index === String(index))
}

async function enterWizard(enterApp: EnterApp, options: EnterOptions = {}) {
  const site = withUnits(stillSupermarket(), { durations: { loadSource: 0, copyTarget: SLOW } })
  const app = await enterApp(QUICK_SETUP, { site, ...options })
  return { ...app, unit: app.site.units[0], wizard: copyWizard(app.page) }
}

async function enterStep(enterApp: EnterApp, step: CopyStepName, options?: EnterOptions) {
  const app = await enterWizard(enterApp, options)
  await app.wizard.open()
  await app.wizard.chooseSource('Dairy 1')
  await app.wizard.enabledNext.waitFor()
  await app.wizard.goTo(step)
  return app
}

test('two targets get what was edited and ticked, twice', async ({ enterApp }) => {
  const { wizard, unit, site } = await enterStep(enterApp, 'settings', {
    prepare({ site }) {
      site.units[0].device('Dairy 1').settings = { 'r07 Sout Diff': 35 }
      site.units[0].record.targetsOnAPage = 6
    },
  })
  const bystander = unit.settings('Poultry')
  const release = unit.hold(write(2))
  await wizard.line('Cutout').enter('3.5')
  await expect.poll(() => wizard.next.isDisabled()).toBe(true)
  // A group that is opened again during the write must not show the value from before it.
  await wizard.openGroup.click()
  await wizard.groups.first().click()
  release()
  await wizard.line('Cutout').saved.waitFor()
  const bpidx = Number(unit.scan().find(({ name }) => name === 'Dairy 1')?.bpidx)
  expect(sent(unit, write(2))).toMatchObject([{ bpidx: String(bpidx - 1), group: '0' }])

  await wizard.goTo('sourceAlarms')
  await wizard.choose('Low temperature', 0, 'Log only')
  await wizard.choose('High temperature', 1, '7')
  await wizard.turnTo(2)
  await wizard.choose('Clock not set', 0, 'Severe')
  await wizard.goTo('sourceGraph')
  await wizard.choose('u17 Ther air', 0, '10 min')
  await wizard.row('u17 Ther air').getByTestId('toggle-wrapper').click()
  await wizard.goTo('parameters')
  await wizard.tick('r07 Sout Diff').click()
  await wizard.goTo('alarms')
  expect(await wizard.row('Low temperature').innerText()).toMatch(/Log only/)

  await wizard.goTo('devices')
  await wizard.tick('Fresh meat 1').click()
  // Shift ticks no range.
  await wizard.tick('Produce 2').click({ modifiers: ['Shift'] })
  await wizard.enabledNext.waitFor()
  unit.record.targetsOnAPage = 1
  await wizard.goTo('copy')
  await expect.poll(() => sent(unit, write(10)).length).toBe(1)
  site.advanceClock(SLOW)
  await wizard.copied.waitFor()
  expect([await wizard.back.isDisabled(), await wizard.next.isDisabled()]).toEqual([true, true])
  site.advanceClock(SLOW)
  await wizard.enabledNext.waitFor()
  expect(await wizard.copied.count()).toBe(2)
  const reads = sent(unit, read(10)).length

  expect(unit.settings('Dairy 1')).toMatchObject({
    Cutout: '3.5 °C',
    'Low temperature': 'Log only',
    'High temperature action': '7',
    'Clock not set': 'Severe',
    'Log: u17 Ther air': '10 min',
    'u17 Ther air HACCP': 'Off',
  })
  const copied = { ...unit.settings('Dairy 1'), 'r07 Sout Diff': '20' }
  expect([unit.settings('Fresh meat 1'), unit.settings('Produce 2')]).toEqual([copied, copied])
  expect(unit.settings('Poultry')).toEqual(bystander)

  await wizard.back.click()
  await wizard.tick('Fresh meat 1').click()
  expect(sent(unit, read(10))).toHaveLength(reads)
  await wizard.goTo('copy')
  await expect.poll(() => sent(unit, write(10)).length).toBe(2)
  expect(await wizard.copied.count()).toBe(0)
  site.advanceClock(SLOW)
  await wizard.enabledNext.click()
  await wizard.box.waitFor({ state: 'detached' })
  await expect
    .poll(() => unit.commands('bd_commands'))
    .toMatchObject([{ attributes: { index: '200' } }])
})

describe('the source', () => {
  test('Next waits for each choice, and an RZ2 goes the shorter way', async ({ enterApp }) => {
    const { wizard, unit, site } = await enterWizard(enterApp)
    unit.record.durations = { loadSource: SLOW }
    await wizard.open()
    for (const name of ['Dairy 1', 'Drinks']) {
      await wizard.chooseSource(name)
      expect(await wizard.next.isDisabled()).toBe(true)
      await wizard.box.getByText('Reading the controller').waitFor()
      expect(await wizard.next.isDisabled()).toBe(true)
      site.advanceClock(SLOW)
      await wizard.enabledNext.waitFor()
      // Until its mark has gone, the select takes no other choice.
      await wizard.line('Source controller').saved.waitFor({ state: 'detached' })
    }

    await wizard.goTo('alarms')
    for (const step of ['files', 'sourceGraph', 'sourceAlarms', 'source'] as const) {
      await wizard.back.click()
      await wizard.step(step).waitFor()
    }
    await wizard.enabledNext.waitFor()
    expect(await wizard.sourceSelect.innerText()).toMatch('Drinks')
    expect([0, 2, 6].map((index) => sent(unit, read(index)).length)).toEqual([1, 0, 0])
  })

  test('a failed wait can be tried again, and closing ends a wait', async ({ enterApp }) => {
    const { wizard, unit, page } = await enterWizard(enterApp)
    unit.record.durations = { loadSource: SLOW }
    await wizard.open()
    await wizard.sourceSelect.waitFor()
    unit.trouble('broken-xml', { ...read(1), after: 2 })
    await wizard.chooseSource('Dairy 1')
    await wizard.failure.waitFor()
    expect(await wizard.next.isDisabled()).toBe(true)
    await wizard.failure.getByRole('button').click()
    await wizard.failure.waitFor({ state: 'detached' })

    async function countReads(milliseconds: number) {
      const before = sent(unit, read(1)).length
      await page.waitForTimeout(milliseconds)
      return sent(unit, read(1)).length - before
    }
    // A unit that answers quickly is not asked as quickly.
    expect(await countReads(800)).toBeLessThan(4)

    await wizard.back.click()
    await wizard.question.ok.click()
    await expect.poll(() => unit.commands('bd_commands').length).toBe(1)
    // A read that left before the exit command may arrive after it.
    await page.waitForTimeout(300)
    expect(await countReads(700)).toBe(0)
  })

  test('the HVAC variant offers the HVAC controllers, and copies', async ({ enterApp }) => {
    const { wizard, site, page } = await enterWizard(enterApp)
    const unit = site.units[1] as RunningUnit
    unit.record.durations = { loadSource: 0, copyTarget: 0 }
    await configurationPage(page).chooseUnit('Building')
    const [source = '', target = ''] = unit
      .scan('hvac')
      .flatMap((d) => (d.bpidx ? `${d.name}` : []))
    unit.device(source).settings = { 'Night offset': 7 }
    await wizard.open('hvac')
    await wizard.sourceSelect.click()
    expect((await page.getByRole('option').allInnerTexts()).join()).not.toMatch('Dairy')
    await wizard.sourceSelect.click()
    await wizard.chooseSource(source)
    await wizard.goTo('devices')
    await wizard.tickAll.click()
    await wizard.goTo('copy')
    await wizard.enabledNext.waitFor()
    expect(unit.settings(target)['Night offset']).toMatch('7')
  })
})

describe('the tables', () => {
  test('a search reads each page once, and stays behind with its step', async ({ enterApp }) => {
    const { wizard, unit } = await enterStep(enterApp, 'parameters')
    await wizard.tick('Cutout').waitFor()
    await wizard.search.pressSequentially('zzz')
    await wizard.box.getByText(en.t3402).waitFor()
    expect(sent(unit, read(6)).map(({ page }) => page)).toEqual(['0', '0', '1', '2'])

    // The box in the header also ticks what a search hides, so a search has none.
    await wizard.search.fill('r07 Sout Diff ')
    await wizard.tick('r07 Sout Diff').waitFor()
    expect(await wizard.tickAll.count()).toBe(0)
    await wizard.search.fill('')
    const clearAll = unit.hold(write(6))
    await wizard.tickAll.click()
    expect(await wizard.tick('Cutout').isChecked()).toBe(false)
    clearAll()
    await wizard.enabledNext.waitFor()
    expect(unit.row('20104-6', 'Cutout').value).toBe(0)

    await wizard.back.click()
    await wizard.goTo('parameters')
    await wizard.tick('Cutout').waitFor()
    const release = unit.hold({ ...read(6), attributes: { page: 1 } })
    await wizard.search.fill('Cut')
    await wizard.goTo('alarms')
    release()
    await wizard.tick('High temperature').waitFor()
    expect(await wizard.search.inputValue()).toBe('')
    expect(await wizard.tick('Cutout').count()).toBe(0)

    await wizard.search.fill('clock')
    await wizard.tick('Clock not set').click()
    await wizard.enabledNext.waitFor()
    expect(sent(unit, write(7))).toMatchObject([{ page: '1' }])
    expect(await wizard.tick('Clock not set').isChecked()).toBe(false)
  })

  test('the box in the header passes over a heading, which has none', async ({ enterApp }) => {
    const { wizard, page } = await enterStep(enterApp, 'parameters', {
      prepare({ site }) {
        site.units[0].device('Dairy 1').parameterHeading = 'Thermostat'
      },
    })
    await wizard.row('Thermostat').waitFor()
    for (const isTicked of [false, true]) {
      await wizard.tickAll.click()
      await wizard.enabledNext.waitFor()
      expect(await wizard.tickAll.isChecked()).toBe(isTicked)
      expect(await wizard.tick('Cutout').isChecked()).toBe(isTicked)
    }
    expect(await page.getByTestId('configurationListItem-xmError-notification').count()).toBe(0)
    expect(await wizard.tick('Thermostat').count()).toBe(0)
  })

  test('refused changes go back, and each row keeps its own mark', async ({ enterApp }) => {
    const { wizard, unit, page } = await enterStep(enterApp, 'sourceAlarms')
    await wizard.row('High temperature').waitFor()
    const release = unit.hold(write(3))
    await wizard.choose('High temperature', 0, 'Normal')
    unit.trouble(REFUSAL, write(3))
    await wizard.choose('Low temperature', 0, 'Disabled')
    expect(await wizard.box.getByRole('img', { name: en.t4221 }).count()).toBe(2)
    release()
    await page.getByTestId('configurationListItem-xmError-notification').first().waitFor()
    await expect.poll(() => wizard.rows.getByRole('img').count()).toBe(0)
    expect(await wizard.row('High temperature').innerText()).toMatch('Normal')
    expect(await wizard.row('Low temperature').innerText()).toMatch('Severe')

    const all = wizard.box.getByText(en.t3413)
    unit.trouble(REFUSAL, write(3))
    await all.click()
    await wizard.row('Low temperature').waitFor()
    expect(await wizard.box.getByRole('switch').isChecked()).toBe(false)
    await all.click()
    await wizard.enabledNext.waitFor()
    expect(unit.settings('Dairy 1')['Clock not set']).toBe('Normal')
  })

  test('Copy waits until the ticks are those of the unit', async ({ enterApp }) => {
    const { wizard, unit, page } = await enterStep(enterApp, 'devices')
    const target = wizard.tick('Produce 2')
    const release = unit.hold(write(9))
    await target.click()
    expect([await wizard.back.isDisabled(), await wizard.next.isDisabled()]).toEqual([true, true])
    release()
    await wizard.enabledNext.waitFor()

    unit.trouble(REFUSAL, write(9))
    await target.click()
    await page.getByTestId('configurationListItem-xmError-notification').first().waitFor()
    await expect.poll(() => target.isChecked()).toBe(true)

    unit.trouble('broken-xml', read(9))
    await target.click()
    await wizard.retry.waitFor()
    expect(await wizard.next.isDisabled()).toBe(true)
    await wizard.retry.click()
    expect(await target.isChecked()).toBe(false)

    // The browser sends it again, which takes the tick back.
    unit.trouble('lost-answer', write(9))
    await target.click()
    await page.getByText(en.t5320).waitFor()
    expect(await target.isChecked()).toBe(false)
  })
})

test('what somebody else has chosen in the wizard is left alone', async ({ enterApp }) => {
  const { wizard, unit, page, site } = await enterStep(enterApp, 'devices')
  const others = copyTestClient(unit)
  const notice = page.getByTestId('configurationListItem-xmError-notification')
  const settings = unit.settings('Dairy 2')
  await wizard.tick('Dairy 2').click()
  await wizard.enabledNext.waitFor()

  let writes = 0
  for (const [source, target] of [
    ['Frozen food 1', undefined],
    ['Dairy 1', 'Produce 2'],
    ['Frozen food 1', 'Fresh meat 3'],
  ] as const) {
    await others.choose(source)
    if (target) await others.write(9, target)
    writes = unit.commands('write_list').length
    await wizard.goTo('copy')
    await wizard.failure.getByText(en.t5230).waitFor()
    await wizard.back.click()
  }

  await wizard.tick('Fresh meat 1').click()
  await notice.filter({ hasText: 'Fresh meat 1' }).getByText(en.t5230).waitFor()
  await wizard.goBackTo('files')
  await wizard.saveButton.click()
  await wizard.saveDialog.getByText(en.t5230).waitFor()
  await wizard.saveDialog.getByRole('button', { name: en.t812 }).click()
  await wizard.goBackTo('sourceAlarms')
  await wizard.choose('High temperature', 0, 'Disabled')
  await notice.filter({ hasText: 'High temperature' }).getByText(en.t5230).waitFor()
  expect(unit.commands('write_list')).toHaveLength(writes)
  expect(unit.commands('read_config_file')).toEqual([])

  // The exit command would take their choice away.
  const reads = sent(unit, read(1)).length
  await page.keyboard.press('Escape')
  await wizard.question.ok.click()
  await expect.poll(() => sent(unit, read(1)).length).toBe(reads + 1)
  await others.write(10, 'Start copy')
  site.advanceClock(SLOW)
  expect(unit.commands('bd_commands')).toEqual([])
  expect(unit.settings('Fresh meat 3')).toEqual(unit.settings('Frozen food 1'))
  expect(unit.settings('Dairy 2')).toEqual(settings)
})

test('the unit hears that the wizard is left, whatever it has told of the choice', async ({
  enterApp,
}) => {
  const { wizard, unit, page } = await enterWizard(enterApp)
  const leave = async () => {
    await page.keyboard.press('Escape')
    await wizard.question.ok.click()
    await wizard.box.waitFor({ state: 'detached' })
  }
  const exits = () => unit.commands('bd_commands').length

  await wizard.open()
  await wizard.sourceSelect.waitFor()
  const release = unit.hold({ action: 'read_refrig_cfg_scan' })
  await wizard.chooseSource('Dairy 1')
  await expect.poll(() => sent(unit, write(1)).length).toBe(1)
  await leave()
  await expect.poll(exits).toBe(1)
  release()

  await wizard.open()
  await wizard.chooseSource('Dairy 1')
  await wizard.enabledNext.waitFor()
  unit.trouble('broken-xml', read(1))
  await leave()
  await expect.poll(exits).toBe(2)
})

test('a start that is refused or unanswered is never sent again', async ({ enterApp }) => {
  const { wizard, unit, site } = await enterStep(enterApp, 'devices')
  await wizard.tick('Produce 2').click()
  for (const [trouble, command, text] of [
    [REFUSAL, write(10), en.t4814],
    // By somebody else's work, or by this very copy, which the browser has ordered twice.
    [{ error: XmlErrorCode.CONFIG_BUSY }, write(10), en.t4815],
    // Nothing was sent yet.
    ['broken-xml', read(1), en.t4814],
    ['broken-xml', write(10), en.t4815],
  ] as const) {
    unit.trouble(trouble, command)
    await wizard.goTo('copy')
    await wizard.failure.getByText(text).waitFor()
    expect(await wizard.next.isDisabled()).toBe(true)
    await wizard.back.click()
  }

  unit.trouble('broken-xml', { ...read(10), after: 2 })
  await wizard.goTo('copy')
  await wizard.failure.getByText(en.t3419).waitFor()
  site.advanceClock(SLOW)
  await wizard.failure.getByRole('button').click()
  await wizard.copied.waitFor()
  expect(sent(unit, write(10))).toHaveLength(4)
})

test('a start that the browser sends twice is followed, and one without targets names itself', async ({
  enterApp,
}) => {
  const { wizard, unit, site, page } = await enterStep(enterApp, 'devices')
  await wizard.tick('Produce 2').click()
  await wizard.enabledNext.waitFor()
  unit.trouble('lost-answer', write(10))
  await wizard.goTo('copy')
  await wizard.failure.getByText(en.t4815).waitFor()
  expect(sent(unit, write(10))).toHaveLength(2)
  site.advanceClock(SLOW)
  await wizard.failure.getByRole('button').click()
  await wizard.copied.waitFor()

  await wizard.back.click()
  await wizard.enabledNext.waitFor()
  await copyTestClient(unit).write(1, 'Source', { ival: 0 })
  await wizard.goTo('copy')
  await page.getByText(new RegExp(`^Copy, .*${en.t5230}`)).waitFor()
})

test('a target that fails, or leaves during the copy, gets no check', async ({ enterApp }) => {
  const { wizard, unit, site, page } = await enterStep(enterApp, 'devices', {
    prepare: ({ page }) => page.clock.install(),
  })
  Object.assign(unit.record, {
    copyFailures: { 'Dairy 2': 'Failed offline' },
    durations: { copyTarget: 10_000 },
  })
  for (const name of ['Dairy 2', 'Fresh meat 1', 'Produce 2']) await wizard.tick(name).click()
  await wizard.goTo('copy')
  await expect.poll(() => sent(unit, write(10)).length).toBe(1)
  unit.device('Produce 2').offline = true
  site.advanceClock(30_000)
  await wizard.row('Dairy 2').getByText('Failed offline', { exact: true }).waitFor()
  await wizard.row('Fresh meat 1').getByRole('img', { name: en.t4817 }).waitFor()
  expect(await wizard.next.isDisabled()).toBe(true)
  await page.clock.fastForward(31_000)
  await wizard.row('Produce 2').getByText(en.t5231).waitFor()
  expect(await wizard.copied.count()).toBe(1)
  await wizard.enabledNext.waitFor()
})

test('targets of which the unit tells nothing new for five minutes end unconfirmed', async ({
  enterApp,
}) => {
  const { wizard, unit, site, page } = await enterStep(enterApp, 'devices', {
    prepare: ({ page }) => page.clock.install(),
  })
  unit.record.durations = { copyTarget: 200_000 }
  for (const name of ['Fresh meat 1', 'Produce 2']) await wizard.tick(name).click()
  await wizard.goTo('copy')
  await expect.poll(() => sent(unit, write(10)).length).toBe(1)
  const pass = async (milliseconds: number) => {
    const reads = sent(unit, read(10)).length
    await page.clock.fastForward(milliseconds)
    await expect.poll(() => sent(unit, read(10)).length).toBeGreaterThan(reads + 1)
  }

  await pass(200_000)
  site.advanceClock(200_000)
  await wizard.row('Fresh meat 1').getByRole('img', { name: en.t4817 }).waitFor()
  await pass(290_000)
  expect(await wizard.next.isDisabled()).toBe(true)
  await page.clock.fastForward(11_000)
  await wizard.row('Produce 2').getByText(en.t5231).waitFor()
  await wizard.enabledNext.waitFor()
  expect(await wizard.back.isDisabled()).toBe(false)
})

test('a unit that hangs on an action frees Back after a minute', async ({ enterApp }) => {
  const { wizard, unit, page } = await enterStep(enterApp, 'devices', {
    prepare: ({ page }) => page.clock.install(),
  })
  const actions = [
    { index: 9, press: () => wizard.tickAll.click() },
    { index: 10, press: () => wizard.goTo('copy') },
  ]
  await wizard.tick('Produce 2').click()
  await wizard.enabledNext.waitFor()
  for (const { index, press } of actions) {
    const before = sent(unit, write(index)).length
    unit.trouble('no-answer', write(index))
    await press()
    await expect.poll(() => sent(unit, write(index)).length).toBe(before + 1)
    expect(await wizard.back.isDisabled()).toBe(true)
    await page.clock.fastForward(61_000)
    await expect.poll(() => wizard.back.isDisabled()).toBe(false)
  }
  await wizard.failure.getByText(en.t4815).waitFor()
})

test('a lost session ends on the login page', async ({ enterApp }) => {
  const { wizard, unit, page } = await enterStep(enterApp, 'files')
  await wizard.saveButton.waitFor()
  unit.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'read_config_file' })
  await wizard.saveButton.click()
  await page.getByText(en.t2100).first().waitFor()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
})

test('a saved file loads into another controller of its model only', async ({ enterApp }) => {
  const { wizard, unit, page } = await enterStep(enterApp, 'files', {
    prepare({ site }) {
      site.units[0].device('Dairy 1').settings = { 'r07 Sout Diff': 35 }
    },
  })
  unit.trouble(REFUSAL, { action: 'read_config_file' })
  await wizard.saveButton.click()
  await wizard.saveDialog.getByText(en.t4813).waitFor()
  await wizard.saveDialog.getByRole('button', { name: en.t812 }).click()

  const { name, bytes } = await savedFile(page, () => wizard.saveButton.click())
  const indexOf = (device: string) => unit.scan().find((one) => one.name === device)?.bpidx
  expect(name).toBe('RZ-CC55-011x.cfz')
  expect(String(bytes)).toMatch(
    new RegExp(
      `^<resp bpidx= "${indexOf('Dairy 1')}" action="read_config_file" lang="\\w+" offset="0" ` +
        'quillary_only="1" version="C" error="0">(<b64> [\\w+/=]+</b64>){2,}<operation>.*</num_bytes></resp>$',
    ),
  )
  const model = await page.evaluate(
    (text) =>
      new DOMParser().parseFromString(text, 'text/xml').querySelector('resp > model_name')
        ?.textContent,
    String(bytes),
  )
  expect(model).toBe('RZ-CC55-011x')
  await wizard.saveDialog.getByRole('button', { name: en.t3382 }).click()
  await wizard.box.waitFor({ state: 'detached' })
  await expect.poll(() => unit.commands('bd_commands').length).toBe(1)

  await wizard.open()
  await wizard.chooseSource('Poultry')
  await wizard.loadFile(name, bytes.subarray(0, -20))
  await page.getByText(en.t3432).waitFor()
  await wizard.loadFile(name, Buffer.from(String(bytes).replace('RZ-CC55', 'RZ-CC75')))
  await page.getByText(`${en.t3431} RZ-CC55-011x`).waitFor()
  expect(unit.commands('load_config_file')).toEqual([])

  await wizard.loadFile(name, bytes)
  await expect.poll(() => unit.settings('Poultry')).toEqual(unit.settings('Dairy 1'))
  expect(unit.commands('load_config_file')).toMatchObject([
    { attributes: { bpidx: indexOf('Poultry'), from: name } },
  ])
  await wizard.enabledNext.waitFor()

  // A file that got no answer may be loading: only the unit can say that it is ready.
  unit.trouble('broken-xml', { action: 'load_config_file' })
  const release = unit.hold(read(1))
  await wizard.loadFile(name, bytes)
  await page.getByText(en.t4771).waitFor()
  expect(await wizard.next.isDisabled()).toBe(true)
  release()
  await wizard.enabledNext.waitFor()
})
