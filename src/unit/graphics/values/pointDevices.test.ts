import { expect, test, vi } from 'vitest'
import { twoUnitSite } from '../../../../simulator/sites/smallSites'
import { logInToSite } from '../../../../testing/logInToSite'
import { TimeLimitError } from '../../wire/timeLimit'
import { resolveDataPointDevice, resolveDataPointDevices } from './pointDevices'

const pauses = vi.hoisted(() => [] as number[])
vi.mock('@/lib/pause', async (original) => ({
  ...(await original<object>()),
  pause: async (milliseconds: number) => void pauses.push(milliseconds),
}))

const temperature = (host: number, node: number) =>
  `generic_${host}-16-${node}-0-0-0-0-0-0-0-0-2532`
// The two units have their cases at the same nodes.
const [DAIRY_1, DAIRY_2, ICE_CREAM] = [temperature(0, 4), temperature(0, 5), temperature(1, 4)]

async function enter() {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const site = await logInToSite(twoUnitSite())
  pauses.length = 0
  async function resolve(ids: string[], immediate = true) {
    const options = { skipSessionUpdate: false, immediate }
    const { devices, hasGaps } = await resolveDataPointDevices(ids, site, options)
    return { names: devices.map((device) => device?.name), hasGaps }
  }
  return { ...site, resolve }
}

test("a view's devices come in the order of its points, from one reading of each unit", async () => {
  const { main, annex, resolve } = await enter()
  const ids = [DAIRY_1, temperature(0, 199), ICE_CREAM, temperature(7, 4), DAIRY_2]
  expect(await resolve(ids, false)).toEqual({
    names: ['Dairy 1', undefined, 'Ice cream', undefined, 'Dairy 2'],
    hasGaps: false,
  })
  expect([main, annex].map((unit) => unit.commands('read_devices').length)).toEqual([1, 1])
  expect(main.commands('read_device')).toHaveLength(1)
  expect(pauses).toEqual([5000, 5000])
})

test('a dead unit costs only its own devices, and a failed list is made up for singly', async () => {
  const { main, annex, resolve } = await enter()
  annex.trouble('http-500', { times: Infinity })
  main.trouble('http-500', { action: 'read_devices', times: 3 })
  expect(await resolve([ICE_CREAM, DAIRY_1])).toEqual({
    names: [undefined, 'Dairy 1'],
    hasGaps: true,
  })
  expect(main.commands('read_devices')).toHaveLength(3)
})

test('a hung unit is waited for once, not for each list and point', async () => {
  const { resolve } = await enter()
  const send = vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TimeLimitError())
  expect(await resolve([ICE_CREAM, DAIRY_1])).toEqual({
    names: [undefined, 'Dairy 1'],
    hasGaps: true,
  })
  const [hung, ...others] = send.mock.calls.map(([url]) => url)
  expect(others).not.toContain(hung)
})

test('one point is looked for on its own unit alone', async () => {
  const site = await enter()
  site.main.trouble('http-500', { times: Infinity })
  const device = await resolveDataPointDevice(ICE_CREAM, site, true)
  expect(device).toMatchObject({ name: 'Ice cream', host: '1', deviceType: 'refrig' })
  await expect(resolveDataPointDevice(DAIRY_1, site, true)).rejects.toThrow()
})
