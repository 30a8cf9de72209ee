/*
 * Checks the loader against the real catalogue: who shares an array, in what order rows and keys
 * come, and how unknown keys fail. Expected values are taken from actual tables, so editing those
 * can break a test here.
 */
import { expect, test } from 'vitest'
import { deviceParameterTableMap, loadDeviceParameterTable } from './loader'
import { groupOf, tableSet } from './rows'

test('both keys and all callers share one array; an equal table has its own', async () => {
  // All three calls start before any import has finished, so the first two must share a pending
  // promise, stored by file and not by key.
  const [first, second, equal] = await Promise.all([
    loadDeviceParameterTable('./990Q0001_012x'),
    loadDeviceParameterTable('./990Q0001_012x.json'),
    loadDeviceParameterTable('./997Q0202_011x'),
  ])

  expect(first).toHaveLength(30)
  expect(second).toBe(first)
  expect(await loadDeviceParameterTable('./990Q0001_012x')).toBe(first)
  expect(equal).toEqual(first)
  expect(equal).not.toBe(first)
})

test('rows arrive as stored, and find their group', async () => {
  const rows = await loadDeviceParameterTable('./997Q0901_011x')
  const groups = await loadDeviceParameterTable('./997Q0901_groups')

  // The numbers fall from 72 to 5, which shows that the loader does not sort.
  expect(rows.slice(-7).map(({ number }) => number)).toEqual([72, 5, 6, 27, 29, 38, 57])
  expect(rows[0]).toMatchObject({ name: '--- Temp Setpoint', cid: '0', vid: '100' })
  expect(rows[0] && groupOf(rows[0], groups)?.name).toBe('Thermostate Control')
  expect(await loadDeviceParameterTable('./997Q1401_groups')).toEqual([])
  expect(await loadDeviceParameterTable('./995Q0803_groups')).toEqual([])
})

// `constructor` would be found on a plain object, but not in a `Map`.
test.for([
  '990Q0001_012x',
  './990q0001_012x',
  './990Q0001_012x.js',
  ' ./990Q0001_012x',
  './../catalogue/rows',
  'constructor',
  '',
])('the unknown key "%s" fails through the promise', async (key) => {
  await expect(loadDeviceParameterTable(key)).rejects.toMatchObject({
    message: `Cannot find module '${key}'`,
    code: 'MODULE_NOT_FOUND',
  })
})

test('every table has two keys and a file of its own, in the order of character codes', () => {
  const keys = loadDeviceParameterTable.keys()
  const plain = keys.filter((key) => !key.endsWith('.json'))

  expect(keys).toEqual(plain.toSorted().flatMap((key) => [key, `${key}.json`]))
  // As many different files as plain names means that no two tables share one.
  expect(new Set(deviceParameterTableMap.values()).size).toBe(plain.length)
  expect(tableSet('997Q0213', keys)).toEqual(['997Q0213_010x', '997Q0213_011x', '997Q0213_groups'])
})
