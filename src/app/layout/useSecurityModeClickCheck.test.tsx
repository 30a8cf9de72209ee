/*
 * Checks which units the hook tells of the user's presence, and how often. Each test sets the
 * units' security modes, mounts the hook through listen, fires events at chosen times with actAt
 * and compares the addresses that told collects from a stubbed fetch. Modes, tokens and the
 * selected unit are state shared between tests, so they are set or cleared around each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { AuthProvider } from '@/runtime/session/AuthProvider'
import { removeSelectedUnit, setSelectedUnit } from '@/unit/site/storedUnits'
import { SecurityMode, setUnitMetadata } from '@/unit/wire/metadata'
import { clearSessionTokens, setSessionToken } from '@/unit/wire/tokens'
import { useSecurityModeClickCheck } from './useSecurityModeClickCheck'

const LOGIN_UNIT = 'http://main.test'
const OTHER_UNIT = 'http://annex.test'
const { MIGRATION, COMPATIBLE } = SecurityMode

// Fixes the login unit's address, so that the hook does not depend on the app state that would
// supply it.
vi.mock('@/runtime/session/useXmlUrl', () => ({
  useXmlUrl: () => ({ url: 'http://main.test/xml.cgi' }),
}))
beforeEach(() => {
  setUnitMetadata(LOGIN_UNIT, { mode: { security: MIGRATION } })
  setUnitMetadata(OTHER_UNIT, { mode: { security: MIGRATION } })
})
afterEach(() => {
  removeSelectedUnit()
  clearSessionTokens()
  vi.restoreAllMocks()
})

/**
 * The stubbed fetch rejects, so no request leaves the page and the hook has to swallow the
 * failure. The user is needed too, as the hook does not listen without one.
 */
async function listen() {
  const send = vi.spyOn(window, 'fetch').mockRejectedValue(new Error('away'))
  const clock = vi.spyOn(performance, 'now')
  const { unmount } = await renderHook(useSecurityModeClickCheck, {
    wrapper: ({ children }) => (
      <AuthProvider user={{ user: 'Ann', password: 'p', authtype: '255' }}>{children}</AuthProvider>
    ),
  })
  return {
    unmount,
    actAt(time: number, event: Event = new PointerEvent('pointerdown', { bubbles: true })) {
      clock.mockReturnValue(time)
      document.body.dispatchEvent(event)
    },
    async told() {
      // A whole timer turn lets pending promise steps run first, so requests that start a little
      // after the event are counted.
      await new Promise((resolve) => setTimeout(resolve))
      return send.mock.calls.map(([url]) => `${url}`.replace('/xml.cgi', ''))
    },
  }
}

test('it tells at most once in ten seconds, of whatever reaches the page', async () => {
  // Stops the wheel event at the document on its way down. The hook still hears it, because the
  // window's capture listeners run earlier.
  const swallow = (event: Event) => event.stopPropagation()
  document.addEventListener('wheel', swallow, true)
  const { unmount, actAt, told } = await listen()

  // Time 0 is told, as nothing was told before; 10 and 9_999 fall within the pause. At 10_000 the
  // difference is no longer below the limit, so that counts, as does 20_000. The event at 30_000
  // comes after the unmount, which leaves three.
  for (const time of [0, 10, 9_999]) actAt(time)
  actAt(10_000, new KeyboardEvent('keydown', { key: 'a', bubbles: true }))
  actAt(20_000, new WheelEvent('wheel', { bubbles: true }))
  await unmount()
  actAt(30_000)
  document.removeEventListener('wheel', swallow, true)

  expect(await told()).toEqual([LOGIN_UNIT, LOGIN_UNIT, LOGIN_UNIT])
})

test.each([
  [MIGRATION, MIGRATION, [LOGIN_UNIT, OTHER_UNIT]],
  [COMPATIBLE, MIGRATION, [OTHER_UNIT]],
  [MIGRATION, COMPATIBLE, [LOGIN_UNIT]],
  [undefined, undefined, []],
])(
  'of a login unit in mode %s and a selected one in mode %s, it tells %j',
  async (login, selected, units) => {
    setUnitMetadata(LOGIN_UNIT, { mode: { security: login } })
    setUnitMetadata(OTHER_UNIT, { mode: { security: selected } })
    setSelectedUnit({ unit_addr: '1', url: `${OTHER_UNIT}/xml.cgi` })
    const { actAt, told } = await listen()
    actAt(0)
    expect(await told()).toEqual(units)
  },
)

test('a unit whose metadata never came is told, too, if it has opened a session', async () => {
  // With no mode known, the session token alone decides. The undefined row above has no token and
  // expects silence.
  setUnitMetadata(LOGIN_UNIT, null)
  setSessionToken(LOGIN_UNIT, 'token')
  const { actAt, told } = await listen()
  actAt(0)
  expect(await told()).toEqual([LOGIN_UNIT])
})
