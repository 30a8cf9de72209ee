/*
 * Asks simulated units for what they have planned and compares the answers with the records that
 * the sites were built from. Each test starts a site of its own, either a small one or the still
 * supermarket, sends commands through `ask` and picks values out of the XML answer. Several tests
 * build a second request from a first answer, such as zone indexes from the lighting list and HVAC
 * addresses from the HVAC list, so they also check that the two commands fit together.
 */
import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { TWELVE_HOURS, withUnits } from '../sites/shorthand'
import { oneUnitSite } from '../sites/smallSites'
import { stillSupermarket } from '../sites/supermarket'
import { ask, recordsAt, textsAt } from '../testClient'
import { childrenNamed, element, writeXml } from '../wire/xml'

/**
 * These four times are the edges of the 12-hour conversion: midnight, noon exactly, just after
 * noon, and an hour above 12.
 */
const storeHours = {
  Monday: { open: '00:00', close: '12:00' },
  Sunday: { open: '12:30', close: '21:05' },
}

// A time_format in the request wins over the unit's own setting, in both directions, as the second
// and fourth rows show.
test.each([
  [{}, {}, ['00 00', '12 00', '12 30', '21 05']],
  [{}, { time_format: 0 }, ['00 00 AM', '12 00 AM', '12 30 PM', '09 05 PM']],
  [TWELVE_HOURS, {}, ['00 00 AM', '12 00 AM', '12 30 PM', '09 05 PM']],
  [TWELVE_HOURS, { time_format: 1 }, ['00 00', '12 00', '12 30', '21 05']],
])('store hours of a unit set to %j, asked with %j', async (setting, asked, wanted) => {
  const [unit] = (await siteForTest(oneUnitSite({ ...setting, storeHours }))).units
  const answer = await ask(unit, 'read_store_schedule', asked)
  const [opens, closes] = ['open', 'close'].map((name) =>
    recordsAt(answer, 'days', 'day', name).map((time) => Object.values(time).join(' ')),
  )

  // Places 0 and 6 are Monday and Sunday, the two days that the record sets.
  expect([opens?.[0], closes?.[0], opens?.[6], closes?.[6]]).toEqual(wanted)
})

test('a case names the schedules that it follows, or carries its own', async () => {
  const [unit] = (await siteForTest(stillSupermarket())).units
  const devices = childrenNamed(await ask(unit, 'read_devices'), 'device')
  const device = (name: string) =>
    devices.find(({ attributes }) => attributes.name === name) ?? element('none')
  const schedules = recordsAt(await ask(unit, 'read_schedule'), 'device', 'schedules')
  const typesOf = (name: string) =>
    ['case_light', 'night_setback', 'shutdown', 'defrost'].map((kind) => {
      // An id that matches no schedule is returned as it is, so '0' in the result means that the
      // case follows none of that kind.
      const wanted = device(name).attributes[`${kind}_sch_id`]
      return schedules.find(({ id }) => id === wanted)?.schedType ?? wanted
    })

  // Dairy 1 has lights, a night setback and defrosts but no shutdown, hence 1,2,0,4. Freezer room
  // gets no lights because its name ends in " room", and Flowers follows nothing since it carries
  // its own defrosts.
  expect(['Dairy 1', 'Deli counter', 'Freezer room', 'Flowers'].map(typesOf).map(String)).toEqual([
    '1,2,0,4',
    '1,0,3,4',
    '0,0,0,4',
    '0,0,0,0',
  ])
  expect(recordsAt(device('Flowers'), 'schedules')).toMatchObject([{ num_scheds: '2' }])
  expect(textsAt(device('Flowers'), 'schedules', 'start')).toEqual(['200', '1400'])
})

test('on a 12-hour unit clock times have their half of the day, and relative ones do not', async () => {
  const [, unit] = (await siteForTest(withUnits(stillSupermarket(), TWELVE_HOURS))).units
  // Only zones carry an index in this list, so the filter drops the other devices.
  const zones = recordsAt(await ask(unit, 'read_lighting'), 'device').filter(({ index }) => index)
  const answers = await Promise.all(
    zones.map(({ index }) => ask(unit, 'read_lighting_zone', { index })),
  )

  // The zone in the middle has no periods, which is answered by a single schedule element with a
  // count of 0.
  expect(answers.map((zone) => recordsAt(zone, 'zone', 'schedules', 'schedule')[0])).toMatchObject([
    { type: 'Relative', days: '-MTWRFA', on: '-00:30', off: '+00:30' },
    { count: '0' },
    { type: 'Standard', on: '10:00 PM', off: '06:00 AM' },
  ])
  // Noon is 12:00 PM here, unlike in the store hours. The first holiday has no end of its own and
  // repeats its start.
  expect(recordsAt(await ask(unit, 'read_holidays'), 'holiday')).toMatchObject([
    { id: '1', open: '08:00 AM', close: '02:00 PM', end: '24/12', desc: 'Christmas Eve' },
    { close: '12:00 PM', end: '26/12' },
    { id: '3' },
  ])
})

test('every HVAC unit has setbacks, and one dehumidifies', async () => {
  const [, unit] = (await siteForTest(stillSupermarket())).units
  const list = recordsAt(await ask(unit, 'read_hvacs'), 'hvacs', 'hvac')
  const details = await Promise.all(list.map((hvac) => ask(unit, 'read_hvac_unit', hvac)))
  // Promise.all keeps the order of its input, so the same place in both arrays means the same HVAC
  // unit.
  const bakery = list.find((_, place) => {
    const detail = details[place]
    return detail && recordsAt(detail, 'dehumid_type')[0]?.type !== 'None'
  })
  const branch = await ask(unit, 'read_branch', { tag_id: `SYS.AHS.AH[${bakery?.ahindex}].DEH` })

  expect(
    details.flatMap((detail) => recordsAt(detail, 'cooling_stages', 'nightsetback', 'schedule')),
  ).toMatchObject(list.map(() => ({ start: '22:00', stop: '06:00' })))
  expect(bakery?.name).toBe('Bakery RTU')
  expect(
    textsAt(branch, 'dehumidify', 'nightsetback', 'schedules', 'list', 'schedule', 'stop'),
  ).toEqual(['330'])
})

// The rows follow the order of the checks: a missing index gets 64, an unknown one 65. HVAC unit 1
// is found, but the request leaves out its address and gets 14. A bad time_format is refused even
// though there is no holiday to write.
test.each([
  ['read_holidays', {}, '<holiday holiday_count="0"/>'],
  ['read_holidays', { time_format: 'HH:mm' }, 'error="27"'],
  ['read_lighting_zone', {}, 'error="64"'],
  ['read_lighting_zone', { index: 0 }, 'error="65"'],
  ['read_hvac_unit', { ahindex: 2 }, 'error="65"'],
  ['read_hvac_unit', { ahindex: 1 }, 'error="14"'],
  ['read_branch', { tag_id: 'SYS.AHS.AH[undefined].DEH' }, 'error="69"'],
])('a bare unit answers %s %j with %s', async (action, fields, wanted) => {
  const [unit] = (await siteForTest(oneUnitSite())).units

  expect(writeXml(await ask(unit, action, fields))).toContain(wanted)
})
