/*
 * Drives simulated units through the same wire commands a client sends, and compares the alarm
 * references and texts that come back. Two helpers carry most of the cases: one sorts a unit's
 * references by state, the other asks for the details of given references. Alarms are raised and
 * cleared directly on the unit, or come from a live site once its clock is advanced. Since a live
 * unit catches up when it is asked, a test has to move the clock first and read afterwards.
 */
import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { withClearedAlarms } from '../sites/largeSite'
import { oneUnitSite } from '../sites/smallSites'
import { supermarket } from '../sites/supermarket'
import type { RunningUnit } from '../startSite'
import { ask, download, recordsAt, textsAt } from '../testClient'
import { element } from '../wire/xml'

/**
 * One summary is asked for and read three times, so the three lists describe the same moment. The
 * names are matched by position and must keep the order of the array.
 */
async function references(unit: RunningUnit) {
  const summary = await ask(unit, 'alarm_summary')
  const [active, acked, cleared] = ['active', 'acked', 'cleared'].map((state) =>
    textsAt(summary, state, 'ref'),
  )
  return { active, acked, cleared }
}

/**
 * Sends one alm element for each reference, with the reference in its current attribute, which is
 * where the handler looks it up.
 */
function details(unit: RunningUnit, ...refs: number[]) {
  const items = refs.map((current) => element('alm', { expanded: 2, current }))
  return ask(unit, 'alarm_detail_group', {}, items)
}

test('an alarm comes, is acknowledged and clears, and its device shows it meanwhile', async () => {
  const [unit] = (await siteForTest(oneUnitSite({ alarms: [] }))).units
  // Asks anew at each call, so the same helper shows the flag before and after the alarm clears.
  const inAlarm = async () =>
    recordsAt(await ask(unit, 'read_devices'), 'device')
      .filter(({ alarm }) => alarm === '1')
      .map(({ name }) => name)

  const ref = unit.raiseAlarm({ name: 'S4 sensor error', device: 'Dairy 2' })
  // With no recorded alarms the highest reference starts at 1000, so the first one raised gets
  // 1001.
  expect(await references(unit)).toEqual({ active: ['1001'], acked: [], cleared: [] })

  await ask(unit, 'write_alarm_ack', { ref })
  expect(await references(unit)).toEqual({ active: [], acked: ['1001'], cleared: [] })
  expect(textsAt(await details(unit, ref), 'alm', 'acknowledgement')[0]).toMatch(/^Supervisor \d/)
  // Acknowledging does not take the device out of alarm; that takes a clearing time.
  expect(await inAlarm()).toEqual(['Dairy 2'])

  unit.clearAlarm(ref)
  expect(await references(unit)).toEqual({ active: [], acked: [], cleared: ['1001'] })
  expect(await inAlarm()).toEqual([])
})

test('an unknown reference gives error 12 beside the known alarms', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  // 7 is unknown and 1043 is known: the answer has to carry both the error and the one alarm that
  // was found.
  const answer = await details(unit, 7, 1043)

  expect(answer.attributes.error).toBe('12')
  expect(textsAt(answer, 'alm', 'ref')).toEqual(['1043'])
})

// The second row is the first one converted: 9.1 °C × 1.8 + 32 = 48.38, written as 48.4 °F, and
// 14:07 becomes 02:07 PM.
test.each([
  [{}, ['05/03/24', '14:07', '9.1 °C']],
  [{ dateformat: '1', timeformat: '0', tempunits: '3' }, ['03/05/2024', '02:07 PM', '48.4 °F']],
])('an alarm is written in the formats of its unit: %o', async (fields, expected) => {
  const [unit] = (await siteForTest(oneUnitSite({ fields }))).units
  const answer = await details(unit, 1043)

  const names = ['occurDate', 'occurTime', 'current_value']
  expect(names.flatMap((name) => textsAt(answer, 'alm', name))).toEqual(expected)
})

