/*
 * Reads the history of one freezer on the annex unit of a simulated site, and checks the series,
 * their times and the commands sent. The tests share a helper that builds a new site and empties
 * the unit's log. Most then disturb the unit, by its clock, a power cut or a prepared reply,
 * before they read. Two builders at the end write such replies, so that a test states only the
 * part that matters to it.
 */
import { expect, test } from 'vitest'
import type { UnitRecord } from '../../../simulator/records'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { fetchDevicesByType } from '../devices/deviceLists'
import { fetchPointHistory } from './pointHistory'

const [MINUTE, HOUR] = [60_000, 3_600_000]

/**
 * The changes are spread last, so they can override the racks and alarms as well.
 */
async function islandFreezer(changes: Partial<UnitRecord> = {}) {
  const cases = [{ name: 'Island', threeSections: true, value: -21.5 }]
  const racks = [{ name: 'Rack', suctionGroups: [{ name: 'Suction', cases }] }]
  const site = await logInToSite(twoUnitSite({}, { racks, alarms: [], ...changes }))
  const { annex, url, user, units, annexUnit } = site
  const devices = await fetchDevicesByType([url, 'refrig', user, units])
  const device = devices.find(({ name }) => name === 'Island') ?? {}
  // What the login and the device list sent is dropped, so the log holds only the commands of the
  // read under test.
  annex.log.length = 0
  const read = (page = 0, vid?: string, name?: string, isPoll?: boolean) =>
    fetchPointHistory(url, annexUnit, device, user, page, vid, name, isPoll)
  return { unit: annex, read }
}

test.each([
  { page: 0, clockAhead: 0 },
  { page: 0, clockAhead: HOUR },
  { page: 3, clockAhead: -5 * HOUR },
  { page: 0, clockAhead: 12_300 },
])("page $page lies on the computer's clock, the unit's being $clockAhead ms ahead", async (c) => {
  const { unit, read } = await islandFreezer({ clockAhead: c.clockAhead })
  const { header, data } = await read(c.page)
  expect([header, data.length, data[0]?.unit]).toEqual(['Island', 1, '°C'])

  const points = data[0]?.points ?? []
  // A page covers two hours, so page 3 ends six hours before now.
  const end = Date.now() - c.page * 2 * HOUR
  // Both ends of the page are included: 61 points have 60 steps of 120 seconds between them, which
  // make the two hours checked below.
  expect(points).toHaveLength(61)
  expect(points[60]?.value).toBe(-21.5)
  expect(Math.abs(Number(points[60]?.time) - end)).toBeLessThan(5 * MINUTE)
  expect(Number(points[60]?.time) - Number(points[0]?.time)).toBe(2 * HOUR)
  // In a minute in which the exported history has a sample, and the same with each poll.
  const { samples } = unit.logged('Island: u17 Ther air', { from: end - 5 * MINUTE, to: end })
  // The 100 ms let a sample just short of a minute count for that minute: 59,950 becomes 60,000
  // and not 0.
  const minutes = samples.map(({ time }) => Math.floor((time + 100) / MINUTE) * MINUTE)
  expect(minutes).toContain(points[60]?.time)
})

test('the samples of a power cut keep their places, and have no value', async () => {
  const now = Date.now()
  const powerCut = { from: now - 1.5 * HOUR, to: now - 0.5 * HOUR }
  const points = (await (await islandFreezer({ powerCut })).read()).data[0]?.points ?? []
  const gaps = points.filter(({ value }) => Number.isNaN(value))
  // One hour without power lacks 30 samples of two minutes each; the total stays at 61 because
  // they are kept as not-a-number.
  expect([points.length, gaps.length]).toEqual([61, 30])
  expect(Math.abs(Number(gaps[0]?.time) - powerCut.from)).toBeLessThan(3 * MINUTE)
})

// A name narrows the choice further and must fit together with the vid. When nothing fits, the
// result is an empty list and not a failure, because the device does log other points.
test.each([
  ['2737', undefined, ['Island: U77 Ther. Air B']],
  ['2737', 'U77 Ther. Air B', ['Island: U77 Ther. Air B']],
  ['2737', 'U86 Ther. Air C', []],
  ['9', undefined, []],
])('the vid %s with the name %s selects %j', async (vid, name, names) => {
  const { read } = await islandFreezer()
  expect((await read(0, vid, name)).data.map((series) => series.name)).toEqual(names)
})

