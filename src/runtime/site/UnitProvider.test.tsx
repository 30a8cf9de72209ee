import { type ReactNode, StrictMode } from 'react'
import useSWR, { SWRConfig } from 'swr'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import { sessionStore } from '@/lib/stores'
import { KEEP_ALIVE_INTERVAL } from '@/unit/session/keepAlive'
import { logIn } from '@/unit/session/login'
import { logoutUser } from '@/unit/session/logout'
import { setUnitMetadata } from '@/unit/wire/metadata'
import { XmlError } from '@/unit/wire/xmlError'
import { XmlErrorCacheProvider } from '../request-cache/XmlErrorCacheProvider'
import { AppStateProvider, useApp } from '../session/AppStateProvider'
import { AuthProvider, useAuth } from '../session/AuthProvider'
import { useSessionKeepAlive } from '../session/keepAlive'
import { UnitProvider, useUnit, useUnitPreferences } from './UnitProvider'

// The road itself is tested in Node against the simulated site. Here: what React adds to it.
const USER = { user: 'Ann', password: 'secret', authtype: '1' }
const NETWORKS = ['unit', 'unit_internet'].flatMap((list) => [
  `<${list} addr="0" ip="main.test" port="443"/>`,
  `<${list} addr="1" ip="annex.test" port="443"/>`,
])
let sent: string[]
let isUnanswered: (command: string) => boolean
let macAddr: string

beforeEach(() => {
  sessionStore.clear()
  sent = []
  isUnanswered = () => false
  macAddr = '00005E00530A'
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    if (!body) return Response.json({})
    const unit = url.includes('main') ? 'main' : 'annex'
    const action = decodeURIComponent(String(body)).match(/(?:action|session_cmd)="(\w+)"/)?.[1]
    sent.push(`${unit} ${action}`)
    if (isUnanswered(`${unit} ${action}`)) throw new TypeError('Failed to fetch')
    const fields =
      unit === 'main' ? 'unit_addr="0" session_token="t"' : 'unit_addr="1" authorization="0"'
    return new Response(
      `<resp error="0" authtype="1" tempunits="C" macAddr="${macAddr}" ${fields}>${NETWORKS.join('')}</resp>`,
    )
  })
})

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

async function logInToSite() {
  const rendered = await renderHook(
    () => ({ app: useApp(), auth: useAuth(), site: useUnit(), preferences: useUnitPreferences() }),
    {
      wrapper: ({ children }) => (
        <StrictMode>
          <AuthProvider>
            <AppStateProvider>
              <UnitProvider>{children}</UnitProvider>
            </AppStateProvider>
          </AuthProvider>
        </StrictMode>
      ),
    },
  )
  const { result } = rendered
  const { app, auth, site } = result.current
  void logIn(
    { app: app[1], auth: auth.dispatch, units: site.dispatch },
    { protocol: 'https:', address: 'main.test', ...USER },
  )
  await expect.poll(() => result.current.site.loadState).toBe('done')
  return rendered
}

it('loads the site once for a login and ends it once, also where React runs things twice', async () => {
  const { result, act } = await logInToSite()
  const { app, auth, site } = result.current
  const { units, getFirstValidUrl } = result.current.site
  expect(units.map(getFirstValidUrl)).toEqual([
    'https://main.test/xml.cgi',
    'https://annex.test:443/xml.cgi',
  ])
  expect(result.current.preferences.temperature).toBe('C')
  await expect.element(page.getByText('https://annex.test:443 did not accept')).toBeVisible()

  await act(() => logoutUser(auth.dispatch, site.dispatch, app[1]))
  expect(result.current.site.units).toEqual([])
  expect(sent).toEqual([
    'main getauth',
    'main read_units',
    'annex getauth',
    'annex read_units',
    // One for each of its two base URLs.
    'main clear',
    'main clear',
  ])
  await expect.poll(() => sessionStorage.getItem('sessionToken')).toBeNull()
})

it('ends the login when the site is read again, and another store answers', async () => {
  const { result, act } = await logInToSite()
  macAddr = '00005E00530B'
  await act(() => result.current.site.dispatch({ type: 'RECONNECT' }))
  await expect.poll(() => result.current.auth.user).toBeNull()
})

it('tells of a failed login to a unit in the words of the user', async () => {
  isUnanswered = (command) => command === 'annex getauth'
  await logInToSite()
  const told = page.getByText(
    'The login to the unit https://annex.test:443 failed: No valid answer',
  )
  await expect.element(told).toBeVisible()
})

describe('the keep-alive', () => {
  async function showLongOperation(version: string) {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
    setUnitMetadata('http://main.test', { 'Installation-version': version })
    const wrapper = ({ children }: { children: ReactNode }) => (
      <SWRConfig value={{ provider: () => new Map() }}>
        <AuthProvider user={{ ...USER }}>
          <AppStateProvider presetState={{ xmlBackendIp: 'main.test' }}>
            {children}
          </AppStateProvider>
        </AuthProvider>
      </SWRConfig>
    )
    return renderHook(useSessionKeepAlive, { wrapper })
  }

  it('goes on at its interval after a failure, and ends with its screen', async () => {
    isUnanswered = () => true
    const { act, unmount } = await showLongOperation('4.0')
    await vi.waitUntil(() => sent.length > 0)
    const atStart = sent.length
    for (let turn = 0; turn < 3; turn++) {
      // React has to draw each failure before the next turn is set.
      await act(() => vi.advanceTimersByTimeAsync(100))
      await act(() => vi.advanceTimersByTimeAsync(KEEP_ALIVE_INTERVAL))
    }
    expect(sent.slice(atStart)).toEqual(Array(3).fill('main read_units'))

    await unmount()
    await vi.advanceTimersByTimeAsync(2 * KEEP_ALIVE_INTERVAL)
    expect(sent).toHaveLength(atStart + 3)
  })

  it('leaves a unit of version 3 alone', async () => {
    await showLongOperation('3.9')
    await vi.advanceTimersByTimeAsync(2 * KEEP_ALIVE_INTERVAL)
    expect(sent).toEqual([])
  })
})

it('reports the cached reads that a unit refused, and no other failure', async () => {
  function Reader({ error }: { error: Error }) {
    useSWR(error.message, () => Promise.reject(error), { shouldRetryOnError: false })
    return null
  }
  await render(
    <XmlErrorCacheProvider>
      <Reader error={new Error('Network down')} />
      <Reader error={new XmlError({ code: 15, message: 'Failed authorization' })} />
      <Reader error={new XmlError({ code: 500, message: 'Its own words' })} />
    </XmlErrorCacheProvider>,
  )
  await expect.element(page.getByText('The unit refused access.')).toBeVisible()
  await expect.element(page.getByText('Its own words')).toBeVisible()
  expect(page.getByText('An error occurred').elements()).toHaveLength(2)
})
