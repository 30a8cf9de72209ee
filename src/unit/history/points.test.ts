/*
 * Follows the list of logged points from the unit's reply through parsing, grouping and filtering
 * to the points of a query. The tests of parsing, the tree and the filter use one fixed reply and
 * need no unit. The others log in to a simulated site and spoil some of its replies, to check how
 * the list is put together from pages and when a read is tried again.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import { olderSupermarket, stillSupermarket } from '../../../simulator/sites/supermarket'
import { logInToSite } from '../../../testing/logInToSite'
import { XmlErrorCode } from '../wire/errorCodes'
import { fetchHistoryConfig, parseHistoryConfig } from './pointConfig'
import {
  assignNodeTypeNames,
  buildHistoryTreeItems,
  filterHistoryConfigs,
  groupHistoryConfigs,
} from './pointGroups'
import { toHistoryQueryPoints } from './pointSelection'

// One test fixes Date.now, and the others need the real clock back.
afterEach(() => void vi.restoreAllMocks())

/**
 * The three points fall into different groups: one goes by its device, one by a known node type
 * and one by a type without a label. The two named 'Door' differ only by their index.
 */
const REPLY = {
  ...{ total_points: '3', unit_addr: '0', current_secs: '1090' },
  ...{ timezone: '-500', daylightsavings: '1' },
  // biome-ignore format: a table reads best with one row to a line
  history_cfg: [
    { name: 'Disch  temp 1', hist_index: '7', nodetype: '16', node: '3', mod: '0', point: '5', bpidx: '1', devicename: 'Fruit & Veg' },
    { name: 'Door', hist_index: '8', nodetype: '0', node: '12', digital: '1' },
    { name: 'Door', hist_index: '9', nodetype: '77', digital: '2' },
  ],
}

test('a reply gives every point the difference of the clocks, and its sorting texts', () => {
  vi.spyOn(Date, 'now').mockReturnValue(1_000_000)
  // The unit's 1090 seconds are 1,090,000 ms, 90,000 ahead of the fixed clock. The zone of -500 is
  // five hours behind, and daylight saving makes it four.
  const clock = { msecsOffset255toPC: 90_000, msecsOffZone: -4 * 3_600_000 }
  expect(parseHistoryConfig(REPLY).cfgs).toMatchObject([
    { ...clock, sort: '14099', encodedNumberStr: '163051', digital: false },
    { ...clock, sort: '112', encodedNumberStr: '0', digital: true },
    { digital: false },
  ])
  // Without points or without the unit's time there is nothing to compare the clocks by, so the
  // difference must be 0 and not not-a-number.
  for (const lack of [{ total_points: '0' }, { current_secs: undefined }]) {
    expect(parseHistoryConfig({ ...REPLY, ...lack }).cfgs[0]?.msecsOffset255toPC).toBe(0)
  }
})

test('the tree groups by device or node type, and shows names as they are', () => {
  // The translation gives back its key, so the labels appear below as keys.
  const cfgs = assignNodeTypeNames(parseHistoryConfig(REPLY).cfgs, (key) => key)
  const groups = (filter: string, renameTo?: string) =>
    buildHistoryTreeItems(groupHistoryConfigs(filterHistoryConfigs(cfgs, filter), renameTo)).map(
      ({ id, title, items = [] }) => [id, title, ...items.map((point) => point.id)],
    )

  // Three groups are left, so 'Pack A' is not used.
  expect(groups('', 'Pack A')).toEqual([
    ['Fruit &amp; Veg', 'Fruit & Veg', '7_Disch  temp 1_HY'],
    ['t139', 't139', '8_Door_HY'],
    ['t144', 't144', '9_Door_HY'],
  ])
  expect(groups(' DISCH   Temp ', 'Pack A')).toEqual([['Pack A', 'Pack A', '7_Disch  temp 1_HY']])
  // The ids are given in reverse, but the places 0 and 1 follow the order of the configurations.
  expect(toHistoryQueryPoints(['9_Door_HY', '8_Door_HY'], cfgs, 'url')).toMatchObject([
    { id: '8_0HY', digital: 'true' },
    { id: '9_1HY', digital: 'false' },
  ])
})

test('an older unit hands over the same points in pages, and a lost page is asked again', async () => {
  const newer = await logInToSite(stillSupermarket())
  // The newer unit's list, read with a single command, is the measure for the paged one below.
  const whole = await fetchHistoryConfig(newer.url, newer.user, false)
  expect(newer.main.log).toHaveLength(1)

  const { main, url, user } = await logInToSite(olderSupermarket())
  // The page from point 100 comes back empty twice, so only the third try can get it.
  main.trouble('empty-body', { attributes: { start_point: 100 }, times: 2 })
  const { cfgs } = await fetchHistoryConfig(url, user, true)
  // Makes sure that the list is long enough to need the disturbed page.
  expect(cfgs.length).toBeGreaterThan(100)
  expect(cfgs.map(({ name }) => name)).toEqual(whole.cfgs.map(({ name }) => name))
})

test('a point that moves to the next page while the list is read is there once', async () => {
  const { main, url, user } = await logInToSite(olderSupermarket())
  const cfg = '<hist_index>7</hist_index><dtype>2</dtype><ptype>18</ptype><name>Door</name>'
  // The total of 101 calls for a second page, which then brings point 7 again.
  const reply = `<resp error="0" total_points="101"><history_cfg>${cfg}</history_cfg></resp>`
  main.trouble({ reply }, { action: 'read_history_cfg', times: 2 })
  expect((await fetchHistoryConfig(url, user, true)).cfgs).toMatchObject([{ histIdx: 7 }])
})

test.each(['hist_index', 'dtype', 'ptype'])('a list without %s is read again', async (field) => {
  const { main, url, user } = await logInToSite(oneUnitSite())
  main.trouble({ bend: 'missing', fields: [field] })
  const { cfgs } = await fetchHistoryConfig(url, user, false)
  expect(main.commands('read_history_cfg')).toHaveLength(2)
  expect(cfgs.at(-1)?.histIdx).toBeGreaterThan(0)
})

test('the third failure counts, and a lost session at once', async () => {
  const { main, url, user } = await logInToSite(olderSupermarket())
  main.trouble('http-500', { times: 3 })
  await expect(fetchHistoryConfig(url, user, true)).rejects.toThrow()
  // This error is set for one command only. A second try would get through, so the rejection shows
  // that none was made.
  main.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST })
  await expect(fetchHistoryConfig(url, user, true)).rejects.toMatchObject({ code: 100 })
})

test('the filter finds a Turkish name in either case', () => {
  const cfgs = parseHistoryConfig(REPLY).cfgs.map((cfg) => ({ ...cfg, name: 'İç Işık' }))
  for (const typed of ['iç ışık', 'İÇ IŞIK'])
    expect(filterHistoryConfigs(cfgs, typed)).toEqual(cfgs)
})
