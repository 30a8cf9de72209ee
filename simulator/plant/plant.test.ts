/*
 * Starts a simulated supermarket for each test, asks its unit for the same lists and values that a
 * client would, and compares the replies with each other and with fixed texts. Tests that need a
 * special situation write it straight into a device's record before they ask. readPlant sends one
 * request and returns a lookup into that single reply, so changes to a record or to the clock show
 * only after it is called again.
 */
import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { stillSupermarket, supermarket } from '../sites/supermarket'
import type { RunningUnit } from '../startSite'
import { ask, recordsAt, textsAt } from '../testClient'
import { childrenNamed, element } from '../wire/xml'

/** Finds the devices of one reply by name. */
async function readPlant(unit: RunningUnit, action = 'read_devices') {
  const devices = childrenNamed(await ask(unit, action), 'device')
  return (name: string) => {
    // A name that is not in the reply gives an empty element instead of an exception, so the
    // mistake shows up in the caller's expectation.
    const device = devices.find(({ attributes }) => attributes.name === name) ?? element('none')
    const details = recordsAt(device, 'devicedetails', 'devicedetail')
    // Texts by tag. If a tag came twice, the last value would win and the key comparison below
    // would not notice.
    return { ...device, tags: Object.fromEntries(details.map(({ tag, value }) => [tag, value])) }
  }
}

test("a pack's members follow it, each on a node of its own, and it names its level sensor", async () => {
  const [unit] = (await siteForTest(stillSupermarket())).units
  // The pack and its ten members must be the last eleven devices of the reply; a device listed
  // after them would shift this window.
  const [pack, ...members] = recordsAt(await ask(unit, 'read_devices'), 'device').slice(-11)
  const level = (await readPlant(unit, 'read_points_si'))('Receiver level').attributes

  expect(pack).toMatchObject({ type: 'PACK', stype: '3', combo: '27', nodetype: '255', arg1: '3' })
  expect([pack?.rec_type, pack?.rec_bpidx, level.value]).toEqual(['1', level.bpidx, '46 %'])
  // join() turns a missing arg2 into an empty string, hence the trailing comma in the first five
  // rows. The pack's own arg1 of 3 comes back in every row, as arg1 in those five and as arg2 in
  // the rest.
  expect(members.map((m) => [m.type, m.stype, m.combo, m.arg1, m.arg2].join())).toEqual([
    'COND,21,1,3,',
    'HPCO,35,0,3,',
    'RECE,36,0,3,',
    'HEAR,37,0,3,',
    'HTWA,38,0,3,',
    'PACK,3,2,4,3',
    'EVAP,2,5,24,3',
    'EVAPIO,2,5,25,3',
    'PACK,3,2,5,3',
    'EVAP,2,5,26,3',
  ])
  expect(new Set(members.map(({ node }) => node)).size).toBe(members.length)
})

test.each([
  ['Suction A1 meat', 'to nightstatus reference running_cap pc po sd ss sctntemp sctn dsch cap'],
  ['Suction C LT', 'to nightstatus reference running_cap pc po sd ss'],
  ['Condenser A', 'tc running_cap reference sc3 pc'],
  ['Gas cooler', 'sgc pgc tc running_cap reference shp sc3 v3gc v3gc_OD vhp pc'],
  ['HP control', 'pgc pgc_reference shp vhp ejector_od sgc prec'],
  ['Receiver', 'prec trec reference reference_derived vrec running_cap sd vhp shp pgc'],
  ['Heat reclaim', 'shr8 enable reference consumer_demand shr2 shr3 shr4 v3hr pump_status sd'],
  ['Tap water', 'stw8 enable v3tw reference stw3 stw4 stw2 pump_status sd'],
])('%s has the details of its view, and a Status tab that fits a tile', async (name, wanted) => {
  const [unit] = (await siteForTest(stillSupermarket())).units
  const { attributes, tags } = (await readPlant(unit))(name)
  const { tableaddress } = (await ask(unit, 'read_status', attributes)).attributes
  // The table address comes from the read_status reply, so that request has to go first.
  const tab = await ask(unit, 'read_list', { ...attributes, tableaddress, index: 0 })
  // The first row of the tab is not a reading. It is dropped here and counted again below, so 3 to
  // 7 readings pass.
  const [, ...readings] = recordsAt(tab, 'items', 'l').map(({ value }) => value)

  expect(Object.keys(tags).sort()).toEqual(wanted.split(' ').sort())
  // readingAt gives NaN when a parameter's `from` names a member that is not there, so this
  // catches a wrong link between models. A signal that its source does not return reads 0 instead.
  expect(Object.values(tags).join()).not.toMatch(/NaN/)
  expect(readings.length + 1).toSatisfy((rows) => rows >= 4 && rows <= 8)
  // Each reading on the tab must be, to the letter, one of the detail texts, so both replies have
  // to format values alike.
  expect(Object.values(tags)).toEqual(expect.arrayContaining(readings))
})

