/*
 * Tests single rows of a configuration list: what is sent for each kind of row, what is refused
 * before sending, and what becomes of an edit that is left, overtaken by a poll, or failed by the
 * unit. openRows places the wanted rows in a simulated site and returns viewOf, which sets the row
 * on the page beside the write commands and the values held by the unit. Since a write takes time,
 * tests wait for the saved or failed mark of a row before they compare. Where time has to pass,
 * WITH_CLOCK installs a controlled clock before the page opens.
 */
import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { longList } from '../../simulator/sites/longMenus'
import { olderSite, twoUnitSite } from '../../simulator/sites/smallSites'
import { USERS } from '../../simulator/sites/users'
import {
  Access,
  action,
  duration,
  float,
  integer,
  label,
  nodeNumber,
  type Row,
  select,
  text,
  time,
  toggle,
} from '../../simulator/topics/menus/rows'
import { configurationPage } from '../pages/configuration'
import { configurationRows } from '../pages/configurationRows'
import { type App, test as base, type EnterOptions } from '../support/fixtures'

/**
 * The same table and index appear as numbers in openRows and as index 12 in waitForPolls; change
 * them together.
 */
const LIST = '20091-12'

/**
 * Many expectations below rest on these values. Rows with ind 1 belong to the label Control, which
 * is then named as audit2 in their writes. Delay is the only row marked with Access.OPERATE, and
 * so the only one that a manager may change.
 */
const EVERY_KIND = [
  text('Name', 'Dairy', { length: 10 }),
  text('Mail password', 'open sesame'),
  label('Control'),
  float('Setpoint', 2, { min: -5, max: 25, decimals: 2, units: '°C', ind: 1 }),
  integer('Delay', 5, { units: 'min', ind: 1, authtype: Access.OPERATE }),
  select('Mode', ['Off', 'Auto', 'On'], { ind: 1 }),
  select('Language', ['English', 'German'], { optionsBy: 'iti', fields: { fVal: '0.50' } }),
  toggle('Night blind'),
  time('Opens', 600),
  time('Closes', 430, { is24Hour: true }),
  duration('Offset', 100, { min: -1200, max: 1400 }),
  nodeNumber('Node', 7, { pnum: 4705 }),
  action('Start defrost', { value: 'Idle' }),
]

const test = base.extend<{
  openRows(rows?: Row[], options?: EnterOptions): Promise<ReturnType<typeof viewOf>>
}>({
  // Hands out a function instead of a finished page, so that a test can choose rows and options
  // first. The options are spread last, so a site among them replaces the one built here.
  openRows: ({ enterApp }, use) =>
    use(async (rows = EVERY_KIND, options = {}) => {
      const site = twoUnitSite({ menus: { 20091: { 12: { label: 'Case', rows } } } })
      return viewOf(await enterApp(`/configuration/${LIST}`, { site, ...options }))
    }),
})

/**
 * Also used with sites that openRows did not build. There held and waitForPolls do not fit, as
 * they look only at the list named by LIST.
 */
function viewOf({ page, site }: App) {
  const [main] = site.units
  const writes = () => main.commands('write_list').map(({ attributes }) => attributes)
  return {
    page,
    main,
    ...configurationRows(page),
    writes,
    written: () => writes().map(({ ival }) => ival),
    held: (name: string) => main.row(LIST, name).value,
    notice: (words: string) => page.getByText(words).first(),
    /** Until the list has been asked for so many more times. */
    async waitForPolls(count: number) {
      const reads = () =>
        main.commands('read_list').filter(({ attributes }) => attributes.index === '12').length
      // The goal is fixed when the call begins, so reads that happened earlier do not count
      // towards it.
      const goal = reads() + count
      await expect
        .poll(() => page.clock.fastForward(2500).then(reads), { interval: 100 })
        .toBeGreaterThanOrEqual(goal)
    },
  }
}

/**
 * prepare runs before the app is opened, so the timers that start its polls already follow the
 * controlled clock.
 */
const WITH_CLOCK: EnterOptions = { prepare: ({ page }) => page.clock.install() }

