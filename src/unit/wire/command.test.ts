import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { sessionStore } from '@/lib/stores'
import { getUnitUrl } from '../site/unitUrls'
import { sendMultiB64Command, sendXmlCommand } from './command'
import { canLogInWith } from './credentials'
import { getUnitMetadata, probeUnitMetadata, setUnitMetadata } from './metadata'
import { buildProxyRequest, getProxyConfig, resetProxyConfig, setProxyConfig } from './proxy'
import { setChangeToken, setSessionToken } from './tokens'

// These tests look at the request as it leaves, down to its blanks; none is really sent.
const fetchMock = vi.fn<typeof fetch>()
const HTTPS = 'https://unit.test'
const HTTP = 'http://unit.test'
const PROXY = { proxyAddress: 'proxy.test:8443', token: 'bearer', deviceGuid: 'd', siteId: null }

beforeEach(() => {
  sessionStore.clear()
  resetProxyConfig()
  vi.stubGlobal('fetch', fetchMock)
  fetchMock.mockReset().mockImplementation(async () => new Response('<resp error="0"/>'))
})

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

describe('credentials', () => {
  const KEPT = '<cmd user="Ann" password="a&amp;b"/>'
  const CUT = '<cmd  />'

  it.each([
    [HTTPS, 'held', 'change', true, 'held', CUT],
    [HTTPS, null, 'change', true, 'change', KEPT],
    [HTTPS, null, null, true, `Basic ${btoa('Ann:a&amp;b')}`, KEPT],
    [HTTPS, null, null, false, null, KEPT],
    [HTTP, 'held', 'change', true, null, CUT],
    [HTTP, null, 'change', true, null, KEPT],
  ])(
    '%s, token %s, change token %s, build number %s',
    async (base, token, change, hasBuild, header, body) => {
      setSessionToken(base, token)
      if (change) setChangeToken(change)
      setUnitMetadata(base, hasBuild ? { build_number: null } : {})
      await send(base, { user: 'Ann', password: 'a&b' })
      expect(lastRequest().headers.get('rzhm-auth')).toBe(header)
      expect(lastRequest().body).toBe(body)
    },
  )

  it.each([
    [HTTPS, true, 'Müller ÿ', true],
    [HTTPS, true, 'Łukasz', false],
    [HTTPS, false, 'Łukasz', true],
    [HTTP, true, 'Łukasz', true],
  ])('at %s, build number %s, "%s" can log in: %s', (base, hasBuild, name, canLogIn) => {
    setUnitMetadata(base, hasBuild ? { build_number: null } : {})
    expect(canLogInWith(`${base}/xml.cgi`, name)).toBe(canLogIn)
  })

  it.each([
    [{ user: 'Ann', old_password: 'old', password: 'new' }, `Basic ${btoa('Ann:old')}`],
    [{ auth: 'ready', user: 'Ann', password: 'p' }, 'Basic ready'],
    [{ user: 'Ann', password: 'x auth=', lang: 'eng' }, `Basic ${btoa('Ann:x auth=')}`],
    [{ user: 'Ann', password: '' }, null],
  ])('makes the Basic credential of %j', async (attributes, header) => {
    setUnitMetadata(HTTPS, { build_number: 1 })
    await send(HTTPS, attributes)
    expect(lastRequest().headers.get('rzhm-auth')).toBe(header)
  })

  it('sends nothing when the Basic credential cannot be made', async () => {
    setUnitMetadata(HTTPS, { build_number: 1 })
    await expect(send(HTTPS, { user: 'Ann', password: '€' })).rejects.toThrow()
    expect(fetchMock).not.toHaveBeenCalled()
  })

  it('cuts only the two attributes themselves, and keeps the first token', async () => {
    setSessionToken(HTTPS, null)
    setSessionToken(HTTPS, 'first')
    setSessionToken(HTTPS, 'second')
    await send(HTTPS, { name: 'a user=', user: 'Ann', old_password: 'old', password: 'new' })
    expect(lastRequest().body).toBe('<cmd name="a user="  old_password="old" />')
    expect(lastRequest().headers.get('rzhm-auth')).toBe('first')
  })
})

