import { describe, expect, test } from 'vitest'
import {
  ConfigurationEditType as Edit,
  getConfigurationEditType,
  isTabEditable,
  isTextOnlyItem,
} from './editTypes'
import { isCurrentUserPasswordItem, isListItemAuthorized, isUserLoginItem } from './itemAccess'
import { getAuditAttributes, type ItemChange, updateListPageItem } from './itemChanges'
import { type ConfigurationItem, toConfigurationItem } from './listItem'
import { getListRefreshInterval, isDeviceNameItem, isHomeScreenItem } from './listRules'
import { findNetworkPointRow, groupNetworkPointRows } from './networkPoints'

test('a row has plain texts, however its fields were written', () => {
  const item = toConfigurationItem({
    name: { lang: 'en', _: 'Rights' },
    value: ['', '3 of 8'],
    listdata: { listname: 'Alarms', subitem: ['Clear', { index: '10', _: 'Mute' }] },
  })
  expect(item).toEqual({
    name: 'Rights',
    value: '3 of 8',
    listdata: [{ listname: 'Alarms', subitem: [{ _: 'Clear' }, { index: '10', _: 'Mute' }] }],
  })
})

describe('the editor of a row', () => {
  const VALUE = { eda: '1', ef: '0', type: '0' }

  test.for<[Edit, ConfigurationItem]>([
    [Edit.Toggle, { eda: '0', ef: '100200', toggle: '1' }],
    [Edit.Action, { eda: '0', ef: '100200', toggle: '0', token: '4|' }],
    [Edit.Action, { eda: '0' }],
    [Edit.Num, { ef: '100200', token: '6|' }],
    [Edit.ModalSubView, { ...VALUE, lta: '20081', token: '4|', s_t: '100' }],
    [Edit.Permissions, { ...VALUE, lta: '0', token: '4|', s_t: '100' }],
    [Edit.Select, { ...VALUE, ef: '7', lta: '20081', token: '5|{Case}' }],
    [Edit.Text, { ...VALUE, token: '0|{Name}' }],
    [Edit.None, { ...VALUE, eda: '0', token: '0|{Name}' }],
    [Edit.None, { ...VALUE, type: '1', token: '0|{Name}' }],
    [Edit.None, { ...VALUE, token: '9|' }],
    [Edit.Time, { ...VALUE, type: '256', token: '9|' }],
    [Edit.Time, { ...VALUE, type: '256', token: '10|' }],
    [Edit.DateTime, { ...VALUE, token: '13|' }],
    [Edit.FloatNum, { ...VALUE, token: '7|', pnum: '1263' }],
    [Edit.Address, { ...VALUE, token: '8|{Bd_Pt}', pnum: '4333' }],
    [Edit.CheckList, { ...VALUE, token: '11|' }],
    [Edit.None, { ...VALUE, token: '99|' }],
    [Edit.None, { ...VALUE }],
  ])('is %s for %o', ([editType, item]) => {
    expect(getConfigurationEditType(item)).toBe(editType)
  })

  test('is a special one only in its own place', () => {
    const action = { eda: '0', ef: '5' }
    expect([
      getConfigurationEditType({ ...action, pnum: '1263' }, false, '20059-0'),
      getConfigurationEditType({ ...action, pnum: '1263' }, true, '20059-3'),
      getConfigurationEditType({ ...action, pnum: '4333' }, true),
    ]).toEqual([Edit.StagingPatternStep, Edit.Action, Edit.Browse])
  })

  test('is missing on a status tab that does not allow it', () => {
    const tabs = [{ id: '20018-0' }, { id: '20022-0', editable: '1' }, { id: '20018-1' }, undefined]
    expect(tabs.map(isTabEditable)).toEqual([false, true, true, true])
  })

  test('is missing on a heading; in the overrides, a heading is the row with a value', () => {
    const showsLabelOnly = (menuId: string) =>
      ['', 'On'].map((value) => isTextOnlyItem({ eda: '0', ef: '0', value }, menuId))
    expect(showsLabelOnly('20085-0')).toEqual([true, false])
    expect(showsLabelOnly('20092-1')).toEqual([false, true])
  })
})

test.for([
  { tab: '0', item: '0', user: '0', writeAccess: false, may: true },
  { tab: '0', item: '2147483712', user: '64', writeAccess: true, may: true },
  { tab: '0', item: '64', user: '64', writeAccess: false, may: false },
  { tab: '0', item: '64', user: '256', writeAccess: true, may: false },
  { tab: '256', item: '64', user: '256', writeAccess: true, may: true },
  { tab: '256', item: '0', user: '64', writeAccess: true, may: false },
  { tab: '0', item: undefined, user: '16777215', writeAccess: true, may: false },
  { tab: undefined, item: '0', user: '16777215', writeAccess: true, may: false },
  { tab: undefined, item: '64', user: '64', writeAccess: true, may: true },
])('masks: tab $tab, row $item, user $user, write access $writeAccess: $may', (masks) => {
  const [tab, item, user] = [masks.tab, masks.item, masks.user].map((authtype) => ({ authtype }))
  expect(isListItemAuthorized(tab, item, user, masks.writeAccess)).toBe(masks.may)
})

