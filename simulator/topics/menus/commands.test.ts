/*
 * Drives the menus the way a client does: open a page for a device or group, find a row by its
 * name, write it with the row's own keys and read it again. The checks cover the text shown, the
 * refusals, and the effects elsewhere, such as in device lists, logins, the audit trail and the
 * polling. Sites are built anew inside the tests, so a write in one does not show in another.
 * Tests that move the clock keep the site at hand, as mainUnit hands back the unit alone.
 */
import { expect, test } from 'vitest'
import { siteForTest } from '../../siteForTest'
import { menuSite, olderSite, oneUnitSite } from '../../sites/smallSites'
import { supermarket } from '../../sites/supermarket'
import { USERS } from '../../sites/users'
import type { RunningUnit } from '../../startSite'
import { ask, download, exchange, recordsAt, textsAt } from '../../testClient'
import { element, type Fields } from '../../wire/xml'
import { file, select } from './rows'
import { addMenus } from './tables'

/**
 * Goes along with each request as its context; a page such as 20059 is shared by groups, and these
 * fields say whose values are meant.
 */
const FIRST_GROUP = { nodetype: 16, stype: 4, arg1: 1, arg2: 1, arg3: 0 }
const SECOND_GROUP = { ...FIRST_GROUP, arg1: 2 }
const FIRST_SENSOR = { nodetype: 2, stype: '', arg1: 1, arg2: 0, arg3: 0 }
/**
 * Sent with a request, this makes the manager its user. Some rows take a write from one user and
 * refuse it from another.
 */
const MANAGER = { user: USERS.manager.user, password: USERS.manager.password }

async function mainUnit(...changes: Parameters<typeof menuSite>) {
  return (await siteForTest(menuSite(...changes))).units[0]
}

/**
 * The id joins table and tab, so 20059-0 is tab 0 of table 20059. Later fields win: those of a
 * single call override the context, and the context overrides the address.
 */
function listOf(unit: RunningUnit, id: string, context: Fields = {}) {
  const [tableaddress, index] = id.split('-')
  const send = (action: string, fields?: Fields) =>
    ask(unit, action, { tableaddress, index, ...context, ...fields })
  const rows = async (fields?: Fields) => recordsAt(await send('read_list', fields), 'items', 'l')
  // Reads the page anew at each call, so the row shows the state after earlier writes.
  const row = async (name: string) => (await rows()).find((each) => each.name === name)
  return {
    reply: () => send('read_list'),
    rows,
    row,
    async write(name: string, fields?: Fields) {
      // The keys come from a fresh read, so a write by name costs two requests. An unknown name
      // leaves them undefined, and the write goes out without them.
      const { ef, pnum, bnum, value } = (await row(name)) ?? {}
      return send('write_list', { enterfunc: ef, pnum, bnum, value, ...fields })
    },
  }
}

async function deviceOf(unit: RunningUnit, action: string, name: string) {
  return recordsAt(await ask(unit, action), 'device').find((device) => device.name === name)
}

test('every entry of every menu answers, and no two rows of a page are named alike by a write', async () => {
  const { units } = await siteForTest(supermarket())
  const lists: string[] = []
  // Follows the menus downwards and notes the pages that open no further table. It does not
  // remember where it has been, so a table that led back to one above it would keep the walk going
  // for ever.
  async function walk(unit: RunningUnit, table: string) {
    const tabs = recordsAt(
      await ask(unit, 'read_table', { tableaddress: table }),
      'items',
      'tabitem',
    )
    for (const id of tabs.map(({ index }) => `${table}-${index}`)) {
      const answer = await listOf(unit, id).reply()
      expect(answer.attributes, id).toMatchObject({ error: '0', tableaddress: table })
      const rows = recordsAt(answer, 'items', 'l')
      // A write finds its row by these three keys. Two rows sharing them would make the set
      // smaller than the list, and one of the two could not be reached.
      expect(new Set(rows.map(({ ef, pnum, bnum }) => `${ef} ${pnum} ${bnum}`)).size).toBe(
        rows.length,
      )
      const [opened] = textsAt(answer, 'tableaddress')
      // A page with tabs of its own names their table, and the walk goes on there.
      if (opened) await walk(unit, opened)
      else lists.push(id)
    }
  }

  for (const unit of units) {
    for (const root of ['20091', '20027', '20105']) await walk(unit, root)
  }
  // Only samples of the pages reached, one or more from each root's part; their order does not
  // matter.
  expect(lists).toEqual(expect.arrayContaining(['20059-0', '20071-2', '20030-1', '20105-5']))
})

