import type { IncomingMessage, ServerResponse } from 'node:http'
import querystring from 'node:querystring'

export function send(
  response: ServerResponse,
  status: number,
  type: string,
  body: string | Uint8Array,
) {
  response.writeHead(status, {
    'content-type': type,
    'content-length': Buffer.byteLength(body),
    'cache-control': 'no-store',
  })
  response.end(body)
}

export function sendXml(response: ServerResponse, xml: string, status = 200) {
  send(response, status, 'text/xml; charset=utf-8', xml)
}

export function sendJson(response: ServerResponse, value: unknown) {
  send(response, 200, 'application/json', JSON.stringify(value))
}

export function sendNotFound(response: ServerResponse) {
  send(response, 404, 'text/html', '<html><body><h1>404 Not Found</h1></body></html>')
}

/** The request's path and query. */
export function requestUrl(request: IncomingMessage) {
  return new URL(`http://localhost${request.url}`)
}

/** The request's path, decoded. Malformed escapes stay as they are. */
export function requestPath(request: IncomingMessage) {
  return querystring.unescape(requestUrl(request).pathname)
}

export function header(request: IncomingMessage, name: string) {
  return request.headers[name]?.toString()
}

interface CrossOriginRules {
  headers: string
  methods?: string
  credentials?: boolean
}

/** Lets pages of any origin in. True when the request was only a browser's question, now answered. */
export function allowCrossOrigin(
  request: IncomingMessage,
  response: ServerResponse,
  { headers, methods = 'GET, POST', credentials = false }: CrossOriginRules,
): boolean {
  response.setHeader('access-control-allow-origin', request.headers.origin ?? '*')
  response.setHeader('vary', 'origin')
  if (credentials) response.setHeader('access-control-allow-credentials', 'true')
  if (request.method !== 'OPTIONS') return false
  response.writeHead(204, {
    'access-control-allow-methods': methods,
    'access-control-allow-headers': headers,
    'access-control-allow-private-network': 'true',
    'access-control-max-age': '600',
  })
  response.end()
  return true
}
