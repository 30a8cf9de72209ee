/*
 * Covers finding a point's current address by reading its unit again, and deriving the address
 * from a list row.
 */
import { expect, test } from 'vitest'
import { menuSite } from '../../../simulator/sites/smallSites'
import { logInToSite } from '../../../testing/logInToSite'
import { StrType } from '../devices/enumerations'
import { findMiscPointAddress, getPointAddress } from './pointAddresses'

test('a moved point is found by its type and index, on its own unit', async () => {
  const { annex, url, annexUnit, user } = await logInToSite(menuSite())
  const moved = { iotype: 20, node: 41, mod: 2, point: 7 }
  annex.row('20081-0', 'Bd-Pt', { device: 'Rail heat' }).value = moved
  const find = (comboindex?: number) =>
    findMiscPointAddress(url, annexUnit, user, { type: StrType.STR_TYPE_RO, comboindex })

  expect(await find(1)).toEqual({ node: '41', mod: '2', point: '7' })
  // A missing index parses to NaN, which equals nothing, so it matches no device.
  expect([await find(9), await find(undefined)]).toEqual([null, null])
  // The same lookup succeeded above; a failing unit must yield null, not a rejection.
  annex.trouble('http-500', { times: Infinity })
  expect(await find(1)).toBeNull()
})

// Type 21 gets the fixed module 10, type 20 keeps its own, and the others get 0.
test.for([
  ['21', '10'],
  ['20', '3'],
  ['0', '0'],
  ['22', '0'],
])('a row of iotype %s with mod 3 stands for module %s', ([iotype, mod]) => {
  const place = { node: '5', point: '4' }
  expect(getPointAddress({ ...place, iotype, mod: '3' })).toEqual({ ...place, mod })
})