describe('a row writes what was entered', () => {
  test('texts and numbers', async ({ openRows }) => {
    const { page, row, writes, held } = await openRows()

    await row('Name').button.click()
    // Added behind Dairy and cut at the length of 10: five letters, a blank and <b>& fill it
    // exactly, and the rest is dropped. The signs of markup must arrive unchanged.
    await page.keyboard.type(' <b>&" too long')
    await page.keyboard.press('Enter')
    await row('Name').saved.waitFor()
    for (const [name, typed] of [
      ['Setpoint', '\u22121,5'],
      ['Delay', '06'],
      ['Node', '12'],
    ] as const) {
      await row(name).enter(typed)
      await row(name).saved.waitFor()
    }

    // value is the old text as it was shown, with unit and decimals; ival and fval are the new
    // value in plain form. The typographic minus and the comma have become -1.5, and 06 has become
    // 6. A node number travels in node, with ival left at 0.
    expect(writes()).toMatchObject([
      { value: 'Dairy', ival: 'Dairy <b>&', audit1: 'Case', audit2: 'Name' },
      { value: '2.00 °C', ival: '-1.5', fval: '-1.5', audit2: 'Control', audit3: 'Setpoint' },
      { value: '5 min', ival: '6', fval: '6' },
      { ival: '0', iotype: '255', node: '12', mod: '0', point: '0' },
    ])
    const names = ['Name', 'Setpoint', 'Delay', 'Node']
    expect(names.map(held)).toEqual(['Dairy <b>&', -1.5, 6, 12])
    await expect
      .poll(() => Promise.all(names.map((name) => row(name).button.innerText())))
      .toEqual(['Dairy <b>&', '-1.50 °C', '6 min', '12'])
  })

  test('selects, a switch and an action, where absent is not empty', async ({ openRows }) => {
    const { page, row, writes, held } = await openRows()

    // Off is already chosen, so nothing is written; the first command in the list below is the
    // change to On.
    await row('Mode').choose('Off')
    // Text typed only to search the options is no choice, and leaving with Tab must not take the
    // match it found.
    await row('Mode').input.fill('AUT')
    await page.keyboard.press('Tab')
    // A click on the name of the row does not flip the switch, which is why only one write of it
    // is expected.
    await row('Night blind').line.getByText('Night blind').click()
    await row('Mode').choose('On')
    await row('Mode').saved.waitFor()
    await row('Language').choose('German')
    await row('Language').saved.waitFor()
    await row('Night blind').switch.click()
    await row('Night blind').saved.waitFor()
    // Two clicks in quick succession must start the action once.
    await row('Start defrost').button.dblclick({ delay: 100 })
    await row('Start defrost').saved.waitFor()

    // For the switch the state it had is sent, 0, and the unit turns it over to 1. Mode has no
    // fval, so none is sent, while Language returns the 0.50 it came with, and the action sends
    // empty strings.
    expect(writes().map(({ value, ival, fval }) => [value, ival, fval])).toEqual([
      ['Off', '2', undefined],
      ['English', '1', '0.50'],
      ['Off', '0', '0.00'],
      ['Idle', '', ''],
    ])
    expect(['Mode', 'Language', 'Night blind'].map(held)).toEqual([2, 1, 1])
    // Looked at again after the marks have gone, so that a value shown only until the next read
    // would be noticed.
    await row('Night blind').saved.waitFor({ state: 'detached' })
    await row('Language').saved.waitFor({ state: 'detached' })
    expect(await row('Night blind').input.isChecked()).toBe(true)
    expect(await row('Language').line.innerText()).toContain('German')
  })

  test('times in both forms, and a signed duration', async ({ openRows }) => {
    const { page, row, written, held } = await openRows()

    await row('Opens').button.click()
    await page.keyboard.type('09:30')
    // The button is named after the half of the day that is set, and a click changes to the other
    // one: 09:30 becomes 21:30 and is written as 2130.
    await row('Opens').line.getByRole('button', { name: 'AM' }).click()
    await page.keyboard.press('Enter')
    await row('Opens').saved.waitFor()
    await row('Closes').button.click()
    // No minutes can begin with 7, so that key is passed over and the 5 takes its place: 21:50.
    await page.keyboard.type('2175')
    expect(await row('Closes').input.inputValue()).toBe('21:50')
    await page.keyboard.press('Enter')
    await row('Closes').saved.waitFor()

    const apply = page.getByRole('button', { name: en.t3278 })
    await row('Offset').button.click()
    // Applied without a change, the duration is not written; the only write comes from the second
    // visit.
    await apply.click()
    await row('Offset').button.click()
    await page.getByLabel('- / +').click()
    await page.getByLabel('Minutes', { exact: true }).fill('30')
    await apply.click()
    await row('Offset').saved.waitFor()

    // Times and durations are written as hours and minutes side by side, not as a sum of minutes:
    // one and a half hours below zero is -0130, which the unit holds as -130.
    expect(written()).toEqual(['2130', '2150', '-0130'])
    expect(['Opens', 'Closes', 'Offset'].map(held)).toEqual([2130, 2150, -130])
    expect(await row('Offset').button.innerText()).toBe('-01:30')
    await expect.poll(() => row('Opens').button.innerText()).toBe('09:30 PM')
  })

  test('a password is never shown, and never added to its mask', async ({ openRows }) => {
    const { page, row, held } = await openRows()
    const password = row('Mail password')

    // The mask has one star for each of the eleven characters in open sesame, the blank included.
    expect(await password.button.getAttribute('title')).toBe('***********')
    await password.button.click()
    await password.input.click()
    // With the caret at the end, new text would be added to the mask if the field still held it;
    // the unit must receive new1 alone.
    await page.keyboard.press('End')
    // Searches the whole markup, so a password hidden in an attribute would be found as well.
    expect(await page.content()).not.toContain('sesame')
    await page.keyboard.type('new1')
    await page.keyboard.press('Enter')
    await password.saved.waitFor()

    expect(held('Mail password')).toBe('new1')
    await expect.poll(() => password.button.innerText()).toBe('****')
  })
})

