import { expect, test } from 'vitest'
import { getFlagsFileUrl } from './flagsFile'

test.each([
  ['/opt/Store #7/50% off', 'file:///opt/Store%20%237/50%25%20off/feature-flags.json'],
  ['C:\\Program Files\\App', 'file:///C:/Program%20Files/App/feature-flags.json'],
  ['\\\\server\\share', 'file://server/share/feature-flags.json'],
])('the desktop directory %s gives a file address', (directory, url) => {
  expect(getFlagsFileUrl({ QYW_APP_DESKTOP_STATIC_PATH: directory })).toBe(url)
})