test('an older unit has its users at another tab', async () => {
  const [unit] = (await siteForTest(olderSite())).units
  // The list reply carries the table's tabs too. Their numbers need not be consecutive: Users is 2
  // with no 1 before it.
  const tabs = recordsAt(await listOf(unit, '20091-2').reply(), 'items', 'tabitem')
  expect(tabs.map(({ index, label }) => `${index} ${label}`)).toEqual(['0 Store', '2 Users'])
})

// biome-ignore format: a table reads best with one row to a line
test.each<[string, string, Fields, string, Fields?]>([
  ['20085-0', 'City', { ival: 'Leeds' }, 'Leeds'],
  ['20085-0', 'City', { ival: '' }, ''],
  ['20085-0', 'Report language', { ival: 2 }, 'French'],
  ['20085-1', 'Require Strong Password', { ival: 0 }, 'On'],
  ['20091-1', 'Opening time', { ival: '030' }, '12:30 AM'],
  ['20091-1', 'Closing time', { ival: 2130 }, '21:30'],
  ['20091-1', 'Time zone offset (UTC/GMT -500=New York)', { ival: '-0130' }, '-01:30'],
  ['20091-1', 'Set date and time', { ival: Date.UTC(2024, 2, 31, 2, 30) / 1000 }, '31/03/2024 02:30'],
  ['20059-0', 'Setpoint', { ival: '-0.25' }, '-0.25 bar', FIRST_GROUP],
  ['20059-0', 'Days', { ival: 6 }, 'Mon Tue', FIRST_GROUP],
  ['20059-0', 'Night offset', { ival: 25, ...MANAGER }, '25 %', FIRST_GROUP],
  ['20071-1', 'Bd-Pt', { iotype: 20, node: 5, mod: 2, point: 3 }, '05-2.3'],
  ['20071-2', 'Address', { iotype: 255, node: 112, ival: 0 }, '112'],
])('%s "%s" written with %o shows "%s"', async (id, name, write, text, context) => {
  // What is sent and what is shown differ in form. A choice is sent as its number, so 2 gives
  // French and 0 gives On; the time 030 is shown as 12:30 AM; and node 5, mod 2, point 3 become
  // 05-2.3.
  const list = listOf(await mainUnit(), id, context)
  expect((await list.write(name, write)).attributes.error).toBe('0')
  // Read back in a new request, so the text comes from what the unit has stored and not from the
  // reply to the write.
  expect((await list.row(name))?.value).toBe(text)
})

test.each<[string, Fields, string]>([
  ['Setpoint', { ival: '60.01' }, '3'],
  ['Setpoint', { ival: '1,5' }, '3'],
  ['Setpoint', { value: '2.00', fval: '2.00' }, '3'],
  ['Night offset', { ival: '1.5' }, '3'],
  ['Ramp time', { ival: '0075' }, '3'],
  ['Setpoint', { ival: 2, ...MANAGER }, '15'],
  ['Setpoint', { ival: 2, arg1: 0, arg2: 0, nodetype: 0, stype: '' }, '14'],
  ['Setpoint', { ival: 2, group: 1 }, '73'],
  ['Staging pattern', { ival: 2 }, '73'],
])('"%s" written with %o is refused with %s, and leaves no trace', async (name, write, code) => {
  const unit = await mainUnit()
  const list = listOf(unit, '20059-0', FIRST_GROUP)
  // Taken before the write, so that neither a changed value nor a new line in the audit trail can
  // slip through.
  const before = [await list.rows(), unit.auditTrail()]

  // A new value has to come as ival: value and fval without it get error 3, as does 1,5 with a
  // comma. Error 73 is also what a write gets when its keys fit no row.
  expect((await list.write(name, write)).attributes.error).toBe(code)
  expect([await list.rows(), unit.auditTrail()]).toEqual(before)
})

test.each([
  [{}, '0', ['No', 'Yes']],
  [{ bnum: 3 }, '73', ['No', 'No']],
  [{ enterfunc: 9 }, '73', ['No', 'No']],
  [{ ival: 2 }, '3', ['No', 'No']],
  [{ index: 7 }, '65', ['No', 'No']],
])('a row is recognised by enterfunc, pnum and bnum: %o', async (change, code, values) => {
  // Same ef and pnum in both rows, so bnum alone tells them apart.
  const rows = [1, 2].map((bnum) => select('Enable', ['No', 'Yes'], { ef: 5, pnum: 80, bnum }))
  const unit = await mainUnit({ menus: { 20067: { 1: { label: 'Setup', rows } } } })
  const list = { tableaddress: 20067, index: 1 }

  // The change replaces one field of a good write for the second row; index 7 asks for a tab that
  // this table lacks.
  const write = { ...list, enterfunc: 5, pnum: 80, bnum: 2, ival: 1, ...change }
  expect((await ask(unit, 'write_list', write)).attributes.error).toBe(code)
  const read = recordsAt(await ask(unit, 'read_list', list), 'items', 'l')
  expect(read.map(({ value }) => value)).toEqual(values)
})

