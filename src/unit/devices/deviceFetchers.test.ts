/*
 * Logs in to simulated sites, takes one device out of its grouped tree and reads it again through
 * its fetcher. Most tests go through `findDevice`, which returns the site together with a ready
 * fetcher key, then alter the simulated units and fetch once more. Since the key is built before
 * the alteration, it holds the old record, and a changed result can be told from a mere echo of
 * the key. The last tests follow the reads of a status tab, for a meter and for a rack tile.
 */
import { expect, test } from 'vitest'
import { flattenItems } from '@/lib/trees'
import type { SiteRecord } from '../../../simulator/records'
import { oneUnitSite, twoUnitSite } from '../../../simulator/sites/smallSites'
import { stillSupermarket } from '../../../simulator/sites/supermarket'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import {
  type DeviceFetcher,
  type DeviceFetcherKey,
  fetchCondenser,
  fetchDeviceValue,
  fetchHvac,
  fetchLights,
  fetchMeter,
  fetchMisc,
  fetchRack,
  fetchRackDevice,
  fetchSuction,
} from './deviceFetchers'
import { fetchDevicesByType } from './deviceLists'
import { groupDevicesByType } from './deviceTrees'
import type { DeviceTypeName } from './deviceTypes'
import { fetchRackDeviceStatusList } from './rackDeviceStatus'

/**
 * The search runs over the flattened tree, so a device nested under a rack or zone is found by
 * name like a root.
 */
async function findDevice(record: SiteRecord, kind: DeviceTypeName, name: string) {
  const site = await logInToSite(record)
  const { url, user, units } = site
  const tree = groupDevicesByType(kind, await fetchDevicesByType([url, kind, user, units]))
  const device = flattenItems(tree).find((node) => node.name === name)
  if (!device) throw new Error(`The site has no ${name}`)
  // The list read above is dropped from the log, so that a test counts just the commands of its
  // fetcher.
  site.main.log.length = 0
  // The closing `true` makes each fetch with this key a poll.
  const key: DeviceFetcherKey = ['label', device.id, url, device, user, units, true]
  return { ...site, device, key }
}

/**
 * A reply that succeeds but lists nothing. It leads to the not-found paths, where a failed request
 * would reject earlier with another error.
 */
const EMPTY_REPLY = { reply: '<resp error="0"/>' }

// The refrigeration rows expect the rack message instead of the text given to their fetcher: with
// an empty tree not even the parent rack is found, and `pickDevice` then reports that. Cheese is
// read by `fetchDeviceValue`, which builds no tree and has one message.
test.each<[DeviceTypeName, string, DeviceFetcher, string]>([
  ['refrig', 'Condenser B', fetchCondenser, 'No rack device found'],
  ['refrig', 'Suction C LT', fetchSuction, 'No rack device found'],
  ['refrig', 'Tap water', fetchRackDevice, 'No rack device found'],
  ['refrig', 'Cheese', fetchDeviceValue, 'No device found'],
  ['hvac', 'Offices', fetchHvac, 'No hvac found'],
  ['lights', 'Outside', fetchLights, 'No lights found'],
  ['lights', 'Car park', fetchLights, 'No lights found'],
  ['misc', 'Rail heat', fetchMisc, 'No misc found'],
  ['meter', 'HVAC panel', fetchMeter, 'No meter found'],
])('of the kind %s, %s is read anew until it is gone', async (kind, name, fetcher, failure) => {
  const { main, annex, device, key } = await findDevice(stillSupermarket(), kind, name)
  // The unit that holds the device has to be the one altered; host 0 is the main unit.
  const unit = device.host === '0' ? main : annex

  unit.device(name).offline = true
  expect(await fetcher(key)).toMatchObject({ id: device.id, name, online: '0' })

  unit.trouble(EMPTY_REPLY)
  await expect(fetcher(key)).rejects.toThrow(failure)
})

test('a rack brings its members, and none once it is gone', async () => {
  const { main, key } = await findDevice(oneUnitSite(), 'refrig', 'Rack A')
  const { devices = [] } = await fetchRack(key)
  expect(devices.map(({ name }) => name)).toEqual(['Condenser A', 'Suction MT'])

  // With an empty tree, `fetchRack` falls back to the device in the key and gives it an empty
  // member list, where the other tree fetchers throw.
  main.trouble(EMPTY_REPLY)
  expect((await fetchRack(key)).devices).toEqual([])
})

