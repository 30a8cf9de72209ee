/*
 * Drives the device description editor in a browser against a simulated unit. Most tests enter the
 * app at the editor, fill rows by paths such as `parameters.1.min`, and compare the saved text
 * with METER or a changed copy of it, so one wrong byte fails them. Others press export or upload
 * with faults in the form and check that nothing leaves the page. The rest cover what is drawn,
 * focused, asked or offered. Row numbers in paths count from 0 and shift when a row is removed, so
 * the order of the steps matters.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { olderSite } from '../../simulator/sites/smallSites'
import { fullDescription, METER, rowsOf } from '../../testing/deviceDescriptions'
import { DEVICE_INTEGRATION, deviceEditor, WITH_EDITORS } from '../pages/deviceEditors'
import { mainLayout } from '../pages/mainLayout'
import { test } from '../support/fixtures'

const CHECK = 'g3p_does_device_file_exist'
/**
 * Choices for a plain 16-bit holding register, spread into a row beside the fields that differ.
 */
const REGISTER = { storageType: ['U16'], messageType: ['HOLDING_REGISTER'], swapMode: ['NONE'] }

test('a typed meter is downloaded and uploaded as the same bytes', { timeout: 120_000 }, async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(DEVICE_INTEGRATION, WITH_EDITORS)
  const editor = deviceEditor(page)
  await editor.fill({ fileName: 'meter1' })
  await editor.fill(
    { description: 'Three-phase meter', deviceCategory: ['Meter'], model: 'EM-3', version: '2' },
    'basicInfo',
  )
  // Row 0 is taken from the start by the group "Parameters", as the blank file further down shows,
  // so the first group added is number 1.
  await editor.add('groups.1', { name: 'Service', invisible: true })
  await editor.add('dynlists.0', { name: 'Draft' })
  await editor.button('Edit').click()
  await editor.add('dynListLabels.0', { name: 'Spare', value: '9' })
  await editor.add('dynListLabels.1', { name: 'Off', value: '0' })
  await editor.add('dynListLabels.2', { name: 'On', value: '1' })
  // Removing the first label moves "Off" and "On" up to rows 0 and 1. "Spare" with its value 9
  // must leave no trace in the file compared below.
  await editor.remove('dynListLabels.0')
  await editor.button(en.t3278).click()
  expect(await editor.summary.count()).toBe(0)

  await editor.add('parameters.0', {
    ...{ address: '1', description: 'Relay', storageType: ['U1'], dynlistIndex: ['Draft'] },
    ...{ messageType: ['COILS'], swapMode: ['NONE'] },
  })
  // The relay chose this list while it was still called "Draft". Its row must show the new name
  // without being touched, so a reference may not hang on the name.
  await editor.fill({ 'dynlists.0.name': 'Switch' })
  await editor.row('parameters.0').getByText('Switch', { exact: true }).waitFor()
  // The numbers are typed in different styles: an exponent, many decimals and a comma in `1,5`.
  // The comparison with METER settles how each one is written.
  await editor.add('parameters.1', {
    ...{ address: '100', description: 'Power', storageType: ['F32'], unit: ['KW'] },
    ...{ min: '-3.4e38', def: '0.0000001', max: '1,5', messageType: ['INPUT_REGISTER'] },
    ...{ swapMode: ['WORD'], readonly: true, logEnabled: true },
    deviceSpecificTags: ['TOTAL_POWER_1'],
  })
  await editor.add('parameters.2', {
    ...REGISTER,
    ...{ address: '200', description: 'Status', groupIndex: ['Service'] },
    ...{ min: '5', def: '5', max: '100' },
  })
  await editor.add('alarms.0', {
    parameterIdx: ['Status'],
    name: 'Above 70 °C',
    bit: ['15'],
    negated: true,
  })
  await editor.add('alarms.1', { parameterIdx: ['Relay'], bit: ['0'] })
  await editor.row('alarms.1').getByText('> >').click()
  await editor.field('alarms.1.name').press('Enter')

  expect(await editor.save()).toEqual({ name: 'meter1.ed3', text: METER })
  const [unit] = site.units
  // Typing and saving are local work. The unit is first asked about the file when the upload
  // button is pressed.
  expect(unit.commands(CHECK)).toEqual([])
  await editor.button(en.t3031).click()
  // This answer ends the dialog without a restart, which the last line of the test confirms. The
  // answer that does restart is `en.t3280`, used in the upload tests.
  await editor.button(en.t3281).click()
  expect(unit.files.get('user/meter1.ed3')).toEqual(Buffer.from(METER))
  await editor.dialog.waitFor({ state: 'detached' })
  expect(unit.commands('restart_app')).toEqual([])
})

