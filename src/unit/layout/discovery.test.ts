import { describe, expect, test } from 'vitest'
import type { XmlRecord } from '../wire/parseXml'
import { buildConfigureItems } from './configureItems'
import { buildDiscoveryTable, getRowsInUse } from './discovery'
import { findWithholdingLine, toGatewayRows } from './gateways'
import { buildHvacConfigureItems, buildHvacDiscoveryTable } from './hvacScan'

const t = (key: string) => key
const scanOf = (...d: XmlRecord[]) => buildDiscoveryTable({ devices: { d } }, t, true)
const rowsOf = (...d: XmlRecord[]) => scanOf(...d).discoveryTableData

describe('a refrigeration scan', () => {
  test.each<[XmlRecord, object]>([
    [
      {
        type: 'gen_circuit',
        name: 'UnKfg',
        mdl: 'X1',
        addr: '12',
        onln: '1',
        bus: '2',
        ip: '10.0.0.2',
      },
      { name: 'X1 12', status: 'green', deviceBus: 'IP 10.0.0.2', code: '-', model_idx: 0 },
    ],
    [
      { type: 'circuit', rk: '1', onln: '1', subcool: '0', is_monitor: '0', addr: '4' },
      { name: '-', model: 't511', model_idx: 2, address: '-', status: 'red' },
    ],
    [
      { type: 'circuit', rk: '1', subcool: '1' },
      { model: 't570', model_idx: 3 },
    ],
    [
      { type: 'circuit', rk: '1', subcool: '1', is_monitor: '1' },
      { model: 't127', model_idx: 4 },
    ],
    [
      { type: 'rack', rk: '1', num_sg: '2', max_sg: '0' },
      { model: 't511', num_sg: 2, max_sg: 5 },
    ],
    [
      { type: 'valve', rk: '1', bus: '9', cat2: '3', name: { _: 'Gas', id: '7' } },
      { type: 't484 valve', deviceBus: '-', multi: 1, name: 'Gas' },
    ],
  ])('%j', (device, row) => {
    expect(rowsOf(device)).toMatchObject([row])
  })

  test('may be empty', () => {
    expect(buildDiscoveryTable({ devices: '' }, t, true)).toMatchObject({
      discoveryTableData: [],
      caseTypes: [],
    })
  })

  test('marks an address in two packs, but not sections, groups or a missing address', () => {
    const scan = scanOf(
      { type: 'gen_pack', addr: '5', rk: '1', onln: '1' },
      { type: 'gen_pack', addr: '5', rk: '3', onln: '1', name: 'The same again' },
      { type: 'gen_suction', addr: '5', rk: '1', onln: '0' },
      { type: 'gen_suction', addr: '5', rk: '1', onln: '0' },
      { type: 'gen_circuit', addr: '5', rk: '2', onln: '0' },
      { type: 'gen_circuit', addr: '6', rk: '1', onln: '1' },
      { type: 'gen_circuit', addr: '6', rk: '1', onln: '1' },
      { type: 'gen_circuit', addr: '0', rk: '1', onln: '1' },
      { type: 'gen_circuit', addr: '0', rk: '2', onln: '1' },
    )
    expect(scan.discoveryTableData.map(({ status }) => status).join()).toBe(
      'orange,red,red,red orange,green,green,green,green',
    )
    expect(scan.discoveryDeviceStatusCnt).toEqual({
      statusGreenCnt: 4,
      statusOrangeCnt: 2,
      statusRedCnt: 1,
    })
  })

  test('puts new devices after the layout, and gives new packs the next numbers', () => {
    const rows = rowsOf(
      { type: 'pi', name: 'Gateway' },
      { type: 'gen_circuit', name: 'New case', rk: '0' },
      { type: 'gen_pack', name: 'New pack', addr: '7' },
      { type: 'gen_drive', name: 'New drive', addr: '8' },
      { type: 'racksuct', name: 'Of no rack' },
      { type: 'rack', name: 'Rack', rk: '3', sg: '4' },
      { type: 'circuit', name: 'Free', rk: '255', sg: '255' },
    )
    expect(rows.map(({ name, rk, sg }) => `${name} ${rk}/${sg}`)).toEqual([
      'Rack 3/4',
      'Free 255/255',
      'New pack 4/5',
      'New drive 5/6',
      'New case 0/0',
      'Gateway 0/0',
    ])
  })

  test("without offline devices, suction groups go with their pack, and the unit's I/O stays", () => {
    const rows = rowsOf(
      { type: 'gen_pack', name: 'On', addr: '5', rk: '1', onln: '1' },
      { type: 'gen_suction', name: 'On MT', addr: '5', rk: '1', onln: '0' },
      { type: 'gen_pack', name: 'Off', addr: '6', rk: '2', onln: '0' },
      { type: 'gen_suction', name: 'Off MT', addr: '6', rk: '2', onln: '1' },
      { type: 'gen_circuit', name: 'Off, and twice', addr: '6', rk: '1', onln: '0' },
      { type: 'rack', name: 'Rack', rk: '3', onln: '1' },
      { type: 'racksuct', name: 'Rack A', rk: '3', onln: '0' },
      { type: 'rack', name: 'Rack off', rk: '4', onln: '0' },
      { type: 'racksuct', name: 'Rack off A', rk: '4', onln: '1' },
      { type: 'circuit', name: 'Own I/O', rk: '1', onln: '1' },
      { type: 'circuit', name: 'Own I/O, off', rk: '1', onln: '0' },
      { type: 'gen_pack', name: 'Needed', addr: '7', rk: '5', onln: '0' },
      { type: 'gen_suction', name: 'Needed MT', addr: '7', rk: '5', onln: '0' },
      { type: 'gen_circuit', name: 'Running', addr: '8', rk: '5', onln: '1' },
    )
    const names = getRowsInUse(rows, false).map(({ name }) => name)
    const needed = ['Needed', 'Needed MT', 'Running']
    expect(names).toEqual(['On', 'On MT', 'Rack', 'Rack A', 'Own I/O', ...needed])
  })
})