test('what is no number within the limits is refused, not corrected', async ({ openRows }) => {
  const { page, row, notice, written } = await openRows()

  for (const [name, texts, reason] of [
    ['Setpoint', ['25.01', '-5,01', '12abc'], 'Enter a value from -5 to 25.'],
    ['Delay', ['1.5', '101', '-1'], 'Enter a value from 0 to 100.'],
    // Of a thousand the limits would say nothing, where it lies within them.
    ['Delay', ['12.000', '1,000', '1 000', '1.000.000'], en.t5250],
    ['Setpoint', ['1,000', '1.000,5'], en.t5250],
    ['Node', ['-1', '1x', '1.0'], en.t3786],
  ] as const) {
    const { button, input, undo } = row(name)
    await button.click()
    for (const typed of texts) {
      await input.fill(typed)
      // Leaves the field with Tab for texts with a comma and with Enter for the others, so both
      // ways are held to the same limits.
      await input.press(typed.includes(',') ? 'Tab' : 'Enter')
      // The refused text has to stay as it was typed, for the user to correct.
      expect([await input.getAttribute('aria-invalid'), await input.inputValue()]).toEqual([
        'true',
        typed,
      ])
    }
    await notice(reason).waitFor()
    // Closes the editor without a write, so that the next case starts from the stored value.
    await undo.click()
  }
  expect(written()).toEqual([])

  await row('Delay').fill('1.000')
  // 1.000 could mean one or a thousand, so the arrow key finds no number to step from and leaves
  // the text alone.
  await row('Delay').input.press('ArrowUp')
  expect(await row('Delay').input.inputValue()).toBe('1.000')
  await row('Delay').undo.click()
  await row('Setpoint').fill('24.99')
  // The steps up from 24.99 end at the maximum: 25 is written, however often the key is pressed.
  for (const key of ['ArrowUp', 'ArrowUp', 'Enter']) await page.keyboard.press(key)
  await row('Setpoint').saved.waitFor()
  expect(written()).toEqual(['25'])
})

