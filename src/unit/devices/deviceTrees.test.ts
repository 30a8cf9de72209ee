/*
 * Checks how flat device records become the trees and ids that the screens work with. Small
 * builders make records for racks, condensers, suction groups and cases, and `outline` flattens a
 * resulting tree to one line of names, so that a whole grouping is compared as a string. The later
 * tests feed ids and raw records to the functions that look devices up or classify them. The
 * builders share a node counter that runs on through the file, so the expected values rest on
 * names, hosts and `arg` numbers and not on the counted nodes.
 */
import { describe, expect, test } from 'vitest'
import { findDeviceByPointId } from './dataPointIds'
import { buildDeviceId, buildDeviceKey } from './deviceIds'
import type { DeviceNode, DeviceRecord } from './deviceRecord'
import { groupDevicesByType } from './deviceTrees'
import { getDeviceTypesPresent } from './deviceTypes'
import { EquipmentGroupType, getEquipmentGroupType, resolveEquipmentRecord } from './equipment'

/**
 * Gives each built record a node of its own, so that two records with otherwise equal fields still
 * get different keys.
 */
let lastNode = 0
/**
 * `fields` is spread last, so a test can replace any default, the counted node included.
 */
const device = (name: string, fields: DeviceRecord): DeviceRecord => {
  return { host: '0', nodetype: '16', node: String(++lastNode), name, ...fields }
}
/**
 * `arg1` is the rack's own number. The members below name it again: in `arg2` for suction groups
 * and cases, in `arg1` for condensers.
 */
const rack = (arg1: string, fields?: DeviceRecord) =>
  device(`R${arg1}`, { type: 'RACK', stype: '4', combo: '27', arg1, arg2: '0', ...fields })
const condenser = (arg1: string, fields?: DeviceRecord) =>
  device(`C${arg1}`, { type: 'COND', stype: '21', combo: '1', arg1, condenser: '1', ...fields })
const suction = (name: string, arg2: string, fields?: DeviceRecord) =>
  device(name, { type: 'RACK', stype: '4', combo: '2', arg1: name, arg2, ...fields })
/**
 * Cases have the same `arg1` here, and `arg2` names just the rack. Nothing in the record tells
 * which suction group a case follows, so its place in the list has to.
 */
const evaporator = (name: string, arg2: string, fields?: DeviceRecord) =>
  device(name, { type: 'EVAP', stype: '2', combo: '5', arg1: '9', arg2, ...fields })

/** Such as "R1(C1 MT(a b))". */
function outline(nodes: DeviceNode[]): string {
  // A node with an empty `items` prints as its bare name, so a group without members looks the
  // same as a single device.
  return nodes
    .map(({ name, items }) => (items?.length ? `${name}(${outline(items)})` : name))
    .join(' ')
}

