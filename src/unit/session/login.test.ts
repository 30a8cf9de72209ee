import { afterEach, describe, expect, it, vi } from 'vitest'
import { sessionStore } from '@/lib/stores'
import type { UnitRecord } from '../../../simulator/records'
import { siteForTest } from '../../../simulator/siteForTest'
import { olderSite, oneUnitSite, twoUnitSite } from '../../../simulator/sites/smallSites'
import { USERS } from '../../../simulator/sites/users'
import type { Trouble } from '../../../simulator/trouble'
import { holdBack, openPage, slowLine, summarise, withSilence } from '../../../testing/openPage'
import { endsIdleLogin, setSelectedUnit } from '../site/storedUnits'
import { readUnits } from '../site/unitRecord'
import { XmlErrorCode } from '../wire/errorCodes'
import { isSecurityPopUpPending, listSecurityModeUnits } from '../wire/metadata'
import { SessionKey } from '../wire/sessionEntries'
import { getChangeToken, getSessionTokens } from '../wire/tokens'
import { AccessLevel } from './accessLevel'
import { keepSessionAlive } from './keepAlive'
import { changePassword, type LoginRequest } from './login'
import { clearSession, resetLogoutUser } from './logout'

const { supervisor, expired } = USERS
const BY_LINK = { user: '', password: '' }

vi.setConfig({ testTimeout: 20_000 })
afterEach(() => vi.restoreAllMocks())

describe('from login to logout', () => {
  it.each(['migration', 'enforcing'] as const)(
    'in %s mode, only the login names the user',
    async (security) => {
      const [main, annex] = (await siteForTest(twoUnitSite({ security }, { security }))).units
      const page = openPage()
      await page.enter(main)
      expect(page.unitNames()).toEqual(['Main', 'Annex'])
      expect(page.notices).toEqual([])
      expect(Object.values(SessionKey).map(sessionStore.get).join()).not.toContain(
        supervisor.password,
      )

      await page.logOut()
      const login = 'getauth Basic user password'
      expect(summarise(main)).toEqual([login, 'read_units token', 'session_cmd token'])
      expect(summarise(annex)).toEqual([login, 'read_units token', 'session_cmd token'])
      expect(main.sessions.size + annex.sessions.size).toBe(0)
      expect(Object.values(SessionKey).filter(sessionStore.get)).toEqual([
        'FullLanguage',
        'xmlBackendProtocol',
      ])
    },
  )

  it.each([
    ['a compatible unit', oneUnitSite({ security: 'compatible' }), 'Basic user password'],
    ['an older unit over HTTP', olderSite(), 'user password'],
  ])('on %s, every command names the user', async (_, record, credentials) => {
    const [main] = (await siteForTest(record)).units
    const page = openPage()
    await page.enter(main)
    expect(page.unitNames()).toEqual(['Main'])
    await page.logOut()
    expect(summarise(main)).toEqual([`getauth ${credentials}`, `read_units ${credentials}`])
  })

  it('through the proxy, knows the login unit under two keys and ends every session', async () => {
    const network = { ip: '10.0.0.5', port: '443' }
    const site = await siteForTest(twoUnitSite({ network }, { asksForSecurityLevel: true }))
    const [main, annex] = site.units
    const page = openPage(site.proxy)
    await page.enter(main, { address: '10.0.0.5', ...BY_LINK })

    const [token] = main.sessions.keys()
    expect(getSessionTokens()).toMatchObject({
      'https://10.0.0.5': token,
      'https://10.0.0.5:443': token,
    })
    expect(listSecurityModeUnits()).toEqual(['https://10.0.0.5:443', annex.baseUrl])
    expect(isSecurityPopUpPending()).toBe(true)

    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
    annex.trouble('http-500', { action: 'log_out' })
    await page.logOut()
    expect(main.commands('log_out')).toHaveLength(2)
    expect(annex.commands('session_cmd')).toMatchObject([{ proxyUser: supervisor.user }])
    expect(main.sessions.size + annex.sessions.size).toBe(0)
    expect(warn).toHaveBeenCalledOnce()
  })

  it('a logout held up by one unit leaves the next login alone', async () => {
    const site = await siteForTest(twoUnitSite())
    const [main, annex] = site.units
    const page = openPage(site.proxy)
    await page.enter(main, BY_LINK)
    const release = holdBack(annex, 'log_out')
    const logout = clearSession()

    await page.enter(main, BY_LINK)
    const tokens = getSessionTokens()
    release()
    await logout
    expect(main.commands('session_cmd')).toHaveLength(1)
    expect(getSessionTokens()).toEqual(tokens)
    await expect(readUnits(main.url, null)).resolves.toMatchObject({ unit_name: 'Main' })
  })
})