test('a value is kept for its device and group alone, on whichever page and sub-group', async () => {
  const unit = await mainUnit()
  const list = listOf(unit, '20059-0', { ...SECOND_GROUP, group: 1, subgroup: 1, page: 1 })
  // Undefined here takes the sub-group out of the context again, so the write names none although
  // the later read does.
  await list.write('Starts per hour', { ival: 4, subgroup: undefined })

  const stored = (device: string, group: number) =>
    unit.row('20059-0', 'Starts per hour', { device, group }).value
  // The write reached one device in one group; its group 0 and the other device keep their 10.
  expect([stored('Suction MT 2', 1), stored('Suction MT 2', 0), stored('Suction MT', 1)]).toEqual([
    4, 10, 10,
  ])

  // The test's own handle works on the same store, so a value set through it must reach the client
  // as well.
  unit.row('20059-0', 'Starts per hour', { device: 'Suction MT 2', group: 1 }).value = 7
  expect(await list.rows()).toMatchObject([{ li: '0', iVal: '7' }])
})

test('a written name, address and setpoint count in the device lists', async () => {
  const unit = await mainUnit({ fields: { tempunits: '3' } })
  const sensor = listOf(unit, '20081-1', FIRST_SENSOR)
  // Later lookups use the new name, so they would find no device if the name had not reached the
  // list.
  await sensor.write('Name', { ival: 'Boiler' })
  await sensor.write('Bd-Pt', { iotype: 20, node: 7, mod: 1, point: 4 })
  // This case has an alarm, which must not lose it over the new name.
  const dairy = listOf(unit, '20018-1', { nodetype: 16, stype: 2, arg1: 1, arg2: 1, arg3: 1 })
  await dairy.write('Name', { ival: 'Milk' })
  await dairy.write('*Setpoint', { ival: 41 })

  expect(await deviceOf(unit, 'read_misc', 'Boiler')).toMatchObject({
    addr: '07-1.4',
    comboindex: '0',
  })
  expect(await deviceOf(unit, 'read_devices', 'Milk')).toMatchObject({
    ctrl_val: '41.0 °F',
    alarm: '1',
  })
})

test('a written password counts at the next login, and stays out of the audit trail', async () => {
  const unit = await mainUnit()
  // The client names the place of a change in these fields, one step of the path in each.
  const audit = { audit1: 'Users', audit2: 'User name', audit3: 'Password' }
  // The empty step is dropped and the blank before City trimmed, which leaves "City: Leeds" as the
  // entry.
  await listOf(unit, '20085-0').write('City', { ival: 'Leeds', audit1: '', audit2: ' City' })
  await listOf(unit, '20085-1').write('Password', { ival: 'New-1234', ...audit })

  const logIn = (password: string) =>
    exchange(unit, { action: 'getauth', user: 'Supervisor', password })
  // The old password has to stop working, not just the new one start.
  expect((await logIn(USERS.supervisor.password)).attributes.authorization).toBe('0')
  expect((await logIn('New-1234')).attributes.authorization).toBe('1')
  // The newest line comes first, so the password change stands above the city.
  const [last, earlier] = await listOf(unit, '20105-5', MANAGER).rows()
  // The third line, after the unit's start and the city. The pattern also requires a date and a
  // time without blanks inside, as clients split the line there.
  expect(last?.name).toMatch(/^3 +\S+ +\S+ +Supervisor$/)
  // The password entry ends with its path, without a colon and a value.
  expect([last?.value, earlier?.value]).toEqual(['Users > User name > Password', 'City: Leeds'])
})

test('a security level counts once it is written and applied', async () => {
  const [unit] = (await siteForTest(oneUnitSite({ asksForSecurityLevel: true }))).units
  const list = { tableaddress: 20091, index: 4 }
  const mode = async () => (await (await fetch(`${unit.baseUrl}/metadata.json`)).json()).mode
  const [first, level] = recordsAt(await ask(unit, 'read_list', list), 'items', 'l')
  expect(level?.token).toContain('Security_Enf_Level')

  // This alone leaves the unit at migration; the first row has to be written before the choice
  // counts.
  await ask(unit, 'write_list', { ...list, enterfunc: level?.ef, pnum: level?.pnum, ival: 2 })
  expect(await mode()).toEqual({ security: 'migration', SecurityPopUpShown: 'True' })

  await ask(unit, 'write_list', { ...list, enterfunc: first?.ef, pnum: first?.pnum })
  expect(await mode()).toEqual({ security: 'enforcing', SecurityPopUpShown: 'False' })
})

