import { expect, test } from 'vitest'
import { siteForTest } from '../../siteForTest'
import { largeSite } from '../../sites/largeSite'
import { emptySite, oneUnitSite } from '../../sites/smallSites'
import { stillSupermarket } from '../../sites/supermarket'
import { USERS } from '../../sites/users'
import type { RunningUnit } from '../../startSite'
import { ask, recordsAt, textsAt } from '../../testClient'
import { element, type Fields } from '../../wire/xml'

type Scanned = Record<string, string | undefined>

const CONFIGURING = 15_000
const SCANNING = 25_000

function sentAs({ mdl, dev, ver, dim1, dim2, dim3, name, type, rk, sg, ah, addr, index }: Scanned) {
  const model = { model: mdl, device: dev, version: ver, index: index ?? 0 }
  return { name, type, rk, sg, ah, addr: addr ?? '-', arg1: dim1, arg2: dim2, arg3: dim3, ...model }
}

function configure(unit: RunningUnit, rows: Scanned[], fields: Fields = {}) {
  const isCircuit = ({ type }: Scanned) => type?.endsWith('circuit')
  const group = (name: string, members: Scanned[]) =>
    element(
      name,
      {},
      members.map((row) => element(name, sentAs(row))),
    )
  return ask(unit, 'configure_devices', { total: rows.length, ...fields }, [
    group(
      'suction',
      rows.filter((row) => !isCircuit(row)),
    ),
    group('circuit', rows.filter(isCircuit)),
  ])
}

function configureHvac(unit: RunningUnit, rows: Scanned[]) {
  const sent = rows.map((row) => element('hvac', sentAs(row)))
  return ask(unit, 'configure_hvac_devices', { total: rows.length }, sent)
}

async function deviceNamed(unit: RunningUnit, name: string) {
  return recordsAt(await ask(unit, 'read_devices'), 'device').find((each) => each.name === name)
}

test.each([stillSupermarket, largeSite])('a round trip changes nothing: %#', async (record) => {
  const site = await siteForTest(record())
  for (const unit of site.units.slice(0, 2)) {
    const reads = [
      'read_refrig_cfg_scan',
      'read_hvac_cfg_scan',
      'read_devices',
      'read_hvac',
      'read_misc',
      'alarm_summary',
    ]
    const everything = () => Promise.all(reads.map((action) => ask(unit, action)))
    const before = await everything()
    expect(before.map(({ attributes }) => attributes.error)).toEqual(reads.map(() => '0'))

    expect((await configure(unit, unit.scan())).attributes.received).toBe('1')
    site.advanceClock(CONFIGURING)
    expect((await configureHvac(unit, unit.scan('hvac'))).attributes.received).toBe('1')
    site.advanceClock(CONFIGURING)
    expect(await everything()).toEqual(before)
  }
})

test('a rescan counts, verifies, and then shows what is new', async () => {
  const site = await siteForTest(stillSupermarket())
  const [unit] = site.units
  const statuses = []
  await ask(unit, 'start_network_scan')
  for (const step of [7000, 10_000, 8000]) {
    expect(unit.scan().every(({ cfg }) => cfg === '1')).toBe(true)
    site.advanceClock(step)
    statuses.push(Number((await ask(unit, 'network_scan_status')).attributes.scan_status))
  }
  expect(statuses).toEqual([expect.closeTo(120, -2), expect.closeTo(1050, -2), 255])

  const found = unit.scan().filter(({ name, rk }) => name === 'Uncfg' && rk === '0')
  const dairy = unit.scan().find(({ name }) => name === 'Dairy 1')
  expect(found.map(({ type, addr }) => `${type} ${addr}`)).toEqual([
    'gen_pack 100',
    'gen_circuit 101',
    'gen_circuit 102',
    `gen_circuit ${dairy?.addr}`,
    'pi 110',
  ])
})

