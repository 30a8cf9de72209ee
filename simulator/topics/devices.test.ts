/*
 * Asks simulated units for their devices and readings over the wire and compares the attributes
 * that clients rely on. Rows come from devicesOf, and later questions reuse the address fields of
 * such a row, so a test usually lists the devices before it asks about one. Still sites serve for
 * exact values, while live ones have their clock advanced and are tested for change. Attributes
 * come back as text, so numbers are compared as strings or converted first.
 */
import { expect, test } from 'vitest'
import { loadDeviceParameterTable } from '@/catalogue/loader'
import { siteForTest } from '../siteForTest'
import { largeSite } from '../sites/largeSite'
import { bareRackSite, oneUnitSite } from '../sites/smallSites'
import { stillSupermarket, supermarket } from '../sites/supermarket'
import type { RunningUnit } from '../startSite'
import { ask, recordsAt, textsAt } from '../testClient'
import { element } from '../wire/xml'

/**
 * The index matters to read_misc, where 1 selects the meters.
 */
async function devicesOf(unit: RunningUnit, action = 'read_devices', index = 0) {
  return recordsAt(await ask(unit, action, { index }), 'device')
}

test('refrigeration comes in the order and with the links that the tree is built from', async () => {
  const [unit] = (await siteForTest(bareRackSite())).units
  const rows = (await devicesOf(unit)).map(({ name, combo, arg1, arg2 }) => [
    name,
    combo,
    arg1,
    arg2,
  ])

  // The links can be read from the rows: a condenser repeats its rack's arg1, while suction groups
  // and cases carry it in arg2, which is 2 for Rack A. An undefined arg2 means that the attribute
  // is absent.
  expect(rows).toEqual([
    ['New rack', '27', '1', '0'],
    ['New condenser', '1', '1', undefined],
    ['Rack A', '27', '2', '0'],
    ['Condenser A', '1', '2', undefined],
    ['Suction MT', '2', '1', '2'],
    ['Dairy 1', '5', '1', '2'],
    ['Dairy 2', '5', '2', '2'],
    ['Fresh meat', '5', '3', '2'],
  ])
})

test('the large site has 1,000 devices, as its counters say, and 500 alarms', async () => {
  const { units } = await siteForTest(largeSite())
  const totals = { devices: 0, alarms: 0 }
  for (const unit of units) {
    const counters = (await ask(unit, 'read_units')).attributes
    // Pairs counters with the list they should add up to. The miscellaneous list answers to four
    // counters at once, so their sum is compared.
    const lists = [
      [['refrig'], await devicesOf(unit)],
      [['hvac'], await devicesOf(unit, 'read_hvac')],
      [['lights'], await devicesOf(unit, 'read_lighting')],
      [['meters'], await devicesOf(unit, 'read_misc', 1)],
      [['miscoi', 'miscro', 'miscsi', 'miscvo'], await devicesOf(unit, 'read_misc')],
    ] as const
    for (const [names, list] of lists) {
      expect(list).toHaveLength(names.reduce((sum, name) => sum + Number(counters[name]), 0))
      totals.devices += list.length
    }
    // Counts the unseen alarms alone, since the unit's summary lists acknowledged ones separately.
    totals.alarms += textsAt(await ask(unit, 'alarm_summary'), 'active', 'ref').length
  }
  expect(totals).toEqual({ devices: 1000, alarms: 500 })
})

test('a still site answers the same whenever asked, and its seed decides what', async () => {
  // Builds a fresh site at each call, so equal answers come from the seed and not from state left
  // over.
  const read = async (seed: number, wait = 0) => {
    const site = await siteForTest(stillSupermarket(seed))
    site.advanceClock(wait)
    return devicesOf(site.units[0])
  }
  const first = await read(1)

  // The second site is asked an hour later than the first and must still give the same rows.
  expect(await read(1, 3600_000)).toEqual(first)
  expect(await read(2)).not.toEqual(first)
  expect(first.filter(({ defrost }) => defrost === '1')).toEqual([])
})

test('on a live site a case drifts, and defrosts within six hours', async () => {
  const site = await siteForTest(supermarket())
  const readings = []
  // Eighteen steps of 20 minutes make six hours; the readings fall at 0, 20 and so on up to 340
  // minutes.
  for (let step = 0; step < 18; step += 1) {
    readings.push((await devicesOf(site.units[0])).find(({ name }) => name === 'Dairy 1'))
    site.advanceClock(20 * 60_000)
  }

  // A set of the values counts the distinct ones, so a case stuck at a single reading would fail.
  expect(new Set(readings.map((reading) => reading?.value)).size).toBeGreaterThan(3)
  expect(readings).toContainEqual(expect.objectContaining({ defrost: '1', status: 's14 Defrost' }))
})