describe('leaving a field', () => {
  test('Enter and Tab write once; an emptied or unchanged field writes nothing', async ({
    openRows,
  }) => {
    const { page, row, written, held } = await openRows()
    const elsewhere = row('Control').line

    for (const leave of [
      () => page.keyboard.press('Tab'),
      () => page.keyboard.press('Escape'),
      () => elsewhere.click(),
    ]) {
      // Leaving the field emptied or with its old text counts as no change, so neither a write nor
      // a question follows.
      for (const typed of ['', 'Dairy']) {
        await row('Name').fill(typed)
        await leave()
        expect(await row('Name').button.innerText()).toBe('Dairy')
      }
    }
    // A number cannot be emptied even with Enter, and 2,0 is the same number as the stored 2.
    for (const typed of ['', '2,0']) await row('Setpoint').enter(typed)
    await row('Opens').button.click()
    await page.keyboard.press('Enter')

    await row('Setpoint').fill('3')
    // Tab saves Setpoint and also moves on to Delay, where the next keys replace the 5 with a 7
    // without any click.
    await page.keyboard.press('Tab')
    await row('Setpoint').saved.waitFor()
    await page.keyboard.press('ControlOrMeta+a')
    await page.keyboard.type('7')
    // The second Enter comes before the first write is answered or just after it, and must not
    // cause another.
    for (const key of ['Enter', 'Enter']) await page.keyboard.press(key)
    await row('Delay').saved.waitFor()
    // With Enter an emptied text is meant as such and is written, unlike the same empty field left
    // by Tab or Escape above.
    await row('Name').enter('')
    await row('Name').saved.waitFor()

    expect(written()).toEqual(['3', '7', ''])
    expect(['Setpoint', 'Delay', 'Name'].map(held)).toEqual([3, 7, ''])
  })

  test('a click elsewhere or Escape asks, and No discards', async ({ openRows }) => {
    const { page, row, question, written } = await openRows()
    const { keyboard } = page

    const clickSwitch = async () => {
      const { x = 0, y = 0 } = (await row('Night blind').switch.boundingBox()) ?? {}
      // A bare mouse click goes to whatever lies at that point, whereas a click on the locator
      // would first make sure that the switch itself is hit. The switch must not flip: no write is
      // expected at the end.
      await page.mouse.click(x + 10, y + 10)
    }
    for (const [leave, answer] of [
      [clickSwitch, () => question.cancel.click()],
      [clickSwitch, () => question.cancel.press('Enter')],
      [() => keyboard.press('Escape'), () => keyboard.press('Escape')],
    ] as const) {
      await row('Name').fill('Cheese')
      await leave()
      await question.box.getByText(en.t965).waitFor()
      await answer()
      await question.box.waitFor({ state: 'detached' })
      expect(await row('Name').button.innerText()).toBe('Dairy')
    }

    // Held down, the key repeats.
    await row('Name').fill('Cheese')
    // The first press opens the question and the repeats arrive while it is open. They must not
    // answer it, so the question is still there for the click on No.
    for (const _ of [1, 2, 3]) await keyboard.down('Escape')
    await keyboard.up('Escape')
    await question.cancel.click()
    expect(written()).toEqual([])
  })

  test('Yes saves, but not what would be refused', async ({ openRows }) => {
    const { page, row, question, written } = await openRows()

    await row('Name').fill('Cheese')
    await row('Control').line.click({ force: true })
    await question.ok.click()
    await row('Name').saved.waitFor()

    await row('Delay').fill('101')
    // Step by step: Escape asks, Enter says Yes, but 101 is above the limit and the editor stays
    // open; Backspace leaves 10, and the second Escape and Enter save it.
    for (const key of ['Escape', 'Enter', 'Backspace', 'Escape', 'Enter']) {
      await page.keyboard.press(key)
    }
    await row('Delay').saved.waitFor()
    expect(written()).toEqual(['Cheese', '10'])
  })
})

test('an action with bit 31 asks first', async ({ openRows }) => {
  // The two are added because the operator | works on signed 32-bit numbers in JavaScript and
  // would turn bit 31 into a negative result.
  const reset = action('Reset', { authtype: Access.CONFIGURE + Access.CONFIRM })
  const { row, question, writes } = await openRows([reset])

  await row('Reset').button.press('Enter')
  await question.box.getByText(en.t186).waitFor()
  await question.cancel.click()
  expect(writes()).toEqual([])

  await row('Reset').button.dblclick()
  // The double clicks, here and on the button before, must neither answer the question by accident
  // nor send the action twice.
  await question.ok.dblclick()
  await row('Reset').saved.waitFor()
  expect(writes()).toHaveLength(1)
})