test('a value that is changed at one member shows at all that share it', async () => {
  const [unit] = (await siteForTest(stillSupermarket())).units
  unit.device('HP control').value = 81
  unit.device('Suction C MT').value = 27
  const device = await readPlant(unit)

  const pressures = ['Gas cooler', 'HP control', 'Receiver'].map((name) => device(name).tags.pgc)
  expect(pressures).toEqual(['81.0 bar', '81.0 bar', '81.0 bar'])
  // `to` is worked out from the pinned pressure: for R744 at 27 bar, 1987 / (10.83 - ln 28) - 273
  // is about -8.0.
  expect(device('Suction C MT').tags).toMatchObject({ po: '27.0 bar', to: '-8.0 °C' })
  // The LT group discharges into the MT group's suction line, so its discharge pressure is the 27
  // bar set above.
  expect(recordsAt(device('Suction C LT'), 'compressors')[0]?.dsch).toBe('27.0 bar')
})

test('all day, the compressors that run make the capacity, and a failed machine stands', async () => {
  const site = await siteForTest(supermarket())
  for (let hour = 0; hour < 24; hour += 2) {
    const device = await readPlant(site.units[0])
    for (const group of ['Suction A1 meat', 'Suction B1 frozen'].map(device)) {
      const running = recordsAt(group, 'compressors', 'comp').filter(({ state }) => state === '1')
      const unloaders = recordsAt(group, 'compressors', 'comp', 'unld')
      // A running compressor counts as three ninths, less one for each unloader in state 0. Two
      // running with one such unloader make 5 ninths, or 55.6 %.
      const ninths = 3 * running.length - unloaders.filter(({ state }) => state === '0').length
      const surplus = (100 * ninths) / 9 - Number.parseFloat(group.tags.running_cap)
      // The machines may exceed the wanted capacity by up to one step of 11.1 %, hence the limit
      // of 12. The limit of -1 leaves room for running_cap being shown in whole percent.
      expect(surplus).toSatisfy((percent) => percent > -1 && percent < 12)
    }
    const compressors = recordsAt(device('Suction B1 frozen'), 'compressors', 'comp')
    expect(compressors[2]).toMatchObject({ online: '0', state: '0' })
    const fans = recordsAt(device('Condenser A'), 'fans', 'fan')
    expect(fans[2]).toMatchObject({ alarm: '1', state: '0' })
    site.advanceClock(2 * 3600_000)
  }
})

test('a broken sensor reads NaN with its unit wherever it shows, and no other does', async () => {
  const [unit] = (await siteForTest(stillSupermarket())).units
  unit.device('Receiver').readsNaN = 'prec'
  const { attributes, tags } = (await readPlant(unit))('Receiver')
  const { nodetype, node, value } = attributes
  const read = await ask(unit, 'read_val', {}, [element('val', { nodetype, node, tag: 'prec' })])

  // The list, the details and read_val must agree. The unit stays because formatValue adds the
  // symbol after the number, even when that is NaN.
  expect([value, tags.prec, ...textsAt(read, 'val')]).toEqual(['NaN bar', 'NaN bar', 'NaN bar'])
  // Trec is calculated from the pressure signal, which readsNaN leaves alone: it only blanks the
  // reading with that tag.
  expect(tags.trec).toBe('3.2 °C')
})