test('controllers keep what is theirs through a new layout', async () => {
  const site = await siteForTest(stillSupermarket())
  const [unit] = site.units
  await ask(unit, 'start_network_scan')
  site.advanceClock(SCANNING)
  const scan = unit.scan()
  const row = (name: string, changes: Scanned = {}) => ({
    ...scan.find((each) => each.name === name || each.addr === name),
    ...changes,
  })
  const { node, value } = (await deviceNamed(unit, 'Frozen food 3')) ?? {}
  const receiver = await deviceNamed(unit, 'Receiver')

  const inNewPack = { rk: '1', sg: '1', dim2: '1', dim3: '1' }
  await configure(unit, [
    row('100', { name: 'New pack', rk: '1', sg: '1' }),
    { type: 'gen_suction', name: 'New MT', rk: '1', sg: '1' },
    row('Pack C', { rk: '2' }),
    row('Suction C MT', { name: 'Renamed MT', rk: '2', sg: '2' }),
    row('Frozen food 3', { ...inNewPack, name: 'Peas' }),
    row('101', { ...inNewPack, name: 'Beans', dim3: '2' }),
    {
      type: 'gen_circuit',
      name: 'By hand',
      addr: '90',
      mdl: 'RZ-CC25-010x',
      rk: '2',
      sg: '2',
      dim2: '1',
      dim3: '1',
    },
  ])
  expect(unit.scan()).toEqual(scan)
  site.advanceClock(CONFIGURING)

  expect(unit.scan().filter(({ cfg }) => cfg === '1')).toMatchObject([
    { type: 'gen_pack', name: 'New pack', addr: '100', num_sg: '1', onln: '1' },
    { type: 'gen_suction', name: 'New MT', addr: '100', mdl: 'RZ-PC55-012x' },
    { name: 'Peas', addr: node, dim2: '1', dim3: '1' },
    { name: 'Beans', addr: '101', dim2: '1', dim3: '2', onln: '1' },
    { type: 'rack', name: 'Pack C', rk: '2' },
    { type: 'racksuct', name: 'Renamed MT', sg: '2' },
    { name: 'By hand', addr: '90', dev: '990Q0404', onln: '0' },
  ])
  expect(unit.scan().find(({ addr }) => addr === row('Cheese').addr)).toMatchObject({
    name: 'Uncfg',
    cfg: '0',
    rk: '0',
  })
  expect(await deviceNamed(unit, 'Peas')).toMatchObject({ node, value, alarm: '1' })
  expect(await deviceNamed(unit, 'Receiver')).toMatchObject({ node: receiver?.node, arg1: '2' })
  expect(await deviceNamed(unit, 'Condenser A')).toBeUndefined()
  expect(
    unit.logged('Beans: u17 Ther air', { from: Date.now() - 3600_000, to: Date.now() }).samples,
  ).not.toEqual([])
})

test('a layout from nothing, with I/O circuits and two HVAC models of one name', async () => {
  const site = await siteForTest(emptySite({ durations: { configure: 0 } }))
  const [unit] = site.units
  const place = { rk: '1', sg: '1' }
  await configure(unit, [
    { type: 'nocomp', name: 'Pack', ...place },
    { type: 'nocomp_suction', name: 'Group', ...place },
    { type: 'circuit', name: 'Probe', index: '4', dim2: '1', dim3: '1', ...place },
  ])
  await configureHvac(unit, [
    { type: 'hvac', name: 'Roof', mdl: 'RTU', index: '2' },
    { type: 'gen_hvac', name: 'Shop', mdl: 'RZ-RT40-020x', index: '4', addr: '7' },
  ])
  expect(await deviceNamed(unit, 'Probe')).toMatchObject({ online: '1' })
  expect(unit.scan()).toMatchObject([
    { type: 'nocomp' },
    { type: 'nocomp_suction' },
    { type: 'circuit', cfg: '1', is_monitor: '1', subcool: '0' },
  ])
  expect(unit.scan('hvac')).toMatchObject([{ hvac_type: '1' }, { dev: '990Q0202', addr: '7' }])
})

test('what is refused, and a configuration that fails, leave the layout alone', async () => {
  const configurationFails = { error2: 3, error_msg: 'Node 5 does not answer' }
  const site = await siteForTest(oneUnitSite({ configurationFails }))
  const [unit] = site.units
  const scan = unit.scan()
  const errorOf = async (rows = scan.slice(0, 3), fields?: Fields) =>
    (await configure(unit, rows, fields)).attributes.error
  const { user, password } = USERS.manager

  expect(await errorOf(scan, { total: 1 })).toBe('3')
  expect(await errorOf(scan.filter(({ type }) => type !== 'racksuct'))).toBe('3')
  expect(await errorOf(scan, { user, password })).toBe('15')
  await ask(unit, 'start_network_scan')
  expect(await errorOf()).toBe('83')
  site.advanceClock(SCANNING)
  expect([await errorOf(), await errorOf()]).toEqual(['0', '82'])

  site.advanceClock(CONFIGURING)
  const status = await ask(unit, 'read_configure_status')
  const texts = ['error', 'error2', 'progress', 'error_msg'].flatMap((name) =>
    textsAt(status, name),
  )
  expect(texts).toEqual(['0', '3', '40', configurationFails.error_msg])
  expect(unit.scan()).toEqual(scan)
})

test('a scan table is found by name, and its gateways are ticked by their numbers', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const [tableaddress] = textsAt(
    await ask(unit, 'read_table', { table_name: 'wiz_scan', tableaddress: '' }),
    'tableaddress',
  )
  const list = { tableaddress, index: 2 }
  const page = await ask(unit, 'read_list', list)
  expect(recordsAt(page, 'tabs', 'items', 'tabitem')).toHaveLength(8)

  for (const place of [0, 3]) {
    const { ef, pnum, bnum } = recordsAt(page, 'items', 'l')[place] ?? {}
    const answer = await ask(unit, 'write_list', { ...list, enterfunc: ef, pnum, bnum })
    expect(answer.attributes.operation).toBe('Success')
  }
  const lines = recordsAt(await ask(unit, 'read_list', list), 'items', 'l')
  expect(lines.map(({ toggleVal }) => toggleVal)).toEqual([undefined, undefined, '1', '0', '1'])
})