test('an opened file shows its choices, and only an edit changes it', async ({ enterApp }) => {
  const { page } = await enterApp(DEVICE_INTEGRATION, WITH_EDITORS)
  const editor = deviceEditor(page)
  // The changed copy holds a 3 where METER has a 0 after "Status". The editor has to carry that
  // value through to the saved file instead of writing its usual one.
  const text = METER.replace('Status| 0', 'Status| 3').replace('<NAME> meter1', '<NAME> pump')
  await editor.open('pump.new.ed3', text)

  await expect
    .poll(() => editor.row('parameters.1').textContent())
    .toMatch(/F32.*Parameters.*KW.*INPUT_REGISTER.*WORD.*TOTAL_POWER_1/)
  // The bare word "Unit" is translated as the system manager.
  expect(await editor.field('parameters.1.unit').getAttribute('aria-label')).toBe(en.t223)
  // Compared as numbers, because the field may spell the value differently from the way it was
  // typed.
  expect(Number(await editor.field('parameters.1.min').inputValue())).toBe(-3.4e38)
  await editor.field('basicInfo.deviceCategory').press('ArrowDown')
  await page.getByRole('option', { name: 'General' }).waitFor()
  expect(await page.getByRole('tooltip').count()).toBe(0)
  await page.keyboard.press('Escape')
  await editor.field('parameters.1.address').focus()
  // Focus passes through the fields of the row without any typing. Leaving a field must not
  // reformat its value, or the save below would differ from the opened text.
  for (let field = 0; field < 16; field++) await page.keyboard.press('Tab')
  expect(await editor.save()).toEqual({ name: 'pump.ed3', text })

  await editor.fill({ 'parameters.2.min': '' })
  await page.keyboard.press('Tab')
  expect(await editor.field('parameters.2.min').inputValue()).toBe('')
  // An emptied minimum stays empty on the screen but is written as -100. The file puts the default
  // before the minimum, so of the two fives it is the second that changes.
  expect((await editor.save()).text).toBe(text.replace('\t5,\t5,', '\t5,\t-100,'))

  await editor.section(en.t3248).click()
  // The save just above left nothing unsaved, so the form is cleared here without a question.
  await editor.button(en.t3061).click()
  await editor.fill({ fileName: 'blank' })
  const blank = (await editor.save()).text
  expect(rowsOf(blank, 'GROUPTEXT_SECTION')).toEqual([['01', '0| Parameters']])
  // The `s` flag lets the dots run across line ends, so these parts must come in this order.
  // `<MODEL> \r` stands for a model left empty, while version and category still get a number.
  expect(blank).toMatch(/<MODEL> \r.*<VERSION> 1\r.*<CATEGORY> 0\r.*\n0,0,1\r/s)
})

test('faults stand under their fields and hold the file back', async ({ enterApp }) => {
  const { page, site } = await enterApp(DEVICE_INTEGRATION, WITH_EDITORS)
  const editor = deviceEditor(page)
  // Collects any download during the test; it has to be empty after both buttons were pressed.
  const saved: unknown[] = []
  page.on('download', (download) => saved.push(download))
  await editor.open('case.ed3', METER.replace('<CATEGORY> 16', '<CATEGORY> 1'))
  // Two faults in one row: the address must be above 0, and the row still has message type COILS,
  // which goes with U1 only.
  await editor.fill({ address: '0', storageType: ['S16'] }, 'parameters.0')
  // "cold room" has nine characters where eight are allowed. Changing "Status" to F32 also leaves
  // the alarm on it without a valid bit, so this edit causes a fault in another section.
  await editor.fill({ 'parameters.2.storageType': ['F32'], fileName: 'cold room' })

  // Export and upload go through the same check. Clicking takes the focus to the button, so
  // finding it in the file name shows that each press moved it to the first fault.
  for (const name of ['Export EDF', en.t3031]) {
    await editor.button(name).click()
    await editor.field('fileName').and(page.locator(':focus')).waitFor()
  }
  const messages = {
    fileName: `${en.t3272}\nUse 1 to 8 characters.`,
    'parameters.0.address': 'Register address above 0 is required.',
    'parameters.0.storageType': 'Message type COILS or DISCRETE_INPUT requires storage type U1.',
    'alarms.0.bit': 'Bit is required.',
  }
  for (const [path, message] of Object.entries(messages)) {
    expect(await editor.errorOf(path).innerText()).toBe(message)
  }
  expect(await editor.summary.innerText()).toBe(en.t3277)
  expect(await editor.explanation.innerText()).toContain(
    "'EVAP_CASE_DEFROST', 'EVAP_CASE_SETPOINT1'",
  )
  expect([saved, site.units[0].commands(CHECK)]).toEqual([[], []])

  // The prefix goes on the first four names only, since `MAIN_SWITCH` is joined on after the
  // mapping: `DEFROST` becomes `EVAP_CASE_DEFROST`.
  const deviceSpecificTags = ['DEFROST', 'SETPOINT1', 'TEMP1', 'DEFROST_OFF']
    .map((name) => `EVAP_CASE_${name}`)
    .concat('MAIN_SWITCH')
  await editor.fill({ address: '1', storageType: ['U1'], deviceSpecificTags }, 'parameters.0')
  // The alarm's bit is not filled in again. Going back to U16 is enough for the upload to pass.
  await editor.fill({ 'parameters.2.storageType': ['U16'], fileName: 'case' })
  await editor.button(en.t3031).click()
  await editor.dialog.getByText('EDF is uploaded').waitFor()
  expect(await editor.summary.or(editor.explanation).count()).toBe(0)
})

