import { sessionStore } from '@/lib/stores'
import { SessionKey } from '@/unit/wire/sessionEntries'
import { USERS } from '../../simulator/sites/users'
import type { RunningUnit } from '../../simulator/startSite'
import { openPage } from '../../testing/openPage'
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
    await openSession(app.site.units[0], credentials),
  )
  await app.page.goto(`${app.url}#${route}`)
}

async function openSession(unit: RunningUnit, credentials: Credentials) {
  const page = openPage()
  await page.logIn(unit, credentials)
  page.getUser()

  sessionStore.set(SessionKey.PASSWORD, credentials.password)
  const entries = Object.values(SessionKey).map((key) => [key, sessionStore.get(key)])
  return Object.fromEntries(entries.filter(([, text]) => text !== undefined))
}