describe('a login', () => {
  it("takes over the user's language", async () => {
    const users = [{ ...supervisor, language: 'German' }]
    const [main] = (await siteForTest(oneUnitSite({ users }))).units
    const page = openPage()
    await page.enter(main)
    expect(page.prepareLanguage).toHaveBeenCalledExactlyOnceWith('German')
    expect(main.commands('read_units')[0]?.attributes.lang).toBe('ger')
  })

  it.each<[string, Partial<LoginRequest>, Trouble | null]>([
    ['t2258', { password: 'wrong' }, null],
    ['t3117', { requiredLevel: AccessLevel.STOREMANAGER }, null],
    ['t5344', { user: 'Łukasz' }, null],
    ['t5344', { password: '5€ 😀' }, null],
    ['Busy', {}, { error: XmlErrorCode.SYSTEM_BUSY, message: 'Busy' }],
    ['t2259', {}, 'broken-xml'],
    ['t2259', {}, 'closed-connection'],
  ])('fails with %s for %j %j, and stores nothing', async (loginError, request, trouble) => {
    const [main] = (await siteForTest(oneUnitSite())).units
    if (trouble) main.trouble(trouble)
    const page = openPage()
    await page.logIn(main, request)
    expect(page.auth.getState()).toMatchObject({ user: null, loginError, loginState: 'done' })
    expect([sessionStore.get(SessionKey.USER), getSessionTokens()]).toEqual([undefined, {}])
  })

  it.each([
    ['enforcing', 't5347'],
    ['migration', 't2258'],
  ] as const)('over HTTP, refused by a unit in %s mode, fails with %s', async (security, text) => {
    const site = { ...oneUnitSite({ security }), protocol: 'http:' as const }
    const [main] = (await siteForTest(site)).units
    const page = openPage()
    await page.logIn(main, { password: 'wrong' })
    expect(page.auth.getState()).toMatchObject({ user: null, loginError: text })
  })

  it('works at once on a unit whose metadata could not be read before', async () => {
    const [main] = (await siteForTest(oneUnitSite({ security: 'enforcing' }))).units
    main.trouble('closed-connection', { action: 'metadata.json', times: 1 })
    const page = openPage()
    await page.enter(main)
    expect(page.unitNames()).toEqual(['Main'])
  })

  it('works on a strict unit that needs longer for its metadata than the login waits', async () => {
    const [main] = (await siteForTest(oneUnitSite({ security: 'enforcing' }))).units
    main.trouble({ delay: 400 }, { action: 'metadata.json', times: Number.POSITIVE_INFINITY })
    slowLine()
    const page = openPage()
    await page.enter(main)
    expect(page.unitNames()).toEqual(['Main'])
  })

  it('gives up on a silent unit after a minute', async () => {
    const [main] = (await siteForTest(oneUnitSite())).units
    const page = openPage()
    await withSilence(main, 'getauth', () => page.logIn(main))
    expect(page.auth.getState().loginError).toBe('t2259')
  })

  it('lets an expired password be changed, by the change token', async () => {
    const [main] = (
      await siteForTest(oneUnitSite({ security: 'enforcing', strongPasswords: true }))
    ).units
    const page = openPage()
    const change = async (password: string) => {
      await changePassword(page.auth.dispatch, expired.user, expired.password, password, main.url)
      return [page.auth.getState().changePasswordResponse, Boolean(getChangeToken())]
    }
    await page.logIn(main, expired)
    expect(page.auth.getState()).toMatchObject({
      user: null,
      loginError: 't3171',
      strongPassword: '1',
    })
    expect(await change('weak')).toEqual(['t3179', true])
    expect(await change('Strong-123')).toEqual(['t3178', false])

    await page.enter(main, { user: expired.user, password: 'Strong-123' })
    expect(page.unitNames()).toEqual(['Main'])
  })

  it.each(['enforcing', 'compatible'] as const)(
    'in %s mode, a password is changed also when the browser asks for it twice',
    async (security) => {
      const [main] = (await siteForTest(oneUnitSite({ security }))).units
      const page = openPage()
      await page.logIn(main, expired)
      main.trouble({ repeatedAfter: 0 }, { action: 'change_password' })
      const { user, password } = expired
      await changePassword(page.auth.dispatch, user, password, 'Strong-123', main.url)
      expect(page.auth.getState().changePasswordResponse).toBe('t3178')
    },
  )

  it('keeps no change token in compatible mode', async () => {
    const [main] = (await siteForTest(oneUnitSite({ security: 'compatible' }))).units
    main.trouble({ reply: '<resp error="0" authtype="-1" session_token="t"/>' })
    const page = openPage()
    await page.logIn(main)
    expect([page.auth.getState().loginError, getChangeToken()]).toEqual(['t3171', undefined])
  })

  it('carries neither change token, user nor units of a former login to another site', async () => {
    const [first] = (await siteForTest(oneUnitSite())).units
    const [second] = (await siteForTest(oneUnitSite({ name: 'Other' }))).units
    const page = openPage()
    await page.logIn(first, expired)
    await page.enter(second)
    expect(page.unitNames()).toEqual(['Other'])

    const login = page.logIn(first)
    expect([page.auth.getState().user, page.unitNames()]).toEqual([null, []])
    await login
  })

  it('forgets the unit that a screen had selected when the page was reloaded', async () => {
    const [main] = (await siteForTest(oneUnitSite())).units
    const page = openPage()
    setSelectedUnit({ unit_addr: '3' })
    await page.enter(main)
    // Else the polls of the login unit would go unmarked, and its session never time out.
    expect(endsIdleLogin({ unit_addr: '0' })).toBe(true)
  })

  it('works again after the unit has dropped the session', async () => {
    const [main] = (await siteForTest(oneUnitSite({ security: 'enforcing' }))).units
    const page = openPage()
    await page.enter(main)
    resetLogoutUser(page.auth.dispatch)
    expect(Object.keys(getSessionTokens())).toEqual([main.baseUrl])

    await page.enter(main)
    expect(page.unitNames()).toEqual(['Main'])
    expect(main.commands('session_cmd')).toEqual([])
  })
})

it.each<[Partial<UnitRecord>, number]>([
  [{ installationVersion: '4.0' }, 1],
  [{ installationVersion: '3.9' }, 0],
  [{ installationVersion: '10.2' }, 0],
  [{ security: 'compatible' }, 0],
])('keeping the session of %j alive sends %i commands', async (changes, count) => {
  const [main] = (await siteForTest(oneUnitSite(changes))).units
  const page = openPage()
  await page.enter(main)
  const fetchSpy = vi.spyOn(globalThis, 'fetch')
  keepSessionAlive(main.url, page.auth.getState().user)
  expect(fetchSpy).toHaveBeenCalledTimes(count)
})
