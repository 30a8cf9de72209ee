import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { sessionStore } from '@/lib/stores'
import { getProxyConfig } from '../wire/proxy'
import { getSessionTokens } from '../wire/tokens'
import { AccessLevel, hasAccessLevel } from './accessLevel'
import { isValidAddress } from './address'
import { createAppStore } from './appState'
import { createAuthStore } from './authState'
import { readUserFromSession } from './user'

beforeEach(() => sessionStore.clear())
afterEach(() => vi.unstubAllGlobals())

it.each([
  ['SUPERVISOR', ['1', '4194303', '16777215'], ['16777216', '4294967297', '-2', 'x', '']],
  ['STOREMANAGER', ['446208', '256', '4194304'], ['1', '4194303']],
] as const)('the level %s admits %j and refuses %j', (level, admitted, refused) => {
  const passing = [...admitted, ...refused].filter((mask) =>
    hasAccessLevel(mask, AccessLevel[level]),
  )
  expect(passing).toEqual(admitted)
})

it.each([
  ['10.0.0.5:65535', true, true],
  ['010.0.0.5:', true, true],
  ['store.example.com:8080', true, false],
  ['httpd.example.com', true, false],
  ['10.0.0.256', false, false],
  ['10.0.0.5:65536', false, false],
  ['0', false, false],
  ['', false, false],
  ['two words', false, false],
])('%j is an address: %s, a numeric one: %s', (address, isValid, isNumeric) => {
  expect([isValidAddress(address), isValidAddress(address, false)]).toEqual([isValid, isNumeric])
})

describe('the application state', () => {
  it.each([
    [{ protocol: 'https:', host: '10.0.0.5:8443' }, 'https:', '10.0.0.5:8443'],
    [{ protocol: 'https:', host: 'app.example.com' }, 'https:', ''],
    [{ protocol: 'file:', host: '' }, 'http:', ''],
  ])('starts on the page %j with %s and %j', (location, protocol, xmlBackendIp) => {
    vi.stubGlobal('location', location)
    expect(createAppStore().getState()).toMatchObject({ protocol, xmlBackendIp })
  })

  it('keeps the proxy over a reload, but never its token', () => {
    const record = { proxyAddress: 'proxy.test', token: 'secret', ipAddress: '10.0.0.5', port: 443 }
    createAppStore().dispatch({ type: 'SET_PROXY', payload: JSON.stringify(record) })
    expect(getProxyConfig().token).toBe('secret')
    expect(sessionStore.get('smProxy')).not.toContain('secret')

    expect(createAppStore().getState().xmlBackendIp).toBe('10.0.0.5:443')
    expect(getProxyConfig()).toMatchObject({ proxyEnabled: true, token: undefined })
    expect(createAppStore('10.0.0.6').getState().xmlBackendIp).toBe('10.0.0.6')
  })

  it.each([
    '{}',
    'null',
    'not json',
    '{"proxyAddress":"a.test/x","token":"t","ipAddress":"10.0.0.5"}',
  ])('takes %s as no proxy', (payload) => {
    const store = createAppStore()
    store.dispatch({ type: 'SET_PROXY', payload: '{"proxyAddress":"proxy.test"}' })
    store.dispatch({ type: 'SET_PROXY', payload })
    expect(store.getState().proxy).toEqual({})
    expect(getProxyConfig().proxyEnabled).toBe(false)
  })
})

it.each([
  ['forgets the session of a login that was never ended', {}, false],
  [
    "keeps a unit's own, beside its older interface",
    { unitXMLURL: 'https://10.0.0.5/xml.cgi' },
    true,
  ],
  ['keeps that of a user whom the older interface hands over', { Password: 'p' }, true],
])('a page that opens %s', (_, placed, isKept) => {
  const session = {
    AuthLevel: '1',
    sessionToken: '{"https://10.0.0.5":"t"}',
    sessionTokenChange: 'c',
  }
  for (const [key, value] of Object.entries({ User: 'Ana', ...session, ...placed })) {
    sessionStore.set(key, value)
  }
  createAuthStore()
  const left = Object.keys(session).filter(sessionStore.get)
  expect(left).toEqual(isKept ? Object.keys(session) : [])
})

it('restores only a user whose password the older interface left, and keeps the language', () => {
  const entries = { AuthLevel: '1', User: 'Ana', Language: 'esp', FullLanguage: 'Spanish (Spain)' }
  for (const [key, value] of Object.entries(entries)) sessionStore.set(key, value)
  expect(readUserFromSession()).toBeNull()

  sessionStore.set('Password', '')
  const prepareLanguage = vi.fn()
  const { getState, dispatch } = createAuthStore(null, prepareLanguage)
  const user = getState().user ?? expect.unreachable()
  dispatch({ type: 'LOGIN_USER_SUCCESS', payload: { ...user, skipSessionTokenAddition: true } })

  expect(getState().user).toMatchObject({ language: 'esp', fullLanguage: 'Spanish (Spain)' })
  // Not the three-letter code, which is no name.
  expect(prepareLanguage).toHaveBeenCalledExactlyOnceWith('Spanish (Spain)')
  expect(getSessionTokens()).toEqual({})
})
