import { expect, it } from 'vitest'
import { siteForTest } from '../../../simulator/siteForTest'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { USERS } from '../../../simulator/sites/users'
import { fetchCurrentSoftwareVersions } from './installedSoftware'
import { fetchLatestFileName, isLatestSoftwareAvailable } from './latestSoftware'

async function startSite() {
  const site = await siteForTest(
    twoUnitSite({ installationVersion: '4.2.0' }, { installationVersion: '4.1.2' }),
  )
  const check = (script = 'get_spk_latest.php') =>
    isLatestSoftwareAvailable(
      [{ unit_addr: '0' }, { unit_addr: '1' }],
      `${site.updateServer.url}/${script}`,
      (unit) => site.units[Number(unit.unit_addr)]?.url,
      USERS.supervisor,
    )
  return { ...site, check }
}

it.each([
  ['HM60A-4.1.2.spk\r\n', false],
  ['HM60A-4.2.0.spk', true],
])('the package %j is newer than what some unit runs: %s', async (fileName, expected) => {
  const { updateServer, check } = await startSite()
  updateServer.latest.spk = fileName
  expect(await check()).toBe(expected)
})

it('does not take an error page for a version', async () => {
  const { check } = await startSite()
  await expect(check('missing.php')).rejects.toThrow('404')
})

it('lists each part of the software with the version that a rollback restores', async () => {
  const { units } = await startSite()
  const rows = await fetchCurrentSoftwareVersions(['', USERS.supervisor, units[0].url])
  expect(rows).toContainEqual(
    expect.objectContaining({ software: 'orbos', version: '5.3', rollbackversion: '5.2' }),
  )
})

it.each([
  ['no-answer', 50],
  [{ reply: '\n' }, 20_000],
] as const)('knows no newest package after %j', async (trouble, timeoutMs) => {
  const { updateServer } = await startSite()
  updateServer.trouble(trouble, { action: 'latest' })
  const name = fetchLatestFileName(`${updateServer.url}/get_spk_latest.php`, timeoutMs)
  await expect(name).rejects.toThrow('could not reach')
})