test("a security level is compared with that of the unit shown, not the login unit's", async ({
  enterApp,
}) => {
  const site = twoUnitSite({ security: 'migration' }, { security: 'enforcing' })
  const app = await enterApp('/configuration/20091-4', { site })
  const { page, row, question } = viewOf(app)
  const [level, apply] = [row('Session control'), row('Press to apply changes')]

  await configurationPage(page).chooseUnit('Annex')
  await level.line.getByText('Strict').waitFor()
  await apply.button.click()
  // Strict is what Annex already has, so only the common question is asked. Compared with the
  // login unit, which is at migration, it would look like a change and bring the warning about the
  // logout.
  await question.box.getByText(en.t186).waitFor()
  await question.cancel.click()

  await level.choose('Permissive')
  await level.saved.waitFor()
  // Set only after the new level was saved, so that the refusal meets the action that applies it.
  app.site.units[1].trouble({ error: XmlErrorCode.BAD_INPUT }, { action: 'write_list' })
  await apply.button.click()
  await question.box.getByText(en.t3776).waitFor()
  await question.ok.click()
  // A refused change ends no session.
  await apply.failed.waitFor()
})

test.for([
  ['20085-1', twoUnitSite, 'Tab'],
  ['20085-2', olderSite, 'Enter'],
] as const)('on %s only the own password is confirmed', async ([tab, site, key], { enterApp }) => {
  const app = await enterApp(`/configuration/20091-2/${tab}`, { site: site() })
  const { page, main, row, question, writes } = viewOf(app)

  // The second password row belongs to the manager. It is saved without a question, although the
  // supervisor is logged in.
  await row('Password', 1).enter('Manager#2')
  await row('Password', 1).saved.waitFor()
  expect(await page.content()).not.toContain(`>${USERS.supervisor.password}<`)
  await row('Password').fill('Supervisor#2')
  await page.keyboard.press(key)
  await question.box.getByText(`${en.t965} ${en.t3316}`).waitFor()
  await question.cancel.click()

  const { password } = USERS.manager
  // The older site expects stars of the same length for the former password, the other one the
  // password itself.
  const value = tab === '20085-2' ? '*'.repeat(password.length) : password
  // The match also fixes the number of writes at one: the supervisor's own password, answered with
  // No, was not sent.
  expect(writes()).toMatchObject([{ value, ival: 'Manager#2' }])
  expect(main.row(tab, 'Password', { under: 'Manager' }).value).toBe('Manager#2')
})

test('no user gets a name or password with which no login over HTTPS would work', async ({
  enterApp,
}) => {
  const app = await enterApp('/configuration/20091-2/20085-1')
  const { row, notice, written } = viewOf(app)

  // Ł, Ż and ł lie outside Latin-1, while ü and ö belong to it, so not every letter beyond ASCII
  // is refused.
  for (const [name, refused, taken] of [
    ['User name', 'Łukasz', 'Müller'],
    ['Password', 'Żółw-2024', 'Kröte-2024'],
  ] as const) {
    await row(name, 1).enter(refused)
    await notice(en.t5345).waitFor()
    // After the refusal the field is still open, so the name is corrected in place without
    // clicking the row again.
    await row(name, 1).input.fill(taken)
    await row(name, 1).input.press('Enter')
    await row(name, 1).saved.waitFor()
  }
  expect(written()).toEqual(['Müller', 'Kröte-2024'])
})

