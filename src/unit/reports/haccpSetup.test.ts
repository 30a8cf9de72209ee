/*
 * Checks from which software on the HACCP report is offered, and which menu entry leads to its
 * configuration. The first needs only a list of units; the second runs against a simulated unit,
 * with a find that can take another access level than the user's own.
 */
import { expect, test } from 'vitest'
import { HACCP_SOFTWARE } from '../../../simulator/sites/shorthand'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import { logInToSite } from '../../../testing/logInToSite'
import { AccessLevel } from '../session/accessLevel'
import { isSessionLost } from '../wire/xmlError'
import { findHaccpMenuPath, isHaccpOffered } from './haccpSetup'

test.each([
  ['G09.000.154', true],
  ['G09.001.001', true],
  ['G10.000.001', true],
  ['G09.000.153', false],
  ['G08.999.999', false],
  [undefined, false],
])('a login unit with %s offers the report: %s', (software, isOffered) => {
  // The second unit is a G10 in each case, so the rows that expect false show that the first unit
  // alone decides.
  expect(isHaccpOffered([{ software }, { software: 'G10.000.001' }])).toBe(isOffered)
})

async function openUnit(installationVersion?: string) {
  const site = oneUnitSite({ software: HACCP_SOFTWARE, installationVersion })
  const { main, url, mainUnit, user } = await logInToSite(site)
  const find = (authtype = user.authtype) => findHaccpMenuPath(url, mainUnit, { ...user, authtype })
  return { main, find }
}

// The versions are compared by number: as plain text, 4.0.10 would sort before 4.0.9 and get the
// wrong entry.
test.each([
  ['4.0.10', '20091-8'],
  ['4.0.9', '20091-7'],
])('with package %s the configuration is under %s', async (version, entry) => {
  const { find } = await openUnit(version)
  expect((await find())?.[0]).toBe(entry)
})

test('a user without the right to the version gets no link, and no refusal either', async () => {
  const { main, find } = await openUnit()
  expect(await find(AccessLevel.STOREMANAGER)).toBeUndefined()
  // An empty log shows that the right is tested before anything is sent.
  expect(main.log).toEqual([])
})

test('a failed read costs only the link, but a lost session is passed on', async () => {
  const { main, find } = await openUnit()
  main.trouble('http-500', { action: 'read_list' })
  expect(await find()).toBeUndefined()

  main.sessions.clear()
  await expect(find()).rejects.toSatisfy(isSessionLost)
})