test('a scan names the same in another order, and whoever is online', () => {
  const ice: XmlRecord = { type: 'gen_circuit', name: 'Ice', addr: '13', rk: '1', sg: '2' }
  const meat: XmlRecord = { type: 'gen_circuit', name: 'Meat', addr: '12', rk: '1', sg: '1' }
  const { contents } = scanOf(ice, meat)
  expect(scanOf({ ...meat, onln: '1' }, ice).contents).toBe(contents)
  for (const change of [{ name: 'Beef' }, { sg: '2' }, { addr: '14' }, { hvac_type: '1' }]) {
    expect(scanOf(ice, { ...meat, ...change }).contents).not.toBe(contents)
  }
})

describe('a refrigeration layout that is sent', () => {
  const rows = rowsOf(
    ...['Empty', 'Rack'].map((name) => ({ type: 'rack', name, rk: '9', ip: '0' })),
    ...['S1', 'S2'].map((name) => ({ type: 'racksuct', name, rk: '9', sg: '9' })),
    ...['C1', 'C2', 'C2b', 'Free'].map((name) => ({ type: 'gen_circuit', name, dim1: '5' })),
  )
  const node = (id: number, ...items: { id: number; items: never[] }[]) => ({
    id,
    items: items as never[],
  })

  test('is numbered by the tree alone, which leaves the rows as they are', () => {
    const before = structuredClone(rows)
    const tree = [node(1), node(2, node(3), node(4, node(5), node(6, node(7))))]
    const { suction, circuit } = buildConfigureItems(rows, tree, t)
    const lines = [...suction, ...circuit].map(({ tag, attributes: a = {} }) =>
      [tag, a.name, a.rk, a.sg, a.rel_sg, `${a.arg1}.${a.arg2}.${a.arg3}${a.ip}`].join(' '),
    )
    expect(lines).toEqual([
      'suction Empty 1 1 1 0.0.0',
      'suction Rack 2 2 1 0.0.0',
      'suction S1 2 2 1 2.0.0',
      'suction S2 2 3 2 3.0.0',
      'circuit C1 2 3 2 3.1.1',
      'circuit C2 2 3 2 3.2.1',
      'circuit C2b 2 3 2 3.2.2',
    ])
    expect(rows).toEqual(before)
  })

  test('never goes without a device of its tree', () => {
    expect(() => buildConfigureItems(rows, [node(1, node(99))], t)).toThrow()
  })
})

test('an HVAC scan, and what is sent of it', () => {
  const d: XmlRecord[] = [
    { type: 'hvac', name: 'Roof', hvac_type: '1', addr: '3', onln: '1', ah: '1' },
    { type: 'hvac', name: 'Hall', addr: '3', onln: '1', ah: '2' },
    { type: 'gen_hvac', name: 'NãoCf', mdl: 'XY', addr: '12', onln: '1', dim1: '4' },
    { type: 'gen_hvac', name: 'The same again', addr: '12', onln: '1' },
    { type: 'gen_hvac', name: 'Planned', addr: '0', onln: '0' },
    { type: 'gen_hvac', name: 'Planned too', addr: '0', onln: '0' },
  ]
  const scan = buildHvacDiscoveryTable({ devices: { d, max_naddr: '120' } }, t, true)
  expect(scan.deviceConstraintsData).toMatchObject({ max_naddr: '120', max_namelen: 5 })
  expect(scan.discoveryDeviceStatusCnt).toMatchObject({ statusGreenCnt: 1, statusRedCnt: 4 })

  const inUse = getRowsInUse(scan.discoveryTableData, false)
  expect(inUse).toEqual(scan.discoveryTableData.slice(0, 3))

  const rows = scan.discoveryTableData.map((row) => ({ ...row, listname: row.model }))
  const items = buildHvacConfigureItems(rows, { type: 22, modelList: [{ _: 'AHU' }, { _: 'RTU' }] })
  expect(items.map(({ attributes }) => attributes)).toMatchObject([
    { name: 'Roof', model: 'RTU', addr: '-', ah: 1, arg1: '0', index: 2, filename: '' },
    { name: 'Hall', model: 'AHU', index: 1 },
    { name: 'XY 12', addr: '12', arg1: '4', index: 0 },
    { name: 'Planned', addr: '0' },
    { name: 'Planned too', addr: '0' },
  ])
})

test('only lines that can be written are gateways, after the two for all of them', () => {
  const line = (name: string, ef = '7', pnum = '0') => ({ name, ef, pnum })
  const lines = [
    line('Found', '0'),
    line('Select all'),
    line('Clear all'),
    line('  '),
    line(' 5  GW-A 192.168.1.20 new'),
    line('Timeout', '7', '12'),
    line('6'),
  ]
  expect(toGatewayRows(lines)).toMatchObject({
    clearAll: { name: 'Clear all' },
    rows: [
      { address: '5', model: 'GW-A', ipAddress: '192.168.1.20' },
      { address: '6', model: '', ipAddress: '' },
    ],
  })
  expect(findWithholdingLine(lines)).toBeUndefined()
})
