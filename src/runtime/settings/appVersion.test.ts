import { expect, test } from 'vitest'
import { getAppVersionText, toReleasedVersion } from './appVersion'
import { appPackage } from './settings'

test.each([
  ['5.2.3', '5.2.2'],
  ['5.2.3.0', '5.2.2'],
  ['5.2.0', '5.2.0'],
  ['5.2.1', '5.2.0'],
  ['4.1.10-b7', '4.1.9-b7'],
  ['5.0', '5.0'],
])('the setting %s is shown as %s', (setting, shown) => {
  expect(toReleasedVersion(setting)).toBe(shown)
})

test('without the setting the package version is shown', () => {
  expect(getAppVersionText()).toBe(`v${appPackage.version} `)
  expect(getAppVersionText(true)).toBe(`${appPackage.version} `)
})