test.each([
  ['20066-1', 2, '20067'],
  ['20067-1', 1, '20066'],
])('%s of leak detector %i has the sub-tabs of %s', async (id, arg1, tableaddress) => {
  const answer = await listOf(await mainUnit(), id, { nodetype: 16, stype: 13, arg1 }).reply()
  // The page names the table whose tabs are to be shown, and here that is the other one of the
  // pair.
  expect(recordsAt(answer, 'tabs')).toEqual([{ tableaddress }])
  expect(recordsAt(answer, 'tabs', 'items', 'tabitem').map(({ label }) => label)).toEqual([
    'Status',
    'Setup',
  ])
})

test('the first row of a calculation deletes that one, and only once', async () => {
  const unit = await mainUnit()
  const calculations = listOf(unit, '20081-5')
  await calculations.write('New Calc')
  const { lta, bnum } = (await calculations.row('Calc 2')) ?? {}
  // The opened table is shared by the calculations, so the parent's bnum says which of them is
  // meant.
  const parent = { tableaddress: lta, index: 0, useparent: 1, parentbnum: bnum }
  const [first] = recordsAt(await ask(unit, 'read_list', parent), 'items', 'l')
  // Sends exactly the same command each time. The second must find nothing to delete, rather than
  // remove the calculation that has moved up.
  const remove = () =>
    ask(unit, 'write_list', { ...parent, enterfunc: first?.ef, pnum: first?.pnum })

  expect([await remove(), await remove()].map(({ attributes }) => attributes.error)).toEqual([
    '0',
    '73',
  ])
  // Rows with an `lta` lead on to a table of their own, as the calculations do.
  expect((await calculations.rows()).filter((row) => row.lta).map(({ name }) => name)).toEqual([
    'Calc 1',
    'Calc 3',
  ])
})

test('a download names its progress for 12 s, and suspends the polling until the upload', async () => {
  const site = await siteForTest(menuSite())
  const [unit] = site.units
  const list = listOf(unit, '20079-7')
  // Gives how many of the two progress rows have a name that is not blank, and whether polling is
  // suspended.
  const state = async () => [
    (await list.rows()).slice(3, 5).filter(({ name }) => name?.trim()).length,
    (await ask(unit, 'read_polling_suspension')).attributes.enabled,
  ]

  expect(await state()).toEqual([0, '0'])
  await list.write('Download network nodes')
  expect(await state()).toEqual([2, '1'])
  site.advanceClock(12_000)
  // After 12 s the progress is gone but polling stays off: time ends the one, and only the write
  // below ends the other.
  expect(await state()).toEqual([0, '1'])
  await ask(unit, 'write_list', { tableaddress: 20079, index: 0, enterfunc: 100277 })
  expect(await state()).toEqual([0, '0'])
})

test('the files that the archive names can be fetched', async () => {
  const unit = await mainUnit({ pieceSize: 300 })
  // The reply to the write itself names the files, so no further list has to be read.
  const answer = await listOf(unit, '20034-0').write('Export archive')
  // The area of the first file is used for both downloads.
  const [{ access_area } = {}] = recordsAt(answer, 'archive_files', 'file')
  const files = textsAt(answer, 'archive_files', 'file').map(async (filename) =>
    String(await download(unit, { filename, access_area })),
  )

  // The first pattern wants a heading and exactly 24 lines after it, so a download that was cut
  // short or joined wrongly would fail.
  expect(await Promise.all(files)).toEqual([
    expect.stringMatching(/^Time,Dairy 1,.*\n(.*\n){24}$/),
    expect.stringMatching(/^Time,Plant room temp,/),
  ])
})

test('a removed file goes from its list', async () => {
  const rows = [file('old.cfz', '2 kB'), file('new.cfz', '3 kB')]
  const list = listOf(
    await mainUnit({ menus: { 20200: { 0: { label: 'Files', rows } } } }),
    '20200-0',
  )
  await list.write('old.cfz', { ival: 1 })
  // A blank ival leaves the file in place; the 1 above is what removes one.
  await list.write('new.cfz', { ival: '' })
  // Matching an array also compares its length, so one row must be left.
  expect(await list.rows()).toMatchObject([{ name: 'new.cfz' }])
})

