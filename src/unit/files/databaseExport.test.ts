import { expect, onTestFinished, test, vi } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import { logInToSite } from '../../../testing/logInToSite'
import { fetchDatabaseFile, getDatabaseExportFileName } from './databaseExport'

test.each([
  ['G10.001.002', 'Store1_Database_20240131_003005.dpk'],
  ['G03.095', 'Store1_Database_20240131_003005.dpk'],
  ['G08.091', 'latest.q47'],
])('just after midnight, an hour ahead of UTC, %s saves as %s', (software, name) => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  onTestFinished(() => void vi.unstubAllEnvs())
  const now = new Date('2024-01-31T23:30:05Z')

  expect(getDatabaseExportFileName({ software, unit_name: 'Store1' }, now)).toBe(name)
})

test.each([
  ['G10.001.002', 'get_file'],
  ['G03.095', 'get_database'],
])('%s is read with %s', async (software, action) => {
  const { main, url, user, mainUnit } = await logInToSite(oneUnitSite())
  const bytes = await fetchDatabaseFile({ url, user, unit: { ...mainUnit, software } })

  expect(main.database().equals(bytes)).toBe(true)
  expect(main.log.at(-1)?.attributes.action).toBe(action)
})

test('after a refused export, the file of the one before is not fetched', async () => {
  const { main, url, user, mainUnit: unit } = await logInToSite(oneUnitSite())
  await fetchDatabaseFile({ url, user, unit })
  main.trouble({ returnCode: '1' }, { action: 'export_database' })

  await expect(fetchDatabaseFile({ url, user, unit })).rejects.toThrow('t4540')
})

test('a piece whose text comes twice is saved once', async () => {
  const { main, url, user, mainUnit: unit } = await logInToSite(oneUnitSite())
  main.trouble({ bend: 'twice', fields: ['b64'] }, { action: 'get_file' })

  expect(main.database().equals(await fetchDatabaseFile({ url, user, unit }))).toBe(true)
})

test.each([
  ['empty', '<resp error="0" done="1"/>'],
  [
    'shorter than announced',
    '<resp error="0" done="1" enc_bytes="8"><encodedfile><b64>YWJj</b64></encodedfile></resp>',
  ],
])('a database that is %s is no backup', async (_, reply) => {
  const { main, url, user, mainUnit: unit } = await logInToSite(oneUnitSite())
  main.trouble({ reply }, { action: 'get_file' })

  await expect(fetchDatabaseFile({ url, user, unit })).rejects.toThrow('t4541')
})
