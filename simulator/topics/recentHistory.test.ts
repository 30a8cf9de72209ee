/*
 * Checks the recent history of logged points, as a client reads it from a running unit. The
 * helpers follow the client's path: list the devices, ask for a device's logged points, then read
 * samples of one point from a start time. The cases cover the clock, defrosts, outages, broken
 * sensors and invalid requests, as well as which points a device offers.
 */
import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { oneUnitSite } from '../sites/smallSites'
import { stillSupermarket } from '../sites/supermarket'
import type { RunningUnit } from '../startSite'
import { ask, recordsAt, textsAt } from '../testClient'
import { element, type Fields, textElements } from '../wire/xml'

const HOUR = 3600

/**
 * With `singlecfg` 1 the unit gives the device's main point, with 0 all its points. `now` is the
 * unit's own clock, which may differ from that of the test.
 */
async function configurationOf(unit: RunningUnit, deviceName: string, singlecfg = 1) {
  const devices = recordsAt(await ask(unit, 'read_devices'), 'device')
  const device = devices.find(({ name }) => name === deviceName)
  const answer = await ask(unit, 'read_device_history_cfg', { ...device, bpidx: 0, singlecfg })
  const points = recordsAt(answer, 'history_cfg')
  return { device, points, now: Number(answer.attributes.current_secs) }
}

/**
 * Splits the start into UTC parts with the year less 2000, as the command wants it. `changes` go
 * in last, so a case can spoil a single part of a valid start.
 */
function readHistory(unit: RunningUnit, fields: Fields, seconds: number, changes: Fields = {}) {
  const start = new Date(seconds * 1000)
  const parts = {
    year: start.getUTCFullYear() - 2000,
    month: start.getUTCMonth() + 1,
    day: start.getUTCDate(),
    hour: start.getUTCHours(),
    minute: start.getUTCMinutes(),
    second: start.getUTCSeconds(),
  }
  const starttime = element('starttime', {}, textElements({ ...parts, ...changes }))
  return ask(unit, 'read_history', { sample_rate: 120, ...fields }, [starttime])
}

/** The device's main value, from so many hours back. */
async function historyOf(unit: RunningUnit, deviceName: string, hoursBack = 1) {
  const { device, points, now } = await configurationOf(unit, deviceName)
  const answer = await readHistory(unit, { ...points[0] }, now - hoursBack * HOUR)
  const epoch = Number(recordsAt(answer, 'starttime')[0]?.epoch)
  return { device, head: answer.attributes, epoch, samples: textsAt(answer, 'data', 'y') }
}

test.each([
  [{}, '°C'],
  [{ tempunits: '3' }, '°F'],
])('a still history moves, and ends on the listed value: %o', async (fields, symbol) => {
  const [unit] = (await siteForTest(oneUnitSite({ fields }))).units
  const { device, head, samples } = await historyOf(unit, 'Fresh meat')

  expect(head).toMatchObject({ name: 'Fresh meat: u17 Ther air', unit: symbol })
  // Only a still store allows this comparison, as the value must not move between the two reads.
  expect(`${samples.at(-1)} ${symbol}`).toBe(device?.value)
  // A constant line would satisfy the check above, so the samples must also differ among
  // themselves.
  expect(new Set(samples).size).toBeGreaterThan(5)
})

test("the samples end now by the unit's clock, and are the same however it is set", async () => {
  const [unit] = (await siteForTest({ ...oneUnitSite({ clockAhead: HOUR * 1000 }), live: true }))
    .units
  const { head, epoch, samples } = await historyOf(unit, 'Fresh meat')

  const now = Number(head.current_time)
  // A precision of -2 allows a difference of just under 50 seconds.
  expect(now - Date.now() / 1000).toBeCloseTo(HOUR, -2)
  // Samples lie 120 seconds apart, so the last one must be younger than a single step.
  expect(now - (epoch + 120 * (samples.length - 1))).toSatisfy((age) => age >= 0 && age < 120)

  // Putting the clock right moves every time label back an hour, so the same samples are now found
  // from `epoch - HOUR`. The plant is live and may have added a sample by then, hence the `slice`
  // below.
  unit.record.clockAhead = 0
  const { points } = await configurationOf(unit, 'Fresh meat')
  const onTime = textsAt(await readHistory(unit, { ...points[0] }, epoch - HOUR), 'data', 'y')
  expect(onTime.slice(0, samples.length)).toEqual(samples)
})

// Two hours at one sample per 120 seconds make 60 steps and so 61 samples, both ends included.
// From 2.5 hours back they end half an hour ago, and from 5.5 hours back they end 3.5 hours ago,
// before the outage. From 9 hours back they end before the log of 6 hours begins, so the count is
// 0 and the pattern is never tried.
test.each([
  ['a defrost', { defrosting: true }, 2.5, 61, /^\d\.\d~Defrost$/],
  ['an outage', { offline: true }, 2.5, 61, /^OffLn$/],
  ['the time before an outage', { offline: true }, 5.5, 61, /^-?\d\.\d/],
  ['a broken sensor', { readsNaN: 'casetemp1' }, 2.5, 61, /^NaN/],
  ['the time before the first sample', {}, 9, 0, /never/],
])('the samples of %s', async (_, changes, hoursBack, count, pattern) => {
  const [unit] = (await siteForTest(oneUnitSite({ hasLoggedFor: 6 * HOUR * 1000 }))).units
  Object.assign(unit.device('Fresh meat'), changes)
  const { head, samples } = await historyOf(unit, 'Fresh meat', hoursBack)

  expect(samples).toEqual(Array(count).fill(expect.stringMatching(pattern)))
  expect(head.total_number).toBe(String(count))
})

// The first case has no index but an address of zeros, which stands for the first point. An index
// of 0 without that address is an error. A minute of 0 is valid while an empty one is not, and the
// year is refused because it has four digits.
test.each([
  [{ nodetype: 0, node: 0, mod: 0, point: 0 }, {}, { name: 'Rack A: Running capacity' }],
  [{ hist_index: 0 }, {}, { error: '24' }],
  [{ hist_index: 9999 }, {}, { error: '24' }],
  [{ hist_index: 1 }, { minute: 0 }, { error: '0' }],
  [{ hist_index: 1 }, { minute: '' }, { error: '17' }],
  [{ hist_index: 1 }, { year: 2024 }, { error: '17' }],
  [{ hist_index: 1 }, { month: 0 }, { error: '17' }],
])('asked for %o with a start of %o, the unit answers %o', async (fields, start, expected) => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const answer = await readHistory(unit, fields, Date.now() / 1000, start)

  expect(answer.attributes).toMatchObject(expected)
})

test("a device gives its main point, all its points or none, and moves no other's index", async () => {
  const [unit] = (await siteForTest(stillSupermarket())).units
  const { points } = await configurationOf(unit, 'Island freezer', 0)
  expect(points.map(({ vid }) => vid)).toEqual(expect.arrayContaining(['2532', '2737', '2746']))

  // The main point of the other device must come back unchanged, index included, although a device
  // now logs nothing.
  unit.device('Cheese').logsNothing = true
  expect((await configurationOf(unit, 'Cheese')).points).toEqual([])
  expect((await configurationOf(unit, 'Island freezer')).points).toEqual([points[0]])
})
