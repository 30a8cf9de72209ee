import { expect, test } from 'vitest'
import { buildEnvironmentConfig } from './environmentConfig'

function configure(sources: Partial<Parameters<typeof buildEnvironmentConfig>[0]>) {
  const pageUrl = 'http://host.test:8080/app/#/login'
  return buildEnvironmentConfig({
    isDevelopment: false,
    packageVersion: '5.2.3',
    pageUrl,
    ...sources,
  })
}

test('a page without any source runs on the defaults, and has no address to fetch from', () => {
  expect(configure({})).toMatchObject({
    websiteName: 'Veltrona - Quillary Web',
    isEmbedded: false,
    isExperimental: false,
    scadaStorageKind: undefined,
    updateServerUrl: undefined,
  })
})

test('the desktop constants win key by key, and later changes to a source are not seen', () => {
  const env = { QYW_APP_WEBSITE_NAME: 'File', QYW_APP_AZURE_TOKEN: '?a' }
  const config = configure({ env, desktopConstants: { QYW_APP_WEBSITE_NAME: 'Desktop' } })
  env.QYW_APP_AZURE_TOKEN = ''

  expect(config.websiteName).toBe('Desktop')
  expect(config.getSetting('AZURE_TOKEN')).toBe('?a')
})

test.each([
  ['true', true],
  ['True', false],
  ['False', false],
])('a switch set to "%s" is %s', (text, isOn) => {
  expect(configure({ env: { QYW_APP_IS_EMBEDDED: text } }).isEmbedded).toBe(isOn)
})

test('every development build is experimental', () => {
  const env = { QYW_APP_EXPERIMENTAL: 'false' }
  expect(configure({ env, isDevelopment: true }).isExperimental).toBe(true)
})

test.each([
  ['http://host.test:8080/app/#/alarms/active', 'https://host.test:8080/app'],
  ['http://host.test:8080/app/index.html?a=1', 'https://host.test:8080/app'],
  ['https://host.test/', 'https://host.test'],
])('without an archive address, the page %s takes %s', (pageUrl, archiveUrl) => {
  expect(configure({ pageUrl, env: { QYW_APP_ARCHIVE_URL: '' } })).toMatchObject({
    archiveUrl,
    desktopInstallerUrl: `${archiveUrl}/downloads/desktop/Veltrona-QuillaryWeb-5.2.3.exe`,
  })
})

test.each([
  ['http://host.test/app/index.html#/a/b', 'http://host.test/app/media/a%20b.png'],
  ['file:///opt/My%20App/index.html', 'file:///opt/My%20App/media/a%20b.png'],
])('a static file lies beside the page %s', (pageUrl, fileUrl) => {
  expect(configure({ pageUrl }).staticFileUrl('media/a b.png')).toBe(fileUrl)
})