describe('a poll never disturbs an edit', () => {
  test('text, caret and focus stay, also while the unit is away', async ({ openRows }) => {
    const { page, main, row, notice, waitForPolls, held } = await openRows(EVERY_KIND, WITH_CLOCK)

    await row('Delay').fill('1')
    // With the caret before the 1, the 4 typed later gives 41. If a poll moved the caret to the
    // end it would be 14, and if the 9 from the unit came in the 1 would be lost.
    await page.keyboard.press('Home')
    main.row(LIST, 'Name').value = 'Cheese'
    main.row(LIST, 'Delay').value = 9
    await waitForPolls(3)
    // Shows that the polls did reach the page; without this an undisturbed edit would prove
    // little.
    await row('Name').line.getByText('Cheese').waitFor()

    main.trouble('closed-connection', { times: Infinity })
    await waitForPolls(2)
    await notice(en.t4100).waitFor()
    main.recover()
    await waitForPolls(2)
    await notice(en.t4100).waitFor({ state: 'detached' })

    await page.keyboard.type('4')
    await page.keyboard.press('Enter')
    await row('Delay').saved.waitFor()
    expect(held('Delay')).toBe(41)
  })

  test('a row that is edited survives being scrolled away', async ({ openRows }) => {
    const { page, row, held } = await openRows(longList(500).rows)

    await row('Setting 2').fill('4')
    await page.mouse.wheel(0, 50_000)
    await row('Setting 500').line.waitFor()
    // A neighbour that is not being edited has left the page, so Setting 2 stays for its edit and
    // not because the list keeps its rows.
    expect(await row('Setting 4').line.count()).toBe(0)
    await page.keyboard.type('2')
    await page.keyboard.press('Enter')
    await row('Setting 2').saved.waitFor()
    expect(held('Setting 2')).toBe(42)
  })

  test('what was typed does not pass to a setting that takes the place', async ({ openRows }) => {
    const { page, main, row, waitForPolls, writes } = await openRows(EVERY_KIND, WITH_CLOCK)

    await row('Name').fill('Cheese')
    // The new setting has the same name and stands first as well, so neither name nor place shows
    // that it is another one.
    const other =
      '<l li="0" name="Name" value="Fish" token="0|" type="0" eda="1" ef="0" pnum="9" authtype="64"/>'
    main.trouble(
      { reply: `<resp error="0"><items>${other}</items></resp>` },
      { action: 'read_list', attributes: { index: 12 }, times: Infinity },
    )
    await waitForPolls(2)
    await row('Name').line.getByText('Fish').waitFor()
    // Pressed after the exchange: if the edit had lived on, Cheese would now be written to the
    // setting that holds Fish.
    await page.keyboard.press('Enter')
    expect(writes()).toEqual([])
  })
})

describe('a write that fails', () => {
  test("shows the unit's reason, and the stored value returns", async ({ openRows }) => {
    const { page, main, row, notice } = await openRows()
    main.trouble({ error: XmlErrorCode.BAD_INPUT }, { action: 'write_list', times: Infinity })

    await row('Night blind').switch.click()
    await row('Night blind').failed.waitFor()
    // The switch has to fall back to the state of the unit and not stay where the click put it.
    expect(await row('Night blind').input.isChecked()).toBe(false)
    await notice(en.t2003).waitFor()
    await row('Mode').choose('On')
    await row('Setpoint').enter('4')
    await row('Setpoint').failed.waitFor()
    await row('Name').enter('Cheese')
    await row('Name').failed.waitFor()

    await row('Name').failed.waitFor({ state: 'detached' })
    expect(await row('Name').input.inputValue()).toBe('Dairy')
    expect(await row('Setpoint').button.innerText()).toBe('2.00 °C')
    expect(await row('Mode').line.innerText()).toMatch(/Off$/)
    // The unit gave a reason, so the message for writes without a usable answer must not appear as
    // well.
    expect(await page.getByText(en.t4220).count()).toBe(0)
  })

  test('a switch that was flipped twice on the way does not pass for saved', async ({
    openRows,
  }) => {
    const { main, row, notice, writes } = await openRows()
    // Chromium sends a command again when its connection closes without an answer.
    main.trouble('lost-answer', { action: 'write_list' })
    await row('Night blind').switch.click()
    await notice(en.t5320).waitFor()
    // The unit got the command twice and turned the switch on and off again. Each answer alone
    // looks like success; only the state read afterwards shows that nothing was gained.
    expect([writes().length, await row('Night blind').input.isChecked()]).toEqual([2, false])
  })

  test('on the way says so, reads the list again and is not repeated', async ({ enterApp }) => {
    // This list is otherwise read only once a minute.
    const { main, row, notice, writes } = viewOf(await enterApp('/configuration/20091-1'))
    await row('Closing time').fill('23:15')
    // Changed behind the page's back: when 07:45 AM appears, the list has been read again because
    // of the failed write.
    main.row('20091-1', 'Opening time').value = 745
    main.trouble('http-500', { action: 'write_list' })
    await row('Closing time').input.press('Enter')

    await notice(en.t4220).waitFor()
    await row('Closing time').failed.waitFor()
    await row('Opening time').line.getByText('07:45 AM').waitFor()
    // The new read also puts the stored closing time back in place of the 23:15 that was typed.
    await row('Closing time').line.getByText('22:00').waitFor()
    expect(writes()).toHaveLength(1)
  })

  test('to be answered is given up after a minute, unless it is an action', async ({
    openRows,
  }) => {
    const { page, main, row, notice, writes } = await openRows(EVERY_KIND, WITH_CLOCK)
    const release = main.hold({ action: 'write_list', times: Infinity })

    // The action is started first, so it has waited at least as long as Delay when that one is
    // given up.
    await row('Start defrost').button.click()
    await row('Delay').enter('6')
    await expect.poll(() => writes().length).toBe(2)
    await page.clock.fastForward(45_000)
    expect(await row('Delay').failed.count()).toBe(0)
    // Together with the 45 seconds before, 61 seconds have passed, just over the limit of a
    // minute.
    await page.clock.fastForward(16_000)
    await notice(en.t4220).waitFor()
    // Five more minutes do not end the wait of the action, which is still marked as saved once its
    // answer is let through.
    await page.clock.fastForward(300_000)

    release()
    await row('Start defrost').saved.waitFor()
    expect(writes()).toHaveLength(2)
  })
})

