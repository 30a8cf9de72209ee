/*
 * Plays the copy wizard and the settings file against a simulated supermarket, through the same
 * commands a client sends. Time moves by advancing the site's clock, so each test decides which
 * steps of a load or copy have happened. Results are read both from the wizard's lists and from
 * the units' settings.
 */
import { expect, test } from 'vitest'
import { siteForTest } from '../../siteForTest'
import { stillSupermarket } from '../../sites/supermarket'
import { USERS } from '../../sites/users'
import { ask, textsAt } from '../../testClient'
import { childrenNamed, type Fields } from '../../wire/xml'
import { copyTestClient } from './copyTestClient'

async function wizard() {
  const site = await siteForTest(stillSupermarket())
  const [unit] = site.units
  return { site, unit, ...copyTestClient(unit) }
}

test('the source list tells by its length how far the unit is', async () => {
  const { site, unit, read, lines, choose, bpidxOf } = await wizard()
  const state = async () => {
    const { listcount, is_rz2 } = (await read(1)).attributes
    return [listcount, is_rz2]
  }
  expect(await state()).toEqual(['2', '0'])
  // A chosen source adds a third line while it is being read, and a fourth line replaces the
  // waiting text with two once the clock has passed the loading time.
  await choose('Drinks')
  expect(await state()).toEqual(['3', '1'])
  site.advanceClock(3000)
  expect((await lines(1))[3]).toMatchObject({ pnum: '4333', bnum: String(bpidxOf('Drinks')) })
  // Leaving the wizard drops the source, so the list shrinks to two lines again.
  await ask(unit, 'bd_commands', { index: 200 })
  expect(await state()).toEqual(['2', '0'])
})

test('one target after the other gets what is ticked, and nobody else anything', async () => {
  const { site, unit, lines, write, choose, bpidxOf } = await wizard()
  const before = unit.settings('Poultry')
  await choose('Dairy 1')
  // The settings list counts controllers from 0, while bpidxOf counts from 1.
  const source = { bpidx: bpidxOf('Dairy 1') - 1, group: 0 }
  await write(2, 'Cutout', { ...source, ival: '3.5' })
  await write(2, 'r07', { ...source, ival: 35 })
  await write(3, 'Low temperature', { ival: 1 })
  // Several lines are called "Action". The first belongs to the first alarm, "High temperature",
  // as the expectation below shows.
  await write(3, 'Action', { ival: 7 })
  await write(4, 'HACCP', { ival: 0 })
  // Everything is ticked once a source is chosen, so this write takes the tick away from r07.
  await write(6, 'r07')
  await write(9, 'Fresh meat 1')
  await write(9, 'Produce 2')
  await write(10, 'Start copy')

  const statuses = async () => (await lines(10)).slice(2).map(({ value }) => value)
  site.advanceClock(2000)
  // Targets follow one another at 2 seconds each, so after the first 2 seconds the second still
  // waits.
  expect(await statuses()).toEqual(['Done 00:02', 'Copy'])
  site.advanceClock(2000)
  expect(unit.settings('Dairy 1')).toMatchObject({
    Cutout: '3.5 °C',
    'r07 Sout Diff': '35',
    'Low temperature': 'Log only',
    'High temperature action': '7',
    'u17 Ther air HACCP': 'Off',
  })
  // The target matches the source in all but r07, which was unticked and keeps its 20.
  expect(unit.settings('Produce 2')).toEqual({ ...unit.settings('Dairy 1'), 'r07 Sout Diff': '20' })
  expect(unit.device('Produce 2').setpoint).toBe(3.5)
  expect(unit.settings('Poultry')).toEqual(before)
  // Reading the device list forgets a finished copy, and both targets are back at "Copy".
  await lines(9)
  expect(await statuses()).toEqual(['Copy', 'Copy'])
})

test('a target can fail, or leave the list, and the others get theirs', async () => {
  const { site, unit, lines, write, choose } = await wizard()
  unit.record.copyFailures = { 'Dairy 2': 'Failed' }
  unit.device('Dairy 1').settings = { 'Fan fault': 4 }
  await choose('Dairy 1')
  for (const target of ['Dairy 2', 'Fresh meat 1', 'Produce 2']) await write(9, target)
  await write(10, 'Start copy')
  // Goes offline after the start, when its turn is already scheduled.
  unit.device('Fresh meat 1').offline = true
  site.advanceClock(60_000)
  const statuses = (await lines(10)).slice(2).map(({ name, value }) => [name?.slice(0, 9), value])
  // The offline target has left the list, and the failed one did not hold up the one behind it.
  expect(statuses).toEqual([
    ['Dairy 2 R', 'Failed'],
    ['Produce 2', 'Done 00:02'],
  ])
  // The source has level 4, "Critical". The failed and the offline target both keep the delivered
  // "Normal".
  const faults = ['Dairy 2', 'Fresh meat 1', 'Produce 2'].map((n) => unit.settings(n)['Fan fault'])
  expect(faults).toEqual(['Normal', 'Normal', 'Critical'])
})

test.each([
  [6, undefined, '3', [4, 0]],
  [6, 1000, '20', [4, 0]],
  [7, undefined, '2', [5, 5]],
  [8, undefined, '2', [5, 5]],
])('list %i of a case with %s parameters has %s pages', async (index, count, pages, heads) => {
  const { unit, read, lines, choose } = await wizard()
  unit.device('Dairy 1').parameterCount = count
  await choose('Dairy 1')
  // With 1000 parameters a page grows from 20 to 50 lines, which keeps the list at 20 pages.
  expect((await read(index)).attributes.multipage).toBe(pages)
  const firstSwitch = async (page: number) =>
    (await lines(index, { page })).findIndex(({ toggleVal }) => toggleVal)
  // In list 6 the four lines above the ticks stand on the first page alone, so ticks start at 0 on
  // the next. Lists 7 and 8 repeat their five lines on both pages.
  expect([await firstSwitch(0), await firstSwitch(1)]).toEqual(heads)
})

test('a settings file goes into another controller of its model, and only whole', async () => {
  const { unit, bpidxOf } = await wizard()
  unit.device('Dairy 1').settings = { 'Fan fault': 4 }
  const file = await ask(unit, 'read_config_file', { bpidx: bpidxOf('Dairy 1'), offset: 0 })
  // The user and password of the request must not be among the attributes that come back.
  expect(Object.keys(file.attributes).sort()).toEqual(['action', 'bpidx', 'error', 'offset'])
  // The reply's counts become the request's fields: enc_bytes is sent as size, and num_bytes as
  // offset.
  const [name, id, size, offset] = ['model_name', 'device_id', 'enc_bytes', 'num_bytes'].flatMap(
    (field) => textsAt(file, field),
  )
  const whole = childrenNamed(file, 'b64')
  const load = async (target: string, fields: Fields = {}, lines = whole) => {
    const head = { bpidx: bpidxOf(target), name, id, size, offset, ...fields }
    return (await ask(unit, 'load_config_file', head, lines)).attributes
  }
  const { user, password } = USERS.manager

  expect(await load('Island freezer')).toEqual({ error: '3' })
  // Without its first line the content no longer has the length that size states.
  expect(await load('Poultry', {}, whole.slice(1))).toEqual({ error: '3' })
  expect(await load('Poultry', { user, password })).toEqual({ error: '15' })
  // Checked before the load that succeeds, to show that the refused ones wrote nothing.
  expect(unit.settings('Poultry')['Fan fault']).toBe('Normal')
  expect(await load('Poultry')).toEqual({ error: '0', status: '1' })
  expect(unit.settings('Poultry')).toEqual(unit.settings('Dairy 1'))
})
