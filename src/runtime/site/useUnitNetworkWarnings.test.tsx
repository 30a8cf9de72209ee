import { beforeEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { classifyUnitNetworks } from '@/unit/site/networks'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { isLatestSoftwareAvailable } from '@/unit/updates/latestSoftware'
import { useUnitNetworkWarnings } from './useUnitNetworkWarnings'

// The check itself is tested in Node against the simulated site. Here: when it runs.
vi.mock('@/unit/updates/latestSoftware', () => ({ isLatestSoftwareAvailable: vi.fn() }))
vi.mock('../settings/settings', () => ({ updateServerUrl: 'https://updates.test' }))
vi.mock('./UnitProvider', () => ({ useUnit: () => ({}) }))

const check = vi.mocked(isLatestSoftwareAvailable)
const MAIN: UnitRecord = {
  unit_addr: '0',
  software: 'G09.000.141',
  unit: { addr: '0', ip: '10.0.0.5', port: '443' },
}

beforeEach(() => {
  check.mockReset().mockResolvedValue(true)
})

function showSite(units: UnitRecord[], authtype = '1') {
  const info = classifyUnitNetworks('https://10.0.0.5/xml.cgi', units[0] ?? MAIN)
  const user = { user: 'Ann', password: 'secret', authtype }
  return renderHook((shown: UnitRecord[] = units) =>
    useUnitNetworkWarnings(shown, info, '10.0.0.5', user),
  )
}

test('asks for newer software once for each number of units; a failure means none', async () => {
  const { result, rerender } = await showSite([MAIN])
  await expect.poll(() => result.current.latestOSVersionAvailable).toBe(true)
  await rerender([{ ...MAIN }])

  check.mockRejectedValue(new TypeError('Failed to fetch'))
  await rerender([MAIN, { unit_addr: '1' }])
  await expect.poll(() => result.current.latestOSVersionAvailable).toBe(false)
  expect(check.mock.calls.map(([units]) => units.length)).toEqual([1, 2])
})

test.each<[string, Partial<UnitRecord>, string]>([
  ['an older unit', { software: 'G08.091' }, '1'],
  ['a user without system access', {}, '2'],
  ['a private external address', { unit_internet: MAIN.unit }, '1'],
])('does not ask for %s', async (_, changes, authtype) => {
  await showSite([{ ...MAIN, ...changes }], authtype)
  // A site that is asked for, so that there is something to wait for.
  const { result } = await showSite([MAIN])
  await expect.poll(() => result.current.latestOSVersionAvailable).toBe(true)
  expect(check).toHaveBeenCalledOnce()
})