test.for([
  ['a manager', { user: USERS.manager }, ['Delay']],
  ['a supervisor with writing switched off', { flags: { SystemConfigurationWrite: false } }, []],
] as const)('%s gets no control that is forbidden', async ([, options, allowed], { openRows }) => {
  const { page, all, row } = await openRows(EVERY_KIND, options)
  // Waits until the rows are drawn, otherwise the search for usable controls would pass on an
  // empty page.
  await row('Setpoint').line.getByText('2.00 °C').waitFor()

  // Keeps the rows with at least one enabled button or input; their labels must be exactly those
  // that the user may change.
  const usable = all.filter({ has: page.locator('button:enabled, input:enabled') })
  expect(await usable.locator('label').allInnerTexts()).toEqual(allowed)
  expect(await page.content()).not.toContain('sesame')
})

test('odd rows are drawn as text, and the others work', async ({ openRows }) => {
  const odd = [
    integer('Unknown token', 1, { token: '77|{Novel}' }),
    integer('No token', 2, { fields: { token: undefined, ind: 'x' } }),
    float('No number', 3, { fields: { fVal: 'n/a', value: '<i>n/a</i>' } }),
    time('No time', 0, { fields: { value: 'Sunrise' } }),
    duration('No duration', 0, { fields: { value: '--:--' } }),
    select('No options', [], { fields: { value: 'Auto' } }),
    toggle('No state', true, { fields: { toggleVal: undefined } }),
  ]
  // Without a name it cannot be looked up like the others, so it stands apart. It is there to show
  // that such a row does not stop the rest from being drawn.
  const nameless = label('', '', { fields: { name: undefined, value: undefined, eda: undefined } })
  const { all, row, held } = await openRows([
    ...odd,
    nameless,
    integer('No limits', 5, { fields: { min: undefined, max: undefined } }),
  ])

  await row('No limits').enter('8')
  await row('No limits').saved.waitFor()
  expect(held('No limits')).toBe(8)
  // The value is the element with a title that is not empty, which leaves out the label of the
  // row.
  const values = await Promise.all(
    odd.map(({ name }) => row(name).line.getByTitle(/./).innerText()),
  )
  // Markup in a value is shown letter by letter. What cannot be understood keeps the text the unit
  // sent, as Sunrise does in place of a time.
  expect(values).toEqual(['1', '2', '<i>n/a</i>', 'Sunrise', '--:--', 'Auto', 'On'])
  // The one control left belongs to No limits: missing limits do not lock a number, while the odd
  // rows offer nothing to edit.
  expect(await all.locator('button, input').count()).toBe(1)
})
