import type { IncomingMessage, ServerResponse } from 'node:http'
import { allowCrossOrigin, header, send, sendJson, sendNotFound } from '../http/exchange'
import { LOOPBACK } from '../http/listen'
import { AUTH_HEADER, COMMAND_HEADERS, serveCommand, serveFile } from '../serveUnit'
import { isAway, type Site, type Unit } from '../state'
import { networkOf } from '../topics/units'

const PROXY_USER = {
  id: 'c7a1e0f2-user',
  email: 'technician@example.com',
  company: 'Northfield Cooling Service',
  permissions: ['site.read', 'site.write'],
}

/** What the cloud portal knows the site by, and the token it hands to the pages. */
export const PROXY_ACCOUNT = {
  siteId: 'site-7',
  deviceGuid: '5d0c3f0e-7b1a-4a52-9c60-000000000007',
  companyGuid: '0b9f6a44-21de-4c8e-8a17-000000000001',
  token: [{ alg: 'none' }, { sub: PROXY_USER.id }, 'simulated']
    .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
    .join('.'),
}

interface Locator {
  address?: string
  deviceGuid?: string
  companyGuid?: string
  protocol?: string
  metadata?: boolean
  request?: string
}

/** Passes a command, or the request for a file, on to the unit that the query names. */
export function serveProxy(site: Site, request: IncomingMessage, response: ServerResponse) {
  if (isTurnedAway(site, request, response)) return
  const locator = readLocator(request.url ?? '')
  if (!locator) return send(response, 400, 'text/plain', 'Bad locator')
  const { deviceGuid, companyGuid } = PROXY_ACCOUNT
  if (locator.deviceGuid !== deviceGuid || locator.companyGuid !== companyGuid) {
    return send(response, 403, 'text/plain', 'Not your device')
  }
  const unit = site.units.find((each) => addressesOf(each).includes(locator.address ?? ''))
  if (!unit || isAway(unit)) return send(response, 502, 'text/plain', 'The unit does not answer')

  const file = locator.metadata ? 'metadata.json' : locator.request
  if (file) return serveFile(unit, file, response)
  return serveCommand(unit, request, response, {
    secure: (locator.protocol ?? '').startsWith('https'),
    authHeader: header(request, AUTH_HEADER),
    proxyUser: unit.users[0]?.user,
  })
}

export function serveProxyUser(
  site: Site,
  tenant: string,
  request: IncomingMessage,
  response: ServerResponse,
) {
  if (isTurnedAway(site, request, response)) return
  if (tenant === PROXY_ACCOUNT.companyGuid) sendJson(response, PROXY_USER)
  else sendNotFound(response)
}

function isTurnedAway(site: Site, request: IncomingMessage, response: ServerResponse) {
  if (allowCrossOrigin(request, response, { headers: COMMAND_HEADERS, credentials: true }))
    return true
  if (request.headers.authorization !== `Bearer ${PROXY_ACCOUNT.token}`) {
    send(response, 403, 'text/plain', 'Invalid token')
    return true
  }
  if (!site.hasTokenExpired) return false
  response.setHeader('www-authenticate', 'Bearer error="invalid_token"')
  send(response, 401, 'text/plain', 'The token expired')
  return true
}

/** Cut out by hand: the base64 text is not percent-encoded, and a query parser would spoil "+". */
function readLocator(url: string): Locator | undefined {
  try {
    return JSON.parse(Buffer.from(url.split('?q=')[1] ?? '', 'base64').toString('latin1'))
  } catch {
    return undefined
  }
}

function addressesOf(unit: Unit) {
  const { ip, port } = networkOf(unit, unit.record.network)
  const withoutPort = ['80', '443'].includes(String(port)) ? [ip] : []
  return [`${LOOPBACK}:${unit.port}`, `${ip}:${port}`, ...withoutPort]
}