test('a number goes into the file as it was typed, or the file is held back', async ({
  enterApp,
}) => {
  const { page } = await enterApp(DEVICE_INTEGRATION, WITH_EDITORS)
  const editor = deviceEditor(page)
  // Types key by key, so the field sees each half-finished number, and then leaves with Tab, after
  // which the message is expected.
  const type = async (path: string, text: string) => {
    await editor.fill({ [path]: '' })
    await editor.field(path).pressSequentially(text)
    await page.keyboard.press('Tab')
  }
  await editor.open('meter1.ed3', METER)
  // JavaScript would read `0x10` as 16, and `1,000` could mean one or a thousand. Such input has
  // to be refused, not converted.
  const wrong = {
    ...{ 'parameters.2.address': '0x10', 'parameters.2.max': '1,000' },
    ...{ 'parameters.2.min': '-', 'parameters.2.def': 'five' },
  }
  for (const [path, text] of Object.entries(wrong)) {
    await type(path, text)
    // The refused text stays in the field as typed, so the user can mend it.
    expect(await editor.field(path).inputValue()).toBe(text)
    expect(await editor.errorOf(path).innerText()).toBe(en.t5250)
  }
  await editor.button('Export EDF').click()
  expect(await editor.summary.innerText()).toBe(en.t3277)
  expect(await editor.field('parameters.2.max').inputValue()).toBe('1,000')
  // `1.000` is refused although its value is whole. `-7` is a readable number, so it gets a
  // message of its own.
  for (const [text, message] of [
    ['1.000', en.t5250],
    ['1.5', en.t5250],
    ['-7', en.t3786],
  ] as const) {
    await type('parameters.2.address', text)
    expect(await editor.field('parameters.2.address').inputValue()).toBe(text)
    expect(await editor.errorOf('parameters.2.address').innerText()).toBe(message)
  }

  await type('parameters.2.address', '200')
  await type('parameters.2.min', '5')
  await type('parameters.2.def', '5')
  await type('parameters.2.max', '3.4e38')
  const { text } = await editor.save()
  // 3.4e38 is written out in full: 34 followed by 37 zeros. It takes the place of the 100, the
  // third of the three numbers.
  expect(text).toBe(METER.replace('\t5,\t5,\t100', `\t5,\t5,\t34${'0'.repeat(37)}`))
})

test('a name that is typed in an alarm finds the register of that name', async ({ enterApp }) => {
  const { page } = await enterApp(DEVICE_INTEGRATION, WITH_EDITORS)
  const editor = deviceEditor(page)
  // "Door 1" stands before "Door" and begins with the same letters. A search that took the first
  // partial match would choose the wrong row.
  const names = ['Alarm word', 'Door 1', 'Door', 'Door 2']
  for (const [row, description] of names.entries()) {
    await editor.add(`parameters.${row}`, { description })
  }
  await editor.add('alarms.0')
  // The second round types over a choice already made, going from "Door 2" to the shorter "Door".
  for (const name of ['Door 2', 'Door']) {
    await editor.field('alarms.0.parameterIdx').pressSequentially(name)
    await page.keyboard.press('Enter')
    await editor.row('alarms.0').getByText(name, { exact: true }).waitFor()
  }
})

