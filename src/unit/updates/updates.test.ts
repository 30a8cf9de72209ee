import { expect, it } from 'vitest'
import { compareSoftwareVersions } from './compareVersions'
import { getSoftwareVersion } from './installedSoftware'
import { getUpdateTypeSettings, UpdateType } from './updateTypes'

it.each([
  ['G09.000.141', 'G09.001.002'],
  ['SMG09.000.141', 'G09.001'],
  ['G99.000.141', '10.0.1'],
  ['', '1.0'],
  ['4.1-beta', '4.1'],
  ['4.1-alpha', '4.1-beta'],
  ['091', '95'],
  ['4.x.9', '4.y.10'],
])('%j is older than %j', (older, newer) => {
  expect(compareSoftwareVersions(older, newer)).toBe('larger')
  expect(compareSoftwareVersions(newer, older)).toBe('lower')
})

it('calls only equal texts equal', () => {
  expect(compareSoftwareVersions(undefined, '')).toBe('equal')
  expect(compareSoftwareVersions('1.0', '1.00')).toBe('larger')
})

it.each([
  [UpdateType.SPK, 'HM60A-4.2.1.spk', '4.2.1'],
  [UpdateType.SPK, 'a_b_XY1.2.3_c.spk', '1.2.3'],
  [UpdateType.LPK, 'Orbos5.3.lpk', '5.3'],
  [UpdateType.EPK, 'a_b_c_20230512.epk', '20230512'],
  [UpdateType.EPK, 'x.epk', 'x.epk'],
])('the %s package %s has version %s', (type, fileName, version) => {
  expect(getUpdateTypeSettings(type).getFileVersion(fileName)).toBe(version)
})

it('gives no address on a server that is not configured', () => {
  expect(
    getUpdateTypeSettings(UpdateType.ED3, { updateServerUrl: 'https://updates.test/' }),
  ).toMatchObject({
    latestFileUrl: 'https://updates.test/get_epk_latest.php',
    filesFolder: undefined,
  })
})

it.each([
  ['G09.001.000', '4.2', '4.2'],
  ['G09.001.000', '', 'G09.001.000'],
  ['G09.000.141', '4.2', 'G09.000.141'],
])('application %s with package %j goes by %s', (application, ofPackage, expected) => {
  const rows = [
    { software: 'HM60A-package', version: ofPackage },
    { software: 'sm_app', version: application },
  ]
  expect(getSoftwareVersion(rows)).toBe(expected)
})