test("a device's alarms need its address with bpidx counted from 0", async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const devices = recordsAt(await ask(unit, 'read_devices'), 'device')
  const dairy = devices.find(({ name }) => name === 'Dairy 1')

  // The spread comes first so that bpidx 0 replaces the row's own value. The last assertion sends
  // the row unchanged and gets error 14.
  const answer = await ask(unit, 'read_device_alarms', { ...dairy, bpidx: 0 })
  expect(textsAt(answer, 'active', 'ref')).toEqual(['1043'])
  expect(recordsAt(answer, 'active', 'ref')).toEqual([{ n: '1' }])
  expect(textsAt(answer, 'acked', 'ref')).toEqual([])
  expect((await ask(unit, 'read_device_alarms', dairy)).attributes.error).toBe('14')
})

test("a device's active alarms hold the acknowledged ones, until they clear", async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const devices = recordsAt(await ask(unit, 'read_devices'), 'device')
  const condenser = { ...devices.find(({ name }) => name === 'Condenser A'), bpidx: 0 }
  const active = async () =>
    textsAt(await ask(unit, 'read_device_alarms', condenser), 'active', 'ref')

  // The device's active list joins unseen and acknowledged alarms, so an acknowledgement would not
  // remove 1042 from it.
  expect(await active()).toEqual(['1042'])
  unit.clearAlarm(1042)
  expect(await active()).toEqual([])
})

test('the exported log holds the cleared alarms only, however many, also on a live site', async () => {
  // A live unit forgets cleared alarms beyond 250, unless its record brought more. The 5000
  // recorded here raise that limit, so the export still has them.
  const site = await siteForTest({ ...withClearedAlarms(oneUnitSite(), 5000), live: true })
  const [unit] = site.units
  const named = await ask(unit, 'update_software', { sw_upgrade_cmd: 'export_alarms' })
  const { filename, access_area } = named.attributes
  const lines = String(await download(unit, { filename, access_area }))
    .trim()
    .split('\n')

  expect(lines[0]).toBe(
    '#,Unit Address,Device Name,Alarm Type,Alarm Setting,Current Value,Occurred,Cleared,Acknowledge',
  )
  expect(lines.at(-1)).toBe(
    '5001,0,Fresh meat,Defrost time exceeded,,,04/03/24 06:30,04/03/24 07:04,',
  )
})

test('on a live site only the case that runs warm raises alarms, and they clear', async () => {
  const cases = [{ name: 'Sound' }, { name: 'Warm', runsWarm: true }]
  const racks = [{ name: 'Rack', suctionGroups: [{ name: 'Suction', cases }] }]
  const site = await siteForTest({ live: true, units: [{ name: 'Main', racks }] })
  // Twelve hours lie within the 24 that a unit catches up on, so the next question works through
  // the whole span minute by minute.
  site.advanceClock(12 * 3600_000)

  const { cleared = [] } = await references(site.units[0])
  const answer = await details(site.units[0], ...cleared.map(Number))
  expect(cleared.length).toBeGreaterThan(30)
  expect(new Set(textsAt(answer, 'alm', 'deviceName'))).toEqual(new Set(['Warm']))
})

test('after days the supermarket has forgotten its oldest cleared alarms, but none that stands', async () => {
  const site = await siteForTest(supermarket())
  const [unit] = site.units
  // Each day is followed by a question, because a unit works out at most the last 24 hours; a
  // single jump of four days would leave three unwatched.
  const counts = []
  for (let day = 0; day < 4; day += 1) {
    site.advanceClock(24 * 3600_000)
    counts.push((await references(unit)).cleared?.length)
  }

  // From the third day on the count stands at the limit of 250, as new cleared alarms push out the
  // oldest.
  expect(counts.slice(2)).toEqual([250, 250])
  const { active, acked, cleared } = await references(unit)
  // Other alarms may be standing at this moment, so the active list is checked for these two
  // without being compared as a whole.
  expect(active).toEqual(expect.arrayContaining(['1006', '1007']))
  expect(acked).toEqual(['1005'])
  expect(cleared).not.toContain('1001')
}, 20_000)