test('unsaved work is not given up without a question', async ({ enterApp }) => {
  const { page } = await enterApp('/', WITH_EDITORS)
  // Only the part after `#` changes, so the app is not loaded anew and the browser gains a history
  // entry. The step back tested below needs that entry.
  await page.goto(page.url().replace(/#.*/, `#${DEVICE_INTEGRATION}`))
  const editor = deviceEditor(page)
  const model = editor.field('basicInfo.model')
  await editor.fill({ fileName: 'meter1', 'basicInfo.model': 'EM-3' })
  // Kept as functions so that each way out is tried on its own, after the question before it was
  // turned down.
  const ways = [
    () => editor.button(en.t3061).click(),
    () => editor.button('Import EDF').click(),
    () => mainLayout(page).homeButton.click(),
    () => page.goBack(),
  ]
  for (const leave of ways) {
    await leave()
    await editor.dialog.getByText(en.t4130, { exact: true }).waitFor()
    await editor.button(en.t45).click()
    expect(await model.inputValue()).toBe('EM-3')
  }

  await editor.button('Import EDF').click()
  // The wait starts before the click that opens the chooser, otherwise the event could be missed.
  const chooser = page.waitForEvent('filechooser')
  await editor.button(en.t812).click()
  // The question was answered with yes, but no file was picked. The work may be dropped only once
  // there is a file to replace it.
  await (await chooser).setFiles([])
  expect(await model.inputValue()).toBe('EM-3')
  await editor.save()

  // What was typed in a dialog and given up there is no change.
  await editor.open('meter1.ed3', METER)
  await editor.button('Edit').click()
  await editor.add('dynListLabels.2', { name: 'Spare' })
  await page.keyboard.press('Escape')
  await editor.dialog.waitFor({ state: 'detached' })
  // No question may come here. If one did, the form would not be cleared and the model would keep
  // its value, so the poll below would fail.
  await editor.button(en.t3061).click()
  await expect.poll(() => model.inputValue()).toBe('')
  await mainLayout(page).homeButton.click()
  await editor.scroller.waitFor({ state: 'detached' })
})

test('references follow their rows when others are removed', async ({ enterApp }) => {
  const { page } = await enterApp(DEVICE_INTEGRATION, WITH_EDITORS)
  const editor = deviceEditor(page)
  await editor.open('meter1.ed3', METER)
  await editor.add('groups.2', { name: 'Third' })
  await editor.add('dynlists.1', { name: 'Speed' })
  await editor.row('dynlists.1').getByText('Edit').click()
  await editor.add('dynListLabels.0', { name: 'Slow', value: '0' })
  await editor.button(en.t3278).click()
  // "Power" now points to the last group and the last list, and "Status" to the list "Switch". The
  // removals below then test both a target that moves and a target that disappears.
  await editor.fill({ groupIndex: ['Third'], dynlistIndex: ['Speed'] }, 'parameters.1')
  await editor.fill({ dynlistIndex: ['Switch'] }, 'parameters.2')

  // With "Relay" gone, "Power" and "Status" move up to rows 0 and 1. The alarm on "Status" must
  // follow, and the alarm on "Relay" loses its register.
  await editor.remove('parameters.0')
  await editor.remove('dynlists.0')
  await expect.poll(() => editor.row('parameters.0').textContent()).toMatch(/F32.*Speed.*Third/)
  await editor.row('alarms.0').getByText('Status').waitFor()
  // Rows that are not drawn follow too.
  await editor.section(en.t941).click()
  // "Status" belonged to "Service" and falls back to group 0, while "Third" moves from 2 to 1 and
  // "Power" must move with it.
  await editor.remove('groups.1')
  await editor.button('Export EDF').click()
  // An alarm whose register was removed is not dropped or tied to another one silently. It holds
  // the file back until the user deals with it.
  expect(await editor.errorOf('alarms.1.parameterIdx').innerText()).toBe('Parameter is required.')
  await editor.remove('alarms.1')

  const { text } = await editor.save()
  const [lists, groups] = [rowsOf(text, 'DYN_LIST'), rowsOf(text, 'GROUPTEXT_SECTION')]
  // Turns the numbers in the rows back into names. Lists are counted from 1, hence the minus 1,
  // and groups from 0: "Power" holds group 1, which is `groups[1]`, "Third". A list number without
  // a row gives `undefined`.
  expect(
    rowsOf(text, 'PARAMETER_SECTION').map((row) => [
      row[14],
      lists[Number(row[3]) - 1]?.[2],
      groups[Number(row[12])]?.[1],
    ]),
  ).toEqual([
    ['R| Power| 0', 'Speed', '0| Third'],
    ['W| Status| 0', undefined, '0| Parameters'],
  ])
  expect(rowsOf(text, 'ALARM_SECTION')).toEqual([['001', '0', '2', '15', '1', '0|Above 70 °C']])
})

test.for([1280, 390])(
  'a long list keeps what is out of view, at %i px',
  async (width, { enterApp }) => {
    const context = { viewport: { width, height: 800 } }
    const { page } = await enterApp(DEVICE_INTEGRATION, { ...WITH_EDITORS, context })
    const editor = deviceEditor(page)
    const focused = (path: string) => editor.field(path).and(page.locator(':focus'))
    // Having the focus is not enough, as the field could be scrolled away or covered. The element
    // found 5 px inside its left edge, at half its height, must be the field itself.
    const isInView = (path: string) =>
      focused(path).evaluate((input) => {
        const { x, y, height } = input.getBoundingClientRect()
        return document.elementFromPoint(x + 5, y + height / 2) === input
      })
    // Plants one fault each in a register, an alarm and a group, far down their lists. Rows count
    // from 0, so "Group 15" is `groups.14`.
    const faulty = fullDescription()
      .replace(',1700,', ',0,')
      .replace('0|Fault of Register number 0600', '0|>')
      .replace('0| Group 15', '0| >')
    await editor.open('full.ed3', faulty)
    await editor.row('parameters.0').waitFor()
    // The file has at least 700 registers, so a count below 70 shows that only part of the rows
    // are in the page.
    expect(await page.getByRole('group').count()).toBeLessThan(70)
    expect(await editor.button(en.t949).isDisabled()).toBe(true)

    await editor.section(en.t941).click()
    // Each press goes to the first fault left, in the order registers, alarms, groups. Every fault
    // is mended before the next press.
    await editor.button('Export EDF').click()
    await expect.poll(() => isInView('parameters.699.address')).toBe(true)
    // These keys go to whatever has the focus, so the wait above must come first.
    await page.keyboard.type('4711')
    // Fifteen stops a row for five rows lead from row 699 to row 704. Rows have to be drawn in
    // time for the focus to reach them.
    for (let field = 0; field < 15 * 5; field++) await page.keyboard.press('Tab')
    await focused('parameters.704.address').waitFor()

    await editor.button('Export EDF').click()
    await expect.poll(() => isInView('alarms.299.name')).toBe(true)
    await editor.fill({ 'alarms.299.name': 'Mended' })
    await editor.button('Export EDF').click()
    await expect.poll(() => isInView('groups.14.name')).toBe(true)
    await editor.fill({ 'groups.14.name': 'Mended' })
    // The edited register is no longer in the page. The 4711 looked for in the file below must
    // therefore come from the editor's data, not from an input.
    expect(await editor.row('parameters.699').count()).toBe(0)
    // A difference of 0 means that the list does not scroll sideways at either width.
    expect(await editor.scroller.evaluate((box) => box.scrollWidth - box.clientWidth)).toBe(0)
    const { text } = await editor.save()
    expect(rowsOf(text, 'PARAMETER_SECTION')[699]?.[6]).toMatch(/4711/)
  },
)

test('a file that cannot be opened says so each time', async ({ enterApp }) => {
  const { page } = await enterApp(DEVICE_INTEGRATION, WITH_EDITORS)
  const editor = deviceEditor(page)
  const damaged = METER.replace('3,3,1', '3,2,1')
  await editor.open('meter1.ed3', damaged)
  await editor.parseError.getByRole('button').click()
  // The same file again, after the first message was closed: the error has to come up a second
  // time.
  await editor.open('meter1.ed3', damaged)
  await editor.parseError.getByText('File format error: Invalid parameter size').waitFor()

  // The start of the text is a valid description, padded with spaces to six million characters, so
  // its size alone sets it apart from METER.
  await editor.open('huge.ed3', METER.padEnd(6_000_000))
  await editor.parseError.getByText('File format error: Internal Error').waitFor()
  await editor.button(en.t3061).click()
  await editor.parseError.waitFor({ state: 'detached' })
})

// Each case takes away one condition: the flag, a recent enough unit, or the settings. The first
// entry only completes the test's name.
test.for([
  ['the editor without its flag', DEVICE_INTEGRATION, { settings: WITH_EDITORS.settings }],
  [
    'the editor on a G03 unit',
    DEVICE_INTEGRATION,
    { ...WITH_EDITORS, site: olderSite({ software: 'G03.121.000' }) },
  ],
  ['the Files page in a plain build', '/files/device-integration', { flags: WITH_EDITORS.flags }],
] as const)('there is no way to %s', async ([, route, options], { enterApp }) => {
  const { page } = await enterApp(route, options)
  await page.locator('#feature-fallback').waitFor()
  // `count` does not wait, so it means something only after the fallback has appeared.
  expect(await deviceEditor(page).scroller.count()).toBe(0)
})
