// For tests that go from the login to the logout against the simulated site.
import { expect, onTestFinished, vi } from 'vitest'
import { sessionStore } from '@/lib/stores'
import { createAppStore } from '@/unit/session/appState'
import { createAuthStore } from '@/unit/session/authState'
import { type LoginRequest, logIn } from '@/unit/session/login'
import { clearSession, logoutUser } from '@/unit/session/logout'
import { loadUnits } from '@/unit/site/loadUnits'
import type { SiteNotice } from '@/unit/site/unitSessions'
import { createUnitsStore } from '@/unit/site/unitsState'
import { resetProxyConfig } from '@/unit/wire/proxy'
import { buildCommandUrl, splitUrl } from '@/unit/wire/urls'
import { USERS } from '../simulator/sites/users'
import type { RunningUnit } from '../simulator/startSite'

/** A fresh window: the three stores, and what the screens do with them. */
export function openPage(proxy = {}) {
  sessionStore.clear()
  const prepareLanguage = vi.fn<(languageName?: string) => void>()
  const app = createAppStore()
  const auth = createAuthStore(null, prepareLanguage)
  const units = createUnitsStore()
  const notices: SiteNotice[] = []
  const dispatch = { app: app.dispatch, auth: auth.dispatch, units: units.dispatch }
  app.dispatch({ type: 'SET_PROXY', payload: JSON.stringify(proxy) })
  const getUser = () =>
    auth.getState().user ?? expect.unreachable(`The login failed: ${auth.getState().loginError}`)

  const page = {
    auth,
    units,
    notices,
    prepareLanguage,
    getUser,
    unitNames: () => units.getState().units.map((unit) => unit.unit_name),
    logIn(unit: RunningUnit, changes?: Partial<LoginRequest>) {
      const { protocol, host: address } = splitUrl(unit.url)
      return logIn(dispatch, { protocol, address, ...USERS.supervisor, ...changes })
    },
    load(isReread = false) {
      const { protocol, xmlBackendIp } = app.getState()
      const url = buildCommandUrl(protocol, xmlBackendIp)
      const showNotice = (notice: SiteNotice) => notices.push(notice)
      return loadUnits(units.dispatch, protocol, getUser(), url, showNotice, isReread)
    },
    async enter(unit: RunningUnit, changes?: Partial<LoginRequest>) {
      await page.logIn(unit, changes)
      await page.load()
      return getUser()
    },
    /** Settles when the units have been told. */
    async logOut() {
      // Begun here, since the store does not tell when the units have answered.
      const ended = clearSession()
      logoutUser(auth.dispatch, units.dispatch, app.dispatch)
      resetProxyConfig()
      await ended
    },
  }
  return page
}

/** Each logged command with the credentials it carried. */
export function summarise(unit: RunningUnit): string[] {
  return unit.log.map(({ action, authHeader, attributes }) => {
    const header = authHeader && (authHeader.startsWith('Basic ') ? 'Basic' : 'token')
    const inBody = ['user', 'password'].filter((name) => name in attributes)
    return [action, header, ...inBody].filter(Boolean).join(' ')
  })
}

/** Gives the call that lets the unit answer. */
export function holdBack(unit: RunningUnit, action: string): () => void {
  let release = () => {}
  const released = new Promise<void>((resolve) => {
    release = resolve
  })
  unit.trouble({ until: released }, { action })
  return release
}

/** Runs a step in which the unit takes a command and never answers, and lets the time pass. */
export async function withSilence(
  unit: RunningUnit,
  action: string,
  step: () => Promise<void>,
  milliseconds = 60_000,
) {
  unit.trouble('no-answer', { action })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const running = step()
  await untilReceived(unit, action)
  await vi.advanceTimersByTimeAsync(milliseconds)
  await running
}

/** For the rest of the test, 100 ms of the simulated site are a second for the program. */
export function slowLine() {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  let seenAt = performance.now()
  const clock = setInterval(() => {
    // By the time that has passed: a busy computer skips turns.
    const now = performance.now()
    vi.advanceTimersByTime(10 * (now - seenAt))
    seenAt = now
  }, 10)
  onTestFinished(() => {
    clearInterval(clock)
    vi.useRealTimers()
  })
}

export function untilReceived(unit: RunningUnit, action: string) {
  return until(() => unit.commands(action).length > 0)
}

function until(condition: () => boolean) {
  return vi.waitUntil(condition, { timeout: 10_000, interval: 10 })
}