test('a poll is marked in both commands, and index 0 is asked for by an address', async () => {
  const { unit, read } = await islandFreezer()
  unit.trouble({ reply: configuration(1, '0') }, { action: 'read_device_history_cfg' })
  await read(0, undefined, undefined, true)
  // The second command is compared in full, to show that index 0 goes out as four address fields
  // of zero and without a hist_index.
  expect(commandsOf(unit)).toEqual([
    expect.stringMatching(/ singlecfg=1 .* session_update=no$/),
    'action=read_history quillary_only=1 sample_rate=120 session_update=no nodetype=0 node=0 mod=0 point=0',
  ])
})

test.each([
  { replies: [configuration(3, '1', '2'), configuration(3, '3')], indexes: ['1', '2', '3'] },
  { replies: [configuration(3, '1', '2'), configuration(3, '1', '2')], indexes: ['1', '2'] },
])('a list in pieces gives each point once: $indexes', async ({ replies, indexes }) => {
  const { unit, read } = await islandFreezer()
  for (const reply of replies) unit.trouble({ reply }, { action: 'read_device_history_cfg' })
  expect((await read()).data.map(({ histIndex }) => histIndex)).toEqual(indexes)
  // Both cases take two reads. The first stops because all 3 points are known; the second because
  // the repeated piece added nothing, though the total of 3 was not reached.
  expect(unit.commands('read_device_history_cfg')).toHaveLength(2)
})

test('a device that logs nothing, and a failed read, are failures', async () => {
  const { unit, read } = await islandFreezer()
  // Only the samples fail here; the list of points is still read before them.
  unit.trouble('http-500', { action: 'read_history' })
  await expect(read()).rejects.toThrow()
  // With no point in the list, the read ends before it asks for samples, with an error of its own.
  unit.device('Island').logsNothing = true
  await expect(read()).rejects.toThrow('History logs are not supported')
})

// An empty or unreadable sample becomes not-a-number but keeps its place, while a 0 is a real
// value. The state is the text after '~', unless the attribute value_state gives one.
test.each([
  [
    '<y>3.4</y><y>5.1~Defrost</y><y/><y>OffLn</y><y value_state="Door">-2</y>',
    ['3.4 ', '5.1 Defrost', 'NaN ', 'NaN ', '-2 Door'],
  ],
  ['<y>0</y>', ['0 ']],
  ['', []],
])('the samples %s keep their places', async (samples, expected) => {
  const { unit, read } = await islandFreezer()
  unit.trouble({ reply: history('current_time="9000"', samples) }, { action: 'read_history' })
  const points = (await read()).data[0]?.points
  expect(points?.map(({ value, state }) => `${value} ${state}`)).toEqual(expected)
})

// A count within 40 of 264, 176 or 105.6 is taken as that number: 230 is 34 from 264, and 140 is
// 36 from 176. But 220 is 44 from both neighbours and stays. A current_time takes precedence over
// the count: from 1000 to 2200 are 1200 seconds, or 10 samples of 120.
test.each([
  ['total_number="230"', 264],
  ['total_number="140"', 176],
  ['total_number="100"', 105.6],
  ['total_number="220"', 220],
  ['total_number="230" current_time="2200"', 10],
])('with %s the first sample is %d samples old', async (head, age) => {
  const { unit, read } = await islandFreezer()
  unit.trouble({ reply: history(head, '<y>1</y>') }, { action: 'read_history' })
  const time = Number((await read()).data[0]?.points[0]?.time)
  // With 0 decimals the age may be off by less than half a sample, or one minute, which leaves
  // room for the shift by whole minutes.
  expect((Date.now() - time) / (2 * MINUTE)).toBeCloseTo(age, 0)
})

/**
 * The total is given apart from the indexes, so a reply can promise more points than it holds.
 */
function configuration(total: number, ...indexes: string[]) {
  const entries = indexes.map((index) => `<history_cfg hist_index="${index}" name="Point"/>`)
  return `<resp error="0" total_points="${total}">${entries.join('')}</resp>`
}

function history(head: string, samples: string) {
  return `<resp error="0" real_sample_rate="120" ${head}><starttime epoch="1000"/><data>${samples}</data></resp>`
}
