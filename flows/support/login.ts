import { USERS } from '../../simulator/sites/users'
import type { App } from './fixtures'

/** Opens a route with a session that the unit's older interface has left behind: no login page. */
export async function openWithStoredSession({ page, site, url }: App, route = '/') {
  const { user, password, authtype } = USERS.supervisor
  const { host, protocol } = new URL(site.units[0].url)
  await page.addInitScript((entries) => Object.assign(sessionStorage, entries), {
    User: user,
    Password: password,
    AuthLevel: authtype,
    xmlBackendIp: host,
    xmlBackendProtocol: protocol,
  })
  await page.goto(`${url}#${route}`)
}