test.each([
  [3, [0, 1, 31], '0', '3'],
  [2, [0, 1, 31], '3', '0'],
  [2, ['', 1], '3', '0'],
  [2, [0, 32], '3', '0'],
])('a staging pattern of %i steps %j gets error %s', async (steps, patterns, code, shown) => {
  const unit = await mainUnit()
  // One element for each step. The count must equal `steps`, so three patterns for 2 steps are
  // refused; so are a blank pattern and 32, while 31 passes.
  const children = patterns.map((pattern) => element('ptrn', {}, pattern))
  const answer = await ask(unit, 'write_patterns', { arg1: 2, steps }, children)

  expect(answer.attributes.error).toBe(code)
  // After a refusal the count is still 0, so none of the patterns sent with it was kept.
  expect((await ask(unit, 'get_patterns', { arg1: 2 })).attributes.t_step).toBe(shown)
  const row = (group: Fields) => listOf(unit, '20059-0', group).row('Staging pattern')
  // The patterns were sent for the second group, so the first must still show its 7.
  expect([(await row(FIRST_GROUP))?.value, (await row(SECOND_GROUP))?.value]).toEqual(['7', shown])
})

test('each device of the supermarket is told from the others by a list command', async () => {
  for (const unit of (await siteForTest(supermarket())).units) {
    const lists = ['read_devices', 'read_hvac', 'read_lighting', 'read_misc'].map((action) =>
      ask(unit, action),
    )
    // The second page of read_misc is asked for separately, so that its devices are checked as
    // well.
    const replies = await Promise.all([...lists, ask(unit, 'read_misc', { index: 1 })])
    for (const { name, nodetype, stype, arg1, arg2, arg3 } of replies.flatMap((each) =>
      recordsAt(each, 'device'),
    )) {
      const device = { nodetype, stype, arg1, arg2, arg3 }
      // The device is now known by its address fields alone. If two devices shared them, the page
      // opened here would show the wrong name for one.
      const { tableaddress } = (await ask(unit, 'read_status', device)).attributes
      expect((await listOf(unit, `${tableaddress}-1`, device).row('Name'))?.value).toBe(name)
    }
  }
})

test('a defrost that is started by hand runs its course', async () => {
  const site = await siteForTest({ ...oneUnitSite(), live: true })
  const [unit] = site.units
  const defrost = async () => (await deviceOf(unit, 'read_devices', 'Fresh meat'))?.defrost
  // To just after a scheduled one, so that the next is hours away.
  for (const awaited of ['1', '0']) {
    // Waits for a defrost to begin and then to end. The steps of 20 minutes must stay shorter than
    // a defrost, or one could pass unseen between two looks.
    while ((await defrost()) !== awaited) site.advanceClock(20 * 60_000)
  }

  await listOf(unit, '20018-2', { nodetype: 16, stype: 2, arg1: 3, arg2: 1, arg3: 1 }).write(
    'Start defrost',
  )
  expect(await defrost()).toBe('1')
  // Half an hour is enough for the defrost to run out by itself; nothing stops it by hand.
  site.advanceClock(30 * 60_000)
  expect(await defrost()).toBe('0')
})

test('a reply that is held for one table and device keeps no other waiting', async () => {
  const unit = await mainUnit()
  // Both conditions must fit for a reply to be held: table 20059 and the second group. It applies
  // to any number of requests until released.
  const release = unit.hold({ tableaddress: 20059, attributes: { arg1: 2 }, times: Infinity })
  // Not awaited, as the answer cannot come before the release.
  const held = listOf(unit, '20059-0', SECOND_GROUP).row('Setpoint')
  // Makes sure that the held request has reached the unit before the others are sent, which fixes
  // the order of the log.
  await expect.poll(() => unit.log).toHaveLength(1)
  // This request shares the held one's table and the next its group, so a hold that looked at just
  // one of the two would block here.
  await listOf(unit, '20059-0', FIRST_GROUP).rows()
  await listOf(unit, '20085-0', SECOND_GROUP).rows()
  // A request is logged on arrival and gets its error code with the reply, so the held one has
  // none yet.
  expect(unit.log.map(({ error }) => error)).toEqual([undefined, '0', '0'])

  release()
  expect((await held)?.fVal).toBe('2.40')
})

test('two topics cannot claim one tab', () => {
  // Failing when menus are added keeps one topic from silently replacing another's page, and the
  // message names the tab in dispute.
  expect(() => addMenus({ 20085: { 0: { label: 'Mine' } } })).toThrow('"20085-0"')
})
