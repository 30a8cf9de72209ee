import { requestPath } from '../http/exchange'
import { LOOPBACK, listen } from '../http/listen'
import type { Site } from '../state'
import { networkOf } from '../topics/units'
import { CONTAINER_PATH, createBlobStore } from './blobStore'
import { PROXY_ACCOUNT, serveProxy, serveProxyUser } from './cloudProxy'
import { createFlagService, FLAG_SERVICE_KEY } from './flagService'
import { createUpdateServer } from './updateServer'

export type Neighbours = Awaited<ReturnType<typeof startNeighbours>>

/** The services around a site, all on one port. */
export async function startNeighbours(site: Site, wishedPort?: number) {
  const blobStore = createBlobStore()
  const flagService = createFlagService()
  const updateServer = createUpdateServer()

  const { port, stop } = await listen((request, response) => {
    const path = requestPath(request)
    const tenant = /^\/tenants\/([^/]+)\/users\/me$/.exec(path)?.[1]
    if (tenant) return serveProxyUser(site, tenant, request, response)
    if (path === '/sm-xmlv2') return serveProxy(site, request, response)
    if (path === '/features') return flagService.serve(request, response)
    if (path.startsWith(CONTAINER_PATH)) return blobStore.serve(request, response)
    return updateServer.serve(request, response)
  }, wishedPort)

  const host = `${LOOPBACK}:${port}`
  // Plain HTTP needs no accepted certificate, and browsers let even HTTPS pages reach loopback so.
  const url = `http://${host}`
  const loginUnit = site.units.map((unit) => networkOf(unit, unit.record.network))[0]
  const proxy = {
    ...PROXY_ACCOUNT,
    proxyAddress: host,
    protocol: site.record.protocol ?? 'https:',
    ipAddress: loginUnit?.ip,
    port: String(loginUnit?.port),
  }

  return {
    /** The settings that the cloud portal hands to the pages. */
    proxy,
    /** Added to the pages' address, it logs in through the proxy. */
    proxyQuery: `?proxy=${encodeURIComponent(btoa(JSON.stringify(proxy)))}`,
    expireProxyToken() {
      site.hasTokenExpired = true
    },
    /** For the next link of the portal, which is the same here. */
    renewProxyToken() {
      site.hasTokenExpired = false
    },
    blobStore: Object.assign(blobStore.controls, {
      /** Page settings that keep the views there. */
      settings: {
        SCADA_STORAGE: 'azure',
        AZURE_ACCOUNT: host,
        AZURE_TOKEN: blobStore.controls.token,
      },
    }),
    flagService: {
      flags: flagService.flags,
      contexts: flagService.contexts,
      /** Page settings that make the pages ask it. */
      settings: { FEATURE_HUB_URL: url, FEATURE_HUB_API_KEY: FLAG_SERVICE_KEY },
    },
    updateServer: Object.assign(updateServer.controls, { url }),
    /** Page settings that point at the update servers and the user service. */
    settings: { UPDATE_SERVER_URL: url, FILE_DOWNLOAD_SERVER_URL: url, PROXY_USER_API_URL: host },
    stop,
  }
}
