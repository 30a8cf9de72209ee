import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { sessionStore } from '@/lib/stores'
import { resetProxyConfig, setProxyConfig } from '@/unit/wire/proxy'
import { getDeviceDetection, toFeatureHubDevice, toFeatureHubPlatform } from './deviceDetection'
import { fetchProxyUser } from './proxyUser'
import { getSegmentationValues } from './segmentation'

const SCREEN = { width: 1280, orientation: 'landscape' }
const USER = { user: 'Ann', password: 'secret-password', authtype: '255', language: 'eng' }
const MAIN = { unit_addr: '0', city: 'Main', unit: { addr: '0', ip: '10.0.0.1', port: '80' } }
const ANNEX = {
  unit_addr: '1',
  city: 'Annex',
  unit_internet: [{ addr: '1', ip: '0', ip2: 'store.test', port: '8080' }],
}

vi.stubGlobal('navigator', { userAgent: '', maxTouchPoints: 0 })
afterEach(() => {
  sessionStore.clear()
  resetProxyConfig()
})

test('there are no values before an address is chosen', () => {
  expect(getSegmentationValues([MAIN], USER, SCREEN)).toBeUndefined()
})

test.each([
  ['10.0.0.1', [ANNEX, MAIN], 'Main'],
  ['store.test:8080', [MAIN, ANNEX], 'Annex'],
  ['store.test:81', [MAIN, ANNEX], undefined],
  ['elsewhere.test', [ANNEX], 'Annex'],
])('the login unit is found by the address %s', (address, units, city) => {
  sessionStore.set('xmlBackendIp', address)
  expect(getSegmentationValues(units, USER, SCREEN)?.city).toBe(city)
})

test.each([
  [`secret.${Buffer.from('{"sub":"user??>>7"}').toString('base64url')}.x`, 'user??>>7'],
  ['secret.not-json', undefined],
])('the token %s gives its subject, and no secret leaves', (token, proxyUserId) => {
  sessionStore.set('xmlBackendIp', '10.0.0.1')
  setProxyConfig({ proxyAddress: 'proxy.test', siteId: '12', token })
  const values = getSegmentationValues([MAIN], USER, SCREEN)

  expect(values).toMatchObject({ proxyUserId, siteId: '12', proxyEnabled: true, userName: 'Ann' })
  expect(JSON.stringify(values)).not.toContain('secret')
})

test('the proxy user is looked up, but never with a company id that could change the path', async () => {
  const reply = { email: 'ann@example.com', company: '', permissions: ['read'] }
  const fetch = vi.spyOn(globalThis, 'fetch').mockResolvedValue(Response.json(reply))
  onTestFinished(() => fetch.mockRestore())
  const lookUp = (companyGuid: string) =>
    fetchProxyUser({ companyGuid, token: 't' }, 'users.test/v1')

  await expect(lookUp('../admin')).rejects.toThrow()
  expect(await lookUp('a-1')).toEqual({
    mail: reply.email,
    company: 'Veltrona',
    permissionSet: ['read'],
  })
  expect(fetch.mock.calls).toMatchObject([
    ['https://users.test/v1/tenants/a-1/users/me', { headers: { authorization: 'Bearer t' } }],
  ])
})

test.each([
  [
    '(Windows NT 10.0) Chrome/120.0 Safari/537.36 Edg/120.0',
    0,
    'desktop windows isDesktop isWindows isEdge',
  ],
  [
    '(Macintosh; Intel Mac OS X 14.1) Firefox/121.0',
    0,
    'desktop macos isDesktop isMacOs isFirefox',
  ],
  ['(Macintosh; Intel Mac OS X 10_15) Safari/605.1', 5, 'mobile ios isIOS isMobile isTablet'],
  [
    '(Linux; Android 14) Chrome/120.0 Mobile Safari/537.36',
    5,
    'mobile android isAndroid isMobile isMobileOnly isChrome',
  ],
  ['(SMART-TV; Linux) Chrome/94.0 OPR/46.0', 0, 'embedded windows isEmbedded isOpera'],
])('the client %s is told apart', (userAgent, maxTouchPoints, expected) => {
  const device = getDeviceDetection({ userAgent, maxTouchPoints })
  const holding = Object.entries(device).flatMap(([name, holds]) => (holds ? [name] : []))
  expect([toFeatureHubDevice(device), toFeatureHubPlatform(device), ...holding].join(' ')).toBe(
    expected,
  )
})