describe('sending', () => {
  it('posts the percent-encoded command as a form', async () => {
    await send(HTTP, { name: 'é +' })
    expect(fetchMock.mock.lastCall).toMatchObject([
      `${HTTP}/xml.cgi`,
      {
        method: 'POST',
        credentials: 'same-origin',
        headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
        body: '%3Ccmd%20name%3D%22%C3%A9%20%2B%22%2F%3E',
      },
    ])
  })

  it('puts a run of b64 elements into the command, also after a value that holds "/>"', async () => {
    const multipleB64 = '<b64>QQ==</b64><b64>Qg==</b64>'
    await sendMultiB64Command({
      url: `${HTTP}/xml.cgi`,
      attributes: { password: 'a/>' },
      multipleB64,
    })
    expect(lastRequest().body).toBe(`<cmd password="a/>">${multipleB64}</cmd>`)
  })

  it('waits for no timer before a large body', { timeout: 5000 }, async () => {
    // A hidden window runs them only once a second, and an upload is made of such bodies.
    vi.useFakeTimers()
    await send(HTTP, { file: 'x'.repeat(1_100_000) })
    expect(fetchMock).toHaveBeenCalledOnce()
  })

  it.each([
    [{ status: 500, statusText: 'Broken' }, 'Broken'],
    [{ status: 502 }, 'HTTP 502'],
    [{ status: 401, statusText: 'Unauthorized' }, 'Who are you?'],
  ])('fails on %j with %j', async (init, message) => {
    fetchMock.mockResolvedValue(new Response('<resp error="100">Who are you?</resp>', init))
    await expect(send(HTTP, {})).rejects.toThrow(message)
  })
})

it.each([{}, PROXY])(
  'sends nothing to a unit without a known address, with the proxy %j',
  async (proxy) => {
    setProxyConfig(proxy)
    const sending = sendXmlCommand({ url: getUnitUrl(HTTPS, { unit_addr: '7' }), attributes: {} })
    await expect(sending).rejects.toThrow('unit 7')
    expect(fetchMock).not.toHaveBeenCalled()
  },
)

describe('the proxy', () => {
  const locatorOf = (url: string) => atob(url.replace('https://proxy.test:8443/sm-xmlv2?q=', ''))

  it("takes the command, with its own token beside the unit's", async () => {
    setProxyConfig(PROXY)
    setSessionToken(`${HTTPS}:443`, 'held')
    await send(`${HTTPS}:443`, {})
    const { url, headers, credentials } = lastRequest()
    expect(locatorOf(url)).toBe('{"address":"unit.test:443","deviceGuid":"d","siteId":null}')
    expect(credentials).toBe('include')
    expect(Object.fromEntries(headers)).toEqual({
      authorization: 'Bearer bearer',
      'rzhm-auth': 'held',
      'content-type': 'application/xml',
    })
  })

  it('gets no password of a login that a link has ended', async () => {
    setProxyConfig(PROXY)
    await expect(send(HTTPS, { user: 'ann', password: 'secret' })).rejects.toThrow('has ended')
    expect(fetchMock).not.toHaveBeenCalled()
    await send(HTTPS, { user: '', password: '' })
    expect(fetchMock).toHaveBeenCalledOnce()
  })

  it('serves the files of an HTTP unit over HTTPS', () => {
    const unitUrl = `${HTTP}:81/xml.cgi`
    expect(buildProxyRequest(unitUrl, 'history.pge')).toEqual({
      url: `${HTTP}:81/history.pge`,
      headers: {},
    })
    const { url, headers } = buildProxyRequest(unitUrl, 'history.pge', PROXY)
    expect(locatorOf(url)).toBe(
      '{"request":"history.pge","address":"unit.test:81","deviceGuid":"d"}',
    )
    expect(headers).toEqual({ authorization: 'Bearer bearer' })
  })

  it.each([
    'proxy.test/path',
    'proxy.test@evil.test',
    'https://proxy.test',
    'a.test?x=',
    'a.test\n',
    '',
  ])('is off for the address %j', (proxyAddress) => {
    setProxyConfig({ ...PROXY, proxyAddress })
    expect(getProxyConfig()).toMatchObject({ proxyEnabled: false, token: null })
  })
})

describe('the metadata probe', () => {
  it('stores null for a page that is not JSON', async () => {
    fetchMock.mockResolvedValue(new Response('<html></html>'))
    await probeUnitMetadata(`${HTTP}/xml.cgi`)
    expect(getUnitMetadata(HTTP)).toBeNull()
  })

  it('gives up after three seconds', async () => {
    vi.useFakeTimers()
    fetchMock.mockImplementation(
      (_url, init) => new Promise((_, reject) => init?.signal?.addEventListener('abort', reject)),
    )
    void probeUnitMetadata(`${HTTP}/xml.cgi`)
    await vi.advanceTimersByTimeAsync(2999)
    expect(getUnitMetadata(HTTP)).toBeUndefined()
    await vi.advanceTimersByTimeAsync(1)
    expect(getUnitMetadata(HTTP)).toBeNull()
  })
})

function send(baseUrl: string, attributes: Record<string, string | undefined>) {
  return sendXmlCommand({ url: `${baseUrl}/xml.cgi`, attributes })
}

function lastRequest() {
  const [url, init] = fetchMock.mock.lastCall ?? []
  return {
    url: String(url),
    headers: new Headers(init?.headers),
    body: decodeURIComponent(String(init?.body)),
    credentials: init?.credentials,
  }
}
