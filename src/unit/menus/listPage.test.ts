import { expect, test, vi } from 'vitest'
import { menuSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { fetchDevicesByCombo } from '../devices/comboLists'
import { fetchDeviceConfigurationList, resolveDeviceListCombo } from './deviceSettings'
import { deviceContextOf, fetchConfigurationList, fetchConfigurationListItems } from './listPage'
import { fetchConfigurationMenu, readConfigurationMenu } from './menuItem'

const page = (content: string) => ({ reply: `<resp error="0">${content}</resp>` })
const rows = (...attributes: string[]) =>
  `<items>${attributes.map((text) => `<l ${text}/>`).join('')}</items>`

test('tabs are named after the table that the entry opens, sub-tabs after their own', async () => {
  const { url, user, annexUnit } = await logInToSite(menuSite())
  const idsOf = (items: { id: string }[]) => items.map(({ id }) => id)

  const root = await readConfigurationMenu([url, annexUnit, '', '20091', user])
  expect(root).toContainEqual(expect.objectContaining({ id: '20091-2', label: 'System' }))
  const system = await fetchConfigurationList([url, annexUnit, '20091-2', user])
  expect(idsOf(system.tabs)).toEqual(['20085-0', '20085-1'])
  const [detector] = await fetchDevicesByCombo([url, annexUnit, '13', undefined, user])
  const context = deviceContextOf(detector)
  const leak = await fetchConfigurationList([
    url,
    annexUnit,
    '20067-1',
    user,
    undefined,
    false,
    context,
  ])
  expect(idsOf(leak.subtabs)).toEqual(['20066-0', '20066-1'])
})

test('single, missing and decorated fields all come as lists of plain records', async () => {
  const { main, url, user, mainUnit } = await logInToSite(menuSite())
  const context = { arg1: '4', arg2: '5', arg3: '6', online: 0 }
  const read = () =>
    fetchConfigurationList([url, mainUnit, '20083-3', user, new Map(), true, context])

  main.trouble(page(''))
  const none = { tabs: [], subtabs: [], list: [], groupnames: [], subgroupnames: [] }
  expect(await read()).toEqual({ ...none, multipage: '0' })

  main.trouble(
    page(`<multipage a="1">2</multipage>
      <groupnames><groupname a="1">Day</groupname></groupnames>
      <subgroupnames><groupname/><groupname>Second</groupname></subgroupnames>
      <items><l arg1="9"><name a="1">Fans</name><listdata>On</listdata></l></items>`),
  )
  // The condenser list is asked, and so written, without the device's first two arguments.
  const row = { name: 'Fans', listdata: [{ _: 'On' }], arg1: '0', arg2: '0', arg3: '6', online: 0 }
  expect(await read()).toEqual({
    ...none,
    list: [row],
    multipage: '2',
    groupnames: ['Day'],
    subgroupnames: ['', 'Second'],
  })
  expect(commandsOf(main).at(-1)).toMatch(/ arg1=0 arg2=0 arg3=6 quillary.* session_update=no$/)
})

test("a row's options are its own, else its kind of device, else those of the page", async () => {
  const { main, url, user, mainUnit } = await logInToSite(menuSite())
  const list = page(`<listgroup><listdata datavalue="1">Page</listdata></listgroup>
    <items><l devicetype="2"><listdata>Own</listdata></l></items>`)
  const others = [1, 1, 0, 249, 250, ''].map((type) => `<l devicetype="${type}"/>`).join('')
  main.trouble(
    { reply: list.reply.replace('</items>', `${others}</items>`) },
    { action: 'read_list', times: 2 },
  )
  const cache = new Map()
  const read = async () => (await fetchConfigurationList([url, mainUnit, '1-0', user, cache])).list

  const model = expect.stringContaining('RZ-')
  const expected = ['Own', model, model, undefined, undefined, 'Page', 'Page']
  for (const items of [await read(), await read()]) {
    expect(items.map(({ listdata }) => listdata?.at(-1)?._)).toEqual(expected)
  }
  const actions = main.log.map(({ action }) => action)
  expect(actions).toEqual(['read_list', 'read_device_type_evap', 'read_list'])
})

test('type 11 on unit 2 does not take the place of type 1 on unit 12', async () => {
  const { main, url, user, mainUnit } = await logInToSite(menuSite())
  const cache = new Map()
  const optionsOf = async (type: number, unit_addr: string) => {
    main.trouble(page(rows(`devicetype="${type}"`)))
    const unit = { ...mainUnit, unit_addr }
    return (await fetchConfigurationList([url, unit, '1-0', user, cache])).list[0]?.listdata
  }
  expect(await optionsOf(11, '2')).toEqual([])
  expect(await optionsOf(1, '12')).not.toEqual([])
})

test('what each read makes of a failure', async () => {
  const { main, url, user, mainUnit } = await logInToSite(menuSite())
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const key = [url, mainUnit, '20059-0', user] as const
  const before = await fetchConfigurationList(key)

  main.trouble('http-500', { action: 'read_device_type_evap' })
  await expect(fetchConfigurationList(key)).rejects.toThrow()

  main.trouble('http-500', { times: Number.POSITIVE_INFINITY })
  expect(await fetchConfigurationListItems(key, before)).toBe(before.list)
  expect(await fetchConfigurationMenu([url, mainUnit, '', '20091', user])).toEqual([])
  expect(await resolveDeviceListCombo([url, mainUnit, {}, user], undefined, '7')).toBe('7')
})

test("the login unit is told of a device's settings tab, and another unit's need not wait", async () => {
  const { main, annex, url, user, mainUnit, annexUnit } = await logInToSite(menuSite())
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const device = { nodetype: '16', node: '3', bpidx: '3', arg1: '2', combo: '4', online: '1' }
  const read = (index: string, pathname: string) => {
    annex.trouble(page(rows('name="Name"')))
    const tab = { id: `20018-${index}`, index, combo: '5' }
    return fetchDeviceConfigurationList([url, annexUnit, device, user, tab, pathname, '1'])
  }

  await read('0', '/equipment/1/settings')
  await read('1', '/configuration')
  const release = main.hold({ action: 'set_dialogbox' })
  expect((await read('1', '/equipment/1/settings')).list).toMatchObject([{ online: 1 }])
  await expect
    .poll(() => commandsOf(main))
    .toEqual([
      'action=set_dialogbox version=C quillary_only=1 lang=eng set=0 value=1 nodetype=16 combo=4 ' +
        'arg1=2 arg2=0 arg3=0 bpidx=2 type=1',
    ])
  release()
  expect(commandsOf(annex)[2]).toContain(
    'index=1 useparent=0 isconfigure=0 bpidx=2 nodetype=16 node=3 group=1 subgroup=0 page=0 ' +
      'combo=5 configuretype=0 arg1=2 quillary_only',
  )

  main.trouble('http-500', { action: 'set_dialogbox' })
  main.trouble(page(rows('name="Name"')))
  const tab = { id: '20018-1', index: '1' }
  const ownPage = [url, mainUnit, device, user, tab, '/equipment/1/settings'] as const
  expect((await fetchDeviceConfigurationList(ownPage)).list).toHaveLength(1)
})