describe('the refrigeration tree', () => {
  const firstRack = [rack('1'), condenser('1'), suction('MT', '1'), evaporator('a', '1')]
  const lastRack = [
    rack('3'),
    suction('HT', '3'),
    evaporator('y', '3'),
    suction('XT', '3'),
    evaporator('z', '3'),
  ]
  // The copies keep their node and `arg` numbers, which leaves `host` as the sole difference
  // between the two units.
  const onUnit = (host: string) => firstRack.map((record) => ({ ...record, host }))

  // In the first row, "b" comes after MT and before LT and so joins MT, while "c" comes after LT.
  // Order within a rack therefore matters. The rack number matters too: "x" names rack 2, which
  // has no suction group, so it hangs on R2 itself and not on HT, the next group in the list.
  test.each<[string, DeviceRecord[], string]>([
    [
      'cases go to the group that they follow',
      [...firstRack, evaporator('b', '1'), suction('LT', '1'), evaporator('c', '1')],
      'R1(C1 MT(a b) LT(c))',
    ],
    ['two racks', [...firstRack, ...lastRack], 'R1(C1 MT(a)) R3(HT(y) XT(z))'],
    [
      'a rack without a suction group between others',
      [...firstRack, rack('2'), condenser('2'), ...lastRack],
      'R1(C1 MT(a)) R2(C2) R3(HT(y) XT(z))',
    ],
    [
      'the cases of such a rack do not go to the next group',
      [rack('2'), evaporator('x', '2'), ...lastRack],
      'R2(x) R3(HT(y) XT(z))',
    ],
    [
      'two units with the same numbers',
      [...onUnit('0'), ...onUnit('1')],
      'R1(C1 MT(a)) R1(C1 MT(a))',
    ],
    [
      'a pack is a root only where it is no controller',
      [
        rack('1', { type: 'PACK', stype: '3', nodetype: '255' }),
        suction('MT', '1', { type: 'PACK', stype: '3' }),
        evaporator('a', '1'),
        rack('2', { type: 'PACK', stype: '3' }),
      ],
      'R1(MT(a))',
    ],
    ['no devices', [], ''],
  ])('%s', (_, devices, tree) => {
    // The deep copy is taken before the call, so the last check also catches a change made inside
    // a nested field of the input.
    const before = structuredClone(devices)
    expect(outline(groupDevicesByType('refrig', devices))).toBe(tree)
    expect(devices).toEqual(before)
  })

  test('a suction group is resolved with its condenser, the liquid and its compressors', () => {
    // The condenser's fan is a single object here, as a reply with one fan may give it, and is
    // expected as a list of one. Its missing pump and louver are expected as empty lists, so a
    // reader of the condenser needs no check for absence.
    const devices = [
      rack('1', { rec_bpidx: '4' }),
      condenser('1', { fans: { fan: { state: '1' } } }),
      suction('MT', '1', { condenser: '1', compressors: { total: '3' } }),
      suction('LT', '1', { condenser: '0' }),
    ]
    const tree = groupDevicesByType('refrig', devices)
    // The keys are built from the raw records and yet find nodes in the tree. This holds only
    // while the tree takes its ids from `buildDeviceKey` too. The two skipped places are the rack
    // and the condenser.
    const [, , mediumTemp, lowTemp] = devices.map((record) =>
      resolveEquipmentRecord(buildDeviceKey(record), tree),
    )

    expect(mediumTemp).toMatchObject({
      liquid: '4',
      condenser: { name: 'C1', fans: { fan: [{ state: '1' }] }, pump: [], louver: [] },
      parameters: [{ tag: 'total', value: '3' }],
    })
    // LT has the condenser number "0", which stands for none and becomes null, although the rack
    // does have a condenser.
    expect(lowTemp?.condenser).toBeNull()
    expect(resolveEquipmentRecord(tree[0]?.id, tree)?.devices).toHaveLength(3)
    expect(resolveEquipmentRecord('unknown', tree)).toBeNull()
  })
})

test('lights go to the zone of their unit and number; without zones they stand alone', () => {
  // The zone and the WBX device share host "0" and number "1". Light "a" must appear once, under
  // the zone, and W stays empty. Light "b" has the right number on another unit, and "c" has
  // number "11", which must not pass for "1"; both are dropped because zones exist.
  const zone = device('Z', { type: 'ZONE', nodetype: '255', arg1: '1' })
  const wbx = device('W', { type: 'LIGHTING', combo: '33', arg1: '1' })
  const lights = [
    device('a', { type: 'LIGHTING', arg1: '1', arg2: '1' }),
    device('b', { type: 'LIGHTING', arg1: '1', arg2: '2', host: '1' }),
    device('c', { type: 'LIGHTING', arg1: '11' }),
  ]
  expect(outline(groupDevicesByType('lights', [zone, wbx, ...lights]))).toBe('Z(a) W')
  expect(groupDevicesByType('lights', lights).map(({ id }) => id)).toEqual([
    '0-1-1',
    '1-1-2',
    '0-11',
  ])
})

test('every miscellaneous device but a meter is in exactly one group', () => {
  // The heater and the probe both have `nodetype` "2", but the heater's type RO_RH puts it with
  // the relays. The leak sensor matches no I/O kind and falls to the last group. The meter is left
  // out of "misc" and shows up under "meter".
  const devices = [
    device('leak', { type: 'LEAK' }),
    device('probe', { type: 'MISC', nodetype: '2' }),
    device('meter', { type: 'METER', combo: '9' }),
    device('heater', { type: 'RO_RH', nodetype: '2' }),
  ]
  expect(outline(groupDevicesByType('misc', devices))).toBe(
    'Relays(heater) Sensors(probe) Other(leak)',
  )
  expect(outline(groupDevicesByType('meter', devices))).toBe('meter')
})

