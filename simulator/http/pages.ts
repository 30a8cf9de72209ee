import { readFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import type { ServerResponse } from 'node:http'
import { extname, join, posix } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import { header, requestPath, send, sendNotFound } from './exchange'
import { listen } from './listen'

export interface Pages {
  /** Where the built pages lie. */
  folder: string
  /** Laid over `env.js`, without the prefix: `{ EXPERIMENTAL: 'true' }`. */
  settings?: Record<string, string>
  /** Laid over `feature-flags.json`. */
  flags?: Record<string, boolean>
  /** As a web host sends them. The tests do without: it would only keep them waiting. */
  isCompressed?: boolean
  /**
   * Sends this date and no word on how long a file holds, as nginx and Apache do by default: browsers
   * then keep a file for a tenth of its age. Without it they keep none.
   */
  releasedAt?: Date
}

/** The one that the README recommends, so that every flow shows whether the program works under it. */
const README = readFileSync(new URL('../../README.md', import.meta.url), 'utf8')
const POLICY = README.match(/default-src .*/)?.[0] ?? ''

const MEDIA_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
}

/** A web host for the built pages. */
export async function startPageServer(pages: Pages, wishedPort?: number) {
  const { port, stop } = await listen(
    (request, response) => servePage(pages, requestPath(request), response),
    wishedPort,
  )
  return {
    port,
    // By name: a page at an IPv4 address takes its own host for the unit.
    url: (protocol: 'http:' | 'https:') => `${protocol}//localhost:${port}/`,
    stop,
  }
}

export async function servePage(pages: Pages, path: string, response: ServerResponse) {
  // Normalised from the root, so that no ".." leads out of the folder.
  const inside = posix.join('/', path.replaceAll('\\', '/'))
  const name = inside === '/' ? '/index.html' : inside
  // Apache serves pictures of its own there, whatever lies in the folder.
  if (name.startsWith('/icons/')) return sendNotFound(response)
  const file = await readFile(join(pages.folder, name)).catch(() => undefined)
  if (!file) return sendNotFound(response)
  const type = MEDIA_TYPES[extname(name)] ?? 'application/octet-stream'
  response.setHeader('content-security-policy', POLICY)
  const body = withOverrides(pages, name, file)
  if (pages.releasedAt) return sendDated(response, type, body, pages.releasedAt)
  if (!pages.isCompressed || !isCompressible(type, response)) return send(response, 200, type, body)
  response.setHeader('content-encoding', 'gzip')
  send(response, 200, type, await compress(body))
}

function sendDated(
  response: ServerResponse,
  type: string,
  body: string | Uint8Array,
  releasedAt: Date,
) {
  const length = Buffer.byteLength(body)
  const etag = `"${releasedAt.getTime().toString(16)}-${length.toString(16)}"`
  const isKnown = header(response.req, 'if-none-match') === etag
  response.writeHead(isKnown ? 304 : 200, {
    'last-modified': releasedAt.toUTCString(),
    etag,
    ...(!isKnown && { 'content-type': type, 'content-length': length }),
  })
  response.end(isKnown ? undefined : body)
}

const compress = promisify(gzip)

function isCompressible(type: string, { req }: ServerResponse) {
  const isAccepted = header(req, 'accept-encoding')?.includes('gzip')
  return isAccepted && /^text|javascript|json|svg|ttf/.test(type)
}

/** The text of `env.js` with these settings laid over it. */
export function withSettings(script: string, settings: Pages['settings'] = {}) {
  const prefixed = Object.entries(settings).map(([key, value]) => [`QYW_APP_${key}`, value])
  return `${script}\n;Object.assign(window.env, ${JSON.stringify(Object.fromEntries(prefixed))})\n`
}

function withOverrides({ settings, flags }: Pages, name: string, file: Buffer) {
  if (name === '/env.js') return withSettings(file.toString(), settings)
  if (name === '/feature-flags.json') {
    return JSON.stringify({ ...JSON.parse(file.toString()), ...flags })
  }
  return file
}
