import { expect, test } from 'vitest'
import { menuSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { fetchDevicesByCombo } from '../devices/comboLists'
import type { UnitRecord } from '../site/unitRecord'
import { toAuditTrailRow } from './auditTrail'
import { fetchDeviceStatusTabs } from './deviceStatus'
import { fetchAllPages, searchRows } from './listSearch'
import { fetchTargetList, identifyList, type ListChoice, toListTarget } from './listTarget'

const DEVICE = {
  nodetype: '16',
  node: '7',
  stype: '4',
  bpidx: '3',
  combo: '5',
  arg1: '1',
  arg2: '2',
  arg3: '3',
}
const tabWith = (combo?: string, configuretype?: string) => ({
  id: '',
  index: '',
  combo,
  configuretype,
})

test.each<[string, string, Partial<ListChoice>, Record<string, string | undefined>]>([
  [
    'no device',
    '',
    {},
    {
      bpidx: '0',
      node: undefined,
      combo: '0',
      configuretype: '0',
      old_cfgtype: '0',
      isconfigure: '0',
      session_update: 'no',
    },
  ],
  [
    'a device',
    '',
    { device: DEVICE, deviceGroup: '1', deviceSubgroup: '', page: '2' },
    { ...DEVICE, bpidx: '2', group: '1', subgroup: '0', page: '2' },
  ],
  [
    'a tab whose combo is "0"',
    '',
    { device: DEVICE, tab: tabWith('0', '4'), secondLevelMenuItems: tabWith('', '9') },
    { combo: '0', configuretype: '4', old_cfgtype: '9' },
  ],
  [
    'food groups',
    '',
    { device: DEVICE, tab: tabWith('37') },
    { nodetype: '255', arg1: '1', arg2: '2' },
  ],
  [
    'a WBX path',
    '/20091-9/20108-0',
    { tab: tabWith('2'), secondLevelMenuItems: tabWith('', '9') },
    { combo: '33', old_cfgtype: '29' },
  ],
])('the read of a list with %s', async (_, path, choice, sent) => {
  const { annex, annexUnit, url, user } = await logInToSite(menuSite())
  const target = toListTarget({ unit: annexUnit, menuId: '20085-0', page: '0', ...choice }, path)
  await fetchTargetList([url, user, new Map(), target])

  const [read] = annex.log
  expect(Object.keys(sent).map((name) => read?.attributes[name])).toEqual(Object.values(sent))
})

test("on a device's page the rows come from a read with the other combo, or else from the poll", async () => {
  const { main, mainUnit, url, user } = await logInToSite(menuSite())
  const target = {
    ...toListTarget({ unit: mainUnit, menuId: '20085-0', page: '0' }, ''),
    rowsCombo: '5',
  }
  const readNames = async () =>
    (await fetchTargetList([url, user, new Map(), target])).items.map(({ name }) => name)

  main.trouble(
    { reply: '<resp error="0"><items><l name="Own"/></items></resp>' },
    { attributes: { combo: '5' } },
  )
  expect(await readNames()).toEqual(['Own'])
  main.trouble('http-500', { attributes: { combo: '5' } })
  expect(await readNames()).toContain('Store name')
})

test('a list stays the same through what its device measures, and through nothing else', () => {
  const base = {
    unit: { unit_addr: '0' } as UnitRecord,
    menuId: '20059-0',
    page: '0',
    device: DEVICE,
    tab: tabWith('37'),
  }
  const idOf = (change: Partial<ListChoice>, foodGroup?: string) =>
    identifyList(toListTarget({ ...base, ...change }, '', foodGroup))

  expect(idOf({ device: { ...DEVICE, name: 'Renamed', value: '3 bar', online: '0' } })).toBe(
    idOf({}),
  )
  const others = [
    idOf({}),
    idOf({}, '2'),
    idOf({ unit: { unit_addr: '1' } as UnitRecord }),
    idOf({ menuId: '20059-1' }),
    idOf({ device: { ...DEVICE, arg2: '1' } }),
    idOf({ device: { ...DEVICE, comboindex: 1 } }),
    idOf({ deviceGroup: '1' }),
    idOf({ deviceSubgroup: '1' }),
    idOf({ page: '1' }),
  ]
  expect(new Set(others).size).toBe(others.length)
})

test("a device's tabs are asked of its own unit", async () => {
  const { annex, annexUnit, url, user } = await logInToSite(menuSite())
  const [device = {}] = await fetchDevicesByCombo([url, annexUnit, '16', undefined, user])
  const tabs = await fetchDeviceStatusTabs([url, annexUnit, device, user])

  expect(tabs.map(({ id, label }) => `${id} ${label}`)).toEqual([
    '20018-0 Status',
    '20018-1 Settings',
    '20018-2 Service',
  ])
  expect(commandsOf(annex).at(-1)).toMatch(
    /^lang=eng action=read_status .*bpidx=0 node=\d+ nodetype=1 .*mod=\d+ point=\d+/,
  )
})

test.each([
  ['20001-1', 'dairy', ['0:Dairy 1', '0: Dairy rate', '1:Dairy 2', '1: Rate']],
  ['20001-1', 'rate', []],
  ['20001-3', 'dairy', ['1:Dairy 2', '1: Rate']],
  ['20001-3', '', ['0:A', '0:B', '0:C', '0:Dairy 1', '0: Dairy rate', '1:Dairy 2', '1: Rate']],
])('a search of %s for "%s"', (menuId, text, found) => {
  const pages = [
    ['Dairy 1', ' Dairy rate'],
    ['Dairy 2', ' Rate'],
  ].map((names, page) => ({
    unit: {} as UnitRecord,
    menuId,
    page: String(page),
    items: [...'ABC', ...names].map((name, li) => ({
      name,
      li: String(li),
      devicetype: name === 'Dairy 2' ? '250' : undefined,
    })),
  }))
  expect(searchRows(pages, text).map(({ list, item }) => `${list.page}:${item.name}`)).toEqual(
    found,
  )
})

test('a search says that a page is missing, and passes a lost session on', async () => {
  const { main, mainUnit, url, user } = await logInToSite(menuSite())
  const target = toListTarget({ unit: mainUnit, menuId: '20001-1', page: '2' }, '')
  const search = () => fetchAllPages([url, user, new Map(), target], 3)

  main.trouble('http-500', { attributes: { page: '1' } })
  expect(await search()).toMatchObject({
    isIncomplete: true,
    pages: [{ page: '0' }, { page: '2' }],
  })
  main.trouble({ reply: '<resp error="100"/>' }, { attributes: { page: '1' } })
  await expect(search()).rejects.toMatchObject({ code: 100 })
})

test.each([
  ['17   05/03/24  11:55   Supervisor', ['17', '05/03/24 11:55', 'Supervisor']],
  ['  7   05/03/24', ['7', '05/03/24', '']],
  [undefined, ['', '', '']],
])('the audit trail line "%s"', (name, columns) => {
  const { eventId, eventTime, eventRole } = toAuditTrailRow({ name })
  expect([eventId, eventTime, eventRole]).toEqual(columns)
})