test('details become parameters, also when wrapped twice', () => {
  // The inner entry is a single object and not a list, and its `name` is not carried over to the
  // parameter.
  const devicedetails = {
    devicedetails: { devicedetail: { tag: 'Tc', name: 'Cond.', value: '31' } },
  }
  const [node] = groupDevicesByType('hvac', [{ devicedetails }])
  expect(node?.parameters).toEqual([{ tag: 'Tc', value: '31' }])
})

// The key runs host, nodetype, node, stype, bpidx, mod, point, with "0" for a missing stype or
// bpidx. The `arg` fields are added when `arg1` is there. Without `arg2`, `arg3` counts as "0" as
// well, so the third row ends in "5-0-0" and not in "5-0-7".
test.each<[DeviceRecord, string]>([
  [{}, '2-0-4-0-0-1-3'],
  [{ arg1: '5' }, '2-0-4-0-0-1-3-5-0-0'],
  [{ arg1: '5', arg3: '7' }, '2-0-4-0-0-1-3-5-0-0'],
  [{ arg2: '6' }, '2-0-4-0-0-1-3'],
  [{ stype: '2', bpidx: '8', arg1: '5', arg2: '6', arg3: '7' }, '2-0-4-2-8-1-3-5-6-7'],
])('the key of a device with %j is %s', (fields, key) => {
  expect(
    buildDeviceKey({ host: '2', nodetype: '0', node: '4', mod: '1', point: '3', ...fields }),
  ).toBe(key)
})

test('a rack is known by its own id where it has one', () => {
  const record = { host: '1', arg1: '2', arg2: '1', arg3: '0' }
  expect([record, { ...record, rack_id: '7' }].map(buildDeviceId)).toEqual(['1-2-1-0', '1-7'])
})

test('a data point finds the device at its address', () => {
  // The last two ids differ in their final two parts, mod and point, and the point id agrees with
  // "1-2" there. Its fifth part is "0" where the device has "6", so the index is not compared.
  // Null entries and entries without an id must be passed over, and an id as short as "1-2" finds
  // nothing, even where a device has that very id.
  const devices = [null, {}, { id: '1-2' }, { id: '1-2-3-0-5-1-1' }, { id: '1-2-3-0-6-1-2' }]
  expect(findDeviceByPointId('misc_1-2-3-0-0-1-2', devices)).toBe(devices[4])
  expect(findDeviceByPointId('misc_1-2', devices)).toBeUndefined()
})

// The two packs differ in `combo` alone, which tells a rack from a suction group. For the SI point
// the type outweighs `combo` "6", the code of the HVAC list.
test.each<[DeviceRecord & { deviceType?: string }, EquipmentGroupType]>([
  [{ type: 'PACK', stype: '3', combo: '27' }, EquipmentGroupType.RackPack],
  [{ type: 'PACK', stype: '3', combo: '2' }, EquipmentGroupType.Suction],
  [{ type: 'ZONE', deviceType: 'lights' }, EquipmentGroupType.LIGHTING],
  [{ type: 'ZONE', deviceType: 'hvac', combo: '6' }, EquipmentGroupType.HVAC],
  [{ type: 'SI', combo: '6' }, EquipmentGroupType.MISC],
  [{ type: 'METER' }, EquipmentGroupType.Default],
])('%j is equipment of the kind %s', (record, groupType) => {
  expect(getEquipmentGroupType(record)).toBe(groupType)
})

test('the kinds of a site come in their own order', () => {
  // A count of "0" and a text that is no number both mean that the kind is absent. The drive
  // counts towards "misc", and "refrig" comes first although the second unit has it.
  const units = [
    { unit_addr: '0', meters: '2', drives: '1', hvac: '0', lights: 'n/a' },
    { unit_addr: '1', refrig: '5' },
  ]
  expect(getDeviceTypesPresent(units)).toEqual(['refrig', 'meter', 'misc'])
})