describe('the rows of users', () => {
  const list = [
    { li: '0', token: '0|{Mail_Password}' },
    { li: '1', value: ' Anna ' },
    { li: '2', pnum: '4902' },
    { li: '3', value: 'Ben' },
    { li: '4', pnum: '4902' },
    { li: '5', value: 'Anna' },
    { li: '6', token: '0|{Phone}' },
  ]

  test('the own password is the one below the own name', () => {
    const user = { user: 'Anna', password: 'secret' }
    const own = list.filter((item) => isCurrentUserPasswordItem({ ...item }, list, '***', user))
    expect(own).toEqual([list[2]])
  })

  test("a free row is nobody's, also where the cloud proxy keeps the user's name to itself", () => {
    const free = [
      { li: '1', value: '' },
      { li: '2', pnum: '4902' },
    ]
    const user = { user: '', password: '' }
    expect(free.filter((item) => isCurrentUserPasswordItem(item, free, '***', user))).toEqual([])
  })

  test('users log in by the passwords and the names above them', () => {
    const own = list.filter((item) => isUserLoginItem({ ...item }, list))
    expect(own).toEqual(list.slice(1, 5))
  })
})

test.for([
  ['A0 B1 C2', 2, 'Tab A B C'],
  ['A0 B1 C1 D1', 3, 'Tab A D'],
  ['A0 B1 C2 D1 E2', 4, 'Tab A B C D E'],
  ['A0 B1 C0', 2, 'Tab C'],
  ['A1 B2', 1, 'Tab A B'],
] as const)('the audit path in %s of row %i is %s', ([rows, index, path]) => {
  const list = rows.split(' ').map(([name, ind]) => ({ name, ind }))
  const steps = path.split(' ').map((text, at) => [`audit${at + 1}`, text])
  expect(Object.entries(getAuditAttributes(list, index, 'Tab'))).toEqual(steps)
})

test.for<[ConfigurationItem, ItemChange, ConfigurationItem]>([
  [{ value: 'Till 1' }, { valueProperty: 'value', tmpValue: '' }, { value: '' }],
  [
    { value: '-18.0 °C', fVal: '-18.0' },
    { valueProperty: 'fVal', tmpValue: '2.5' },
    { value: '2.5 °C', fVal: '2.5' },
  ],
  [
    { value: '1,200 m3/h', iVal: '1200' },
    { valueProperty: 'iVal', tmpValue: '900' },
    { value: '900 m3/h', iVal: '900' },
  ],
  [
    { value: '2 min', iti: '0', listdata: [{ _: '1 h', datavalue: '', iti: '1' }] },
    { valueProperty: 'iti', tmpValue: '1' },
    { value: '1 h', iti: '1' },
  ],
  [{ value: '12' }, { ival: '0' }, { value: '12' }],
])('an accepted change shows in its row alone: %o', ([fields, change, expected]) => {
  const row = { ...fields, li: '1', pnum: '7' }
  const namesake = { ...row, pnum: '8' }
  const [first, second] = updateListPageItem([namesake, row], { ...row }, change)
  expect(first).toBe(namesake)
  expect(second).toMatchObject(expected)
})

test.for([
  ['/equipment/7/20091-1', false, 60_000],
  ['/configuration/20091-10', false, 2500],
  ['/info/20105-1', true, 0],
  ['/configuration/20091-6/20079-1/20071-1', true, 0],
  ['/configuration/20091-6/20079-1/20071-0', true, 2500],
  ['/equipment/7/settings', true, 2500],
  ['/equipment/7/settings', false, 5000],
] as const)('%s (newer unit: %s) is read every %i ms', ([path, isNewer, interval]) => {
  expect(getListRefreshInterval(path, isNewer)).toBe(interval)
})

test.for([
  ['20081-0', '0|{Name}', true],
  ['20085-0', '0|{Name}', false],
  ['20067-1', '4|{Enable}', true],
  ['20066-1', '4|{Enable}', false],
] as const)('on %s, %s changes the device selector: %s', ([menuId, token, changes]) => {
  expect(isDeviceNameItem(menuId, { token })).toBe(changes)
})

test('the home screen is known by its place only where no row has its token', () => {
  const [tenth, named] = [{ li: '9' }, { li: '4', token: '4|{Home_Screen}' }]
  expect([
    isHomeScreenItem('20085-0', named, [named, tenth]),
    isHomeScreenItem('20085-0', tenth, [named, tenth]),
    isHomeScreenItem('20085-0', tenth, [tenth]),
    isHomeScreenItem('20085-2', tenth, [tenth]),
  ]).toEqual([true, false, true, false])
})

test('the rows of a point are those between its name and the next name', () => {
  const items = ['4717', '1', '4553', '4703', '4565', '4657', '4718'].map((pnum, li) => ({
    pnum,
    li: String(li),
    value: `value ${li}`,
  }))
  const points = groupNetworkPointRows(items)
  expect(points).toEqual([
    { addressLine: items[0] },
    { ...items[2], name: 'value 2', addressLine: items[3], optionsLine: items[4] },
    { ...items[5], name: 'value 5' },
  ])
  expect(findNetworkPointRow(points, { li: '3' })).toBe(points[1])
  expect(findNetworkPointRow(points, {})).toBeUndefined()
})