test('the lights outside burn when those of the sales floor do not', async () => {
  const site = await siteForTest(stillSupermarket())
  const lights = await devicesOf(site.units[1], 'read_lighting')

  // The still site stands at an hour when the shop is lit, so the outside lights are off. Lights
  // not named here are ignored by the partial match.
  expect(Object.fromEntries(lights.map(({ name, value }) => [name, value]))).toMatchObject({
    Checkouts: 'On',
    Outside: 'Off',
    'Car park': 'Off',
  })
})

test.each(['Suction MT', 'Dairy 1'])('%s tells its suction temperature', async (deviceName) => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const device = (await devicesOf(unit)).find(({ name }) => name === deviceName)
  // The row's address is reused with bpidx set to 0, as the address lookup expects.
  const answer = await ask(unit, 'read_cs_device_value', { ...device, bpidx: 0 })

  // Asks for a negative temperature with one decimal and its unit, without fixing the number.
  expect(recordsAt(answer, 'devicevalue', 'compressors')[0]?.sctntemp).toMatch(/^-\d+\.\d °C$/)
})

test('every listed parameter can be read, and one that is not has an error of its own', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const { device_id, nodetype, node } =
    (await devicesOf(unit)).find(({ name }) => name === 'Dairy 1') ?? {}
  const listed = recordsAt(await ask(unit, 'read_parm_info', { device_id }), 'parms', 'parm')
  // A parameter is asked for by its tag if it has one, otherwise by cid and vid. The made-up tag
  // goes last, so its error must be the last in the answer.
  const items = [...listed, { tag: 'unknown' }].map(({ tag, cid, vid }) =>
    element('val', { nodetype, node, ...(tag ? { tag } : { cid, vid }) }),
  )
  const answer = await ask(unit, 'read_val', {}, items)

  const values = recordsAt(answer, 'val')
  // One bad item must not spoil the rest: the listed parameters come back without an error and the
  // unknown tag alone with 69.
  expect(values.map(({ error }) => error)).toEqual([...listed.map(() => undefined), '69'])
  expect(values[0]).toMatchObject({ tag: 'casetemp1', name: 'u17 Ther air', parval: '9.1' })
  expect(textsAt(answer, 'val')).toEqual(expect.arrayContaining(['9.1 °C', '2.0 °C', 'On']))
})

test('a controller that is in the catalogue offers all its rows, live or at their default', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const { device_id, nodetype, node } =
    (await devicesOf(unit)).find(({ name }) => name === 'Dairy 2') ?? {}
  // Loads the catalogue table directly, as an independent list of what the controller has to
  // offer.
  const rows = await loadDeviceParameterTable('./997Q0402_011x')

  const listed = recordsAt(await ask(unit, 'read_parm_info', { device_id }), 'parms', 'parm')
  const addresses = listed.map(({ cid, vid }) => `${cid}/${vid}`)
  // The unit may list further parameters beside the catalogue's rows, but the next check allows no
  // address twice.
  expect(addresses).toEqual(expect.arrayContaining(rows.map(({ cid, vid }) => `${cid}/${vid}`)))
  expect(new Set(addresses).size).toBe(addresses.length)

  const items = [1002, 1012].map((vid) => element('val', { nodetype, node, cid: 0, vid }))
  expect(recordsAt(await ask(unit, 'read_val', {}, items), 'val')).toMatchObject([
    { name: 'd03 Def Interval', parval: '8' },
    { name: '--- Defrost Relay', parval: '1' },
  ])
})

// Dairy 1 reads 9.1 °C and is over its limit, so its flag is on; Fresh meat is the counterexample.
test.each([
  ['Dairy 1', 'On'],
  ['Fresh meat', 'Off'],
])("a case's own high-temperature flag agrees with its reading: %s", async (caseName, flag) => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const { nodetype, node } = (await devicesOf(unit)).find(({ name }) => name === caseName) ?? {}
  const item = element('val', { nodetype, node, cid: 0, vid: 20007 })

  expect(textsAt(await ask(unit, 'read_val', {}, [item]), 'val')).toEqual([flag])
})
