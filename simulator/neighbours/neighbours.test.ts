import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { oneUnitSite, twoUnitSite } from '../sites/smallSites'
import type { RunningSite } from '../startSite'
import { exchange, post } from '../testClient'
import { buildPackage, readPackage } from '../updates/packages'

function throughProxy({ proxy }: RunningSite, locator: object) {
  const { deviceGuid, companyGuid, protocol, proxyAddress, token } = proxy
  const query = btoa(JSON.stringify({ deviceGuid, companyGuid, protocol, ...locator }))
  return {
    url: `https://${proxyAddress}/sm-xmlv2?q=${query}`,
    headers: { authorization: `Bearer ${token}` },
  }
}

test('the proxy reaches a unit by its address in the store and vouches for the user', async () => {
  const annexChanges = { security: 'enforcing', network: { ip: '10.0.0.6', port: '443' } } as const
  const site = await siteForTest(twoUnitSite({}, annexChanges))
  const road = throughProxy(site, { address: '10.0.0.6' })

  const login = await exchange(road, { action: 'getauth', user: '', password: '' }, road.headers)
  expect(login.attributes).toMatchObject({ authorization: '1', session_token: expect.any(String) })
  expect(site.units.map(({ log }) => log.length)).toEqual([0, 1])

  const probe = throughProxy(site, { address: '10.0.0.6:443', metadata: true })
  expect(await (await fetch(probe.url, probe)).json()).toHaveProperty('mode.security', 'enforcing')
})

test.each([
  ['a wrong token', {}, { authorization: 'Bearer wrong' }, 403],
  ['another device', { deviceGuid: 'other' }, undefined, 403],
  ['an unknown unit', { address: '10.9.9.9' }, undefined, 502],
])('the proxy turns away %s', async (_, locator, headers, status) => {
  const site = await siteForTest(oneUnitSite())
  const road = throughProxy(site, { address: site.units[0].host, ...locator })

  expect((await post(road, { action: 'read_units' }, headers ?? road.headers)).status).toBe(status)
  expect(site.units[0].log).toEqual([])
})

test('the proxy refuses its own token once that has expired', async () => {
  const site = await siteForTest(oneUnitSite())
  const road = throughProxy(site, { address: site.units[0].host })
  site.expireProxyToken()

  expect((await post(road, { action: 'read_units' }, road.headers)).status).toBe(401)
  expect(site.units[0].log).toEqual([])
})

test('the proxy lets a page send its credentials, and the user service knows the token', async () => {
  const site = await siteForTest(oneUnitSite())
  const { url, headers } = throughProxy(site, {})

  const preflight = await fetch(url, { method: 'OPTIONS', headers: { origin: 'null' } })
  expect(Object.fromEntries(preflight.headers)).toMatchObject({
    'access-control-allow-origin': 'null',
    'access-control-allow-credentials': 'true',
  })
  const me = `https://${site.settings.PROXY_USER_API_URL}/tenants/${site.proxy.companyGuid}/users/me`
  expect(await (await fetch(me, { headers })).json()).toHaveProperty('email')
  expect((await fetch(me)).status).toBe(403)
})

test('the update server names the newest package and serves it with its size', async () => {
  const { updateServer } = await siteForTest(oneUnitSite())
  updateServer.latest.spk = 'HM60A-4.2.0.spk'

  const name = await (await fetch(`${updateServer.url}/get_spk_latest.php`)).text()
  const file = await fetch(`${updateServer.url}/sw_shared/${name}`)
  expect(name).toBe('HM60A-4.2.0.spk')
  expect((await file.arrayBuffer()).byteLength).toBe(Number(file.headers.get('content-length')))
})

test('what the update server offers is a package of that version', async () => {
  const { updateServer } = await siteForTest(oneUnitSite())
  const headAt = async (path: string) =>
    readPackage(Buffer.from(await (await fetch(updateServer.url + path)).arrayBuffer()))
  updateServer.offer(buildPackage({ kind: 'spk', needsOrbos: '5.4' }))

  expect(await headAt('/sw_shared/HM60A-4.2.1.spk')).toMatchObject({ needsOrbos: '5.4' })
  expect(await headAt('/Orbos_shared/Orbos5.3.lpk')).toEqual({ kind: 'lpk', version: '5.3' })
})

test('the listing pairs each date with a zip that can be fetched, the newest in the middle', async () => {
  const { settings } = await siteForTest(oneUnitSite())
  const folder = `${settings.FILE_DOWNLOAD_SERVER_URL}/download/cooling/FoodRetail/RZ-HM/`
  const html = await (await fetch(folder)).text()
  const lines = [...html.matchAll(/> +(\S+) {2}9:05 AM +(\d+) <a [^>]+>([^<]+)/g)]

  expect(lines.map(([, date]) => date)).toEqual(['5/12/2023', '6/3/2024', '9/20/2023'])
  for (const [, , size, name] of lines) {
    expect((await (await fetch(folder + name)).arrayBuffer()).byteLength).toBe(Number(size))
  }
})

test.each([
  ['http-500', 'status 500'],
  ['cut-off', 'broken'],
  ['no-size', 'size null'],
] as const)('the trouble %s hits one download and nothing else', async (trouble, outcome) => {
  const { updateServer } = await siteForTest(oneUnitSite())
  const get = async (path: string) => {
    const response = await fetch(updateServer.url + path)
    if (!response.ok) return `status ${response.status}`
    const size = `size ${response.headers.get('content-length')}`
    return response.arrayBuffer().then(
      () => size,
      () => 'broken',
    )
  }
  updateServer.trouble(trouble, { action: 'download' })

  expect(await get('/get_lpk_latest.php')).toBe('size 12')
  expect(await get('/Orbos_shared/Orbos5.3.lpk')).toBe(outcome)
  expect(await get('/Orbos_shared/Orbos5.3.lpk')).toBe('size 300000')
})

test('the flag service gives a changed flag a higher version, and notes who asked', async () => {
  const { flagService } = await siteForTest(oneUnitSite())
  const { FEATURE_HUB_URL: url, FEATURE_HUB_API_KEY: key } = flagService.settings
  const poll = async (History: boolean) => {
    Object.assign(flagService.flags, { History })
    const headers = { 'x-featurehub': 'storeName=Store%207,width=400' }
    const response = await fetch(`${url}/features?apiKey=${encodeURIComponent(key)}`, { headers })
    return (await response.json())[0].features[0]
  }

  const [before, after] = [await poll(true), await poll(false)]
  expect(after).toMatchObject({ key: 'History', type: 'BOOLEAN', value: false })
  expect(after.version).toBeGreaterThan(before.version)
  expect(flagService.contexts.at(-1)).toEqual({ storeName: 'Store 7', width: '400' })
})
