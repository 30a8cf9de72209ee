import { sessionStore } from '@/lib/stores'
import { createAppStore } from '@/unit/session/appState'
import { createAuthStore } from '@/unit/session/authState'
import { logIn } from '@/unit/session/login'
import { SessionKey } from '@/unit/wire/sessionEntries'
import { USERS } from '../../simulator/sites/users'
import type { App } from './fixtures'

export interface Credentials {
  user: string
  password: string
}

/**
 * Opens a route without the login form: Node logs in, and the page finds that session, token
 * included, as if the unit's older interface had left it. It outlasts a reload, but not a logout.
 */
export async function enter(app: App, route = '/', credentials: Credentials = USERS.supervisor) {
  await app.page.addInitScript(
    (entries) => {
      if (location.protocol === 'about:' || sessionStorage.hasEntered) return
      Object.assign(sessionStorage, entries, { hasEntered: true })
    },
    await openSession(app.site.units[0].url, credentials),
  )
  await app.page.goto(`${app.url}#${route}`)
}

async function openSession(unitUrl: string, { user, password }: Credentials) {
  sessionStore.clear()
  const auth = createAuthStore(null)
  const dispatch = { auth: auth.dispatch, app: createAppStore().dispatch, units() {} }
  const { protocol, host: address } = new URL(unitUrl)
  await logIn(dispatch, { protocol, address, user, password })
  if (!auth.getState().user) throw new Error(`The login failed: ${auth.getState().loginError}`)

  sessionStore.set(SessionKey.PASSWORD, password)
  const entries = Object.values(SessionKey).map((key) => [key, sessionStore.get(key)])
  return Object.fromEntries(entries.filter(([, text]) => text !== undefined))
}