test('a suction group takes no other group for its condenser', async () => {
  const { main, key } = await findDevice(oneUnitSite(), 'refrig', 'Suction MT')
  expect((await fetchSuction(key)).condenser).toMatchObject({ name: 'Condenser A' })

  main.device('Condenser A').fields = { condenser: '9' }
  expect((await fetchSuction(key)).condenser).toBeNull()
})

// Type 1 looks among the sensors and type 2 among the inputs. Type 0 has no entry in
// `LIQUID_INPUT_KINDS`, so nothing more is read and the group keeps the `liquid` it came with, the
// text 1.
test.each([
  ['1', { name: 'Receiver level' }],
  ['2', { name: 'Level switch' }],
  ['0', '1'],
])('with rec_type %s the liquid is %o, from the pack’s own unit', async (rec_type, liquid) => {
  // The main unit has a sensor and an input of its own under other names, so a lookup on the wrong
  // unit would show in the result.
  const site = twoUnitSite(
    {},
    { sensors: [{ name: 'Receiver level' }], inputs: [{ name: 'Level switch' }] },
  )
  const { annex, key } = await findDevice(site, 'refrig', 'Suction LT')
  annex.device('Rack B').fields = { rec_type, rec_bpidx: '1' }
  expect(await fetchSuction(key)).toMatchObject({ liquid })
})

test.each<[string, DeviceTypeName, DeviceFetcher, string]>([
  ['a light on a site without zones', 'lights', fetchLights, 'type="LIGHTING" arg1="1" arg2="1"'],
  [
    'a suction group without a rack',
    'refrig',
    fetchSuction,
    'type="PACK" stype="3" combo="2" nodetype="255" arg1="1"',
  ],
])('%s is found', async (_, kind, fetcher, fields) => {
  const { main, url, user, units } = await logInToSite(oneUnitSite())
  const reply = `<resp error="0"><device host="0" name="Alone" ${fields}/></resp>`
  // The same reply has to serve the list read and then the fetcher's own reads, hence no limit on
  // its use.
  main.trouble({ reply }, { times: Infinity })
  // The lone device has no zone or rack above it, so it must appear as a root of the tree to be
  // picked here.
  const [device] = groupDevicesByType(kind, await fetchDevicesByType([url, kind, user, units]))
  if (!device) throw new Error('The tree is empty')
  expect(await fetcher(['label', device.id, url, device, user, units])).toMatchObject({
    name: 'Alone',
  })
})

test('a polled meter marks the reads of its status tab, too', async () => {
  const { main, key } = await findDevice(oneUnitSite(), 'meter', 'Main incomer')
  expect((await fetchMeter(key)).list).not.toEqual([])
  // Three commands make up one fetch: the meter list, the status tabs and the rows of the first
  // tab. Each must carry the poll mark, because one unmarked read among them would count as use of
  // the session.
  expect(main.log.map(({ action, attributes }) => [action, attributes.session_update])).toEqual([
    ['read_misc', 'no'],
    ['read_status', 'no'],
    ['read_list', 'no'],
  ])
})

test('a rack tile reads the first status tab on the device’s own unit', async () => {
  const { annex, annexUnit, url, user, device } = await findDevice(
    twoUnitSite(),
    'refrig',
    'Suction LT',
  )
  const read = () => fetchRackDeviceStatusList([device, annexUnit, url, user])

  const rows = await read()
  expect(rows.length).toBeGreaterThan(3)
  // The last command must have gone to the annex, where the device lives, and must ask for the tab
  // at index 0.
  expect(commandsOf(annex).at(-1)).toMatch(/action=read_list .*index=0 useparent=0 isconfigure=0/)

  annex.trouble({ bend: 'attributes' }, { times: 2 })
  expect(await read()).toEqual(rows)
  // An empty reply gives a tile without rows, not an error.
  annex.trouble(EMPTY_REPLY)
  expect(await read()).toEqual([])
})
