import { clientsClaim, type WorkboxPlugin } from 'workbox-core'
import { ExpirationPlugin } from 'workbox-expiration'
import {
  addPlugins,
  createHandlerBoundToURL,
  type PrecacheEntry,
  precacheAndRoute,
} from 'workbox-precaching'
import { registerRoute } from 'workbox-routing'
import { CacheFirst, NetworkFirst } from 'workbox-strategies'

// Filled in by the build.
declare const PRECACHE_LIST: PrecacheEntry[]
declare const FIRST_VISIT_FONTS: string[]

// The project is typed for pages, which know nothing of a worker's scope.
type WorkerEvent = MessageEvent & { waitUntil(work: Promise<unknown>): void }
declare const self: {
  clients: { matchAll(options: { includeUncontrolled: boolean }): Promise<{ url: string }[]> }
  skipWaiting(): void
  addEventListener(type: 'install' | 'message', listener: (event: WorkerEvent) => void): void
}

const OPAQUE = 0
/** A language's texts; the name holds a digest of them. */
const CATALOGUE_FILE = /\/assets\/[a-z]{2}-[\w-]+\.json$/
const ENDS_IN_FILE_NAME = /\/[^/]+\.[^/]+$/
const MAY_BE_PAGE = /(\/|\.html)$/

const documents = new NetworkFirst({
  cacheName: 'documents',
  networkTimeoutSeconds: 5,
  plugins: [storeNoFragment(), atMost(5), makeSureOfTheHost()],
})
const images = new CacheFirst({ cacheName: 'images', plugins: [refusePages(), atMost(80)] })
const fonts = new CacheFirst({ cacheName: 'fonts', plugins: [refusePages(), atMost(50)] })
const texts = new CacheFirst({ cacheName: 'texts', plugins: [refusePages(), atMost(5)] })
const scripts = new NetworkFirst({
  cacheName: 'scripts',
  networkTimeoutSeconds: 5,
  plugins: [askTheHost(), refusePages(), keepOutOfMemory()],
})

// The first route that fits answers. Unit traffic and the flags file fit none.
registerRoute(
  ({ sameOrigin, request }) => sameOrigin && request.destination === 'document',
  documents,
)
// The browser checks each script against the list. One that it has kept itself may have been cut off, and
// one that it kept now would be taken by the next page without a worker.
addPlugins([askTheHost('no-store'), refusePages()])
precacheAndRoute(PRECACHE_LIST)
registerRoute(
  ({ request, url: { pathname } }) =>
    request.mode === 'navigate' && !pathname.startsWith('/_') && !ENDS_IN_FILE_NAME.test(pathname),
  createHandlerBoundToURL('index.html'),
)
registerRoute(({ sameOrigin, request }) => sameOrigin && request.destination === 'image', images)
// The PDF writer fetches its TrueType files by script, so they do not come as fonts.
registerRoute(
  ({ sameOrigin, request, url }) =>
    sameOrigin && (request.destination === 'font' || /(\/fonts\.css|\.ttf)$/.test(url.href)),
  fonts,
)
registerRoute(({ sameOrigin, request }) => sameOrigin && request.destination === 'script', scripts)
registerRoute(({ sameOrigin, url }) => sameOrigin && CATALOGUE_FILE.test(url.pathname), texts)

self.addEventListener('install', (event) => event.waitUntil(storeFirstVisit(event)))
self.addEventListener('message', ({ data }) => {
  if (data?.type === 'SKIP_WAITING') self.skipWaiting()
})
clientsClaim()

/** The first visit loads its files before there is a worker to see them, so it fetches them again. */
async function storeFirstVisit(event: WorkerEvent) {
  const openPages = await self.clients.matchAll({ includeUncontrolled: true })
  await Promise.allSettled([
    ...openPages.map(({ url }) => documents.handle({ event, request: withoutFragment(url) })),
    scripts.handle({ event, request: 'env.js' }),
    ...FIRST_VISIT_FONTS.map((request) => fonts.handle({ event, request })),
  ])
}

/**
 * Many hosts send their start page for a file that they lack, as while a release is copied there, and
 * company networks a page to sign in. Stored in place of a script, it would keep the program from ever
 * opening again. So it passes for no answer, nor does one that lies in a cache since an earlier release.
 */
function refusePages(): WorkboxPlugin {
  return {
    async fetchDidSucceed({ request, response }) {
      if (!(await isWrongPage(request, response))) return response
      // It may be what the browser itself has kept, for as long as the host allows for the file.
      const answer = await fetch(new Request(request, { cache: 'reload' }))
      if (await isWrongPage(request, answer)) throw new Error(`A page came for ${request.url}`)
      return answer
    },
    // A sign-in page of another host comes as an opaque response, which shows neither type nor text.
    cacheWillUpdate: async ({ response }) => (response.status === 200 ? response : null),
    cachedResponseWillBeUsed: async ({ request, cachedResponse }) =>
      cachedResponse && (await isWrongPage(request, cachedResponse)) ? null : cachedResponse,
  }
}

async function isWrongPage({ url }: Request, response: Response) {
  const { pathname } = new URL(url)
  const type = response.headers.get('content-type') ?? ''
  if (!response.ok || MAY_BE_PAGE.test(pathname)) return false
  // No browser takes a module or a style sheet of another type, whatever it holds.
  if (/\/assets\/[^/]+\.(js|css)$/.test(pathname)) return !/script|css/i.test(type)
  // For the rest, env.js included, a few hosts name no type or the wrong one, so the text decides.
  if (type && !/html/i.test(type)) return false
  return /^\s*(<(?!svg|\?xml)|$)/i.test(await response.clone().text())
}

/** Else the network's answer may come from the browser's own cache, which can keep a file for days. */
function askTheHost(cache: RequestCache = 'no-cache'): WorkboxPlugin {
  return { requestWillFetch: async ({ request }) => new Request(request, { cache }) }
}

/**
 * The same for the page. Newer browsers ask for it while they start the worker, and hand that answer
 * over only to the very request that the worker was given: a changed one would be a second. So the
 * host is asked expressly only after an answer that may have come from the browser's own cache.
 */
function makeSureOfTheHost(): WorkboxPlugin {
  return {
    async fetchDidSucceed({ request, response, state }) {
      if (response.status === OPAQUE || isFromHost(request, response)) return response
      if (state) state.kept = response
      return fetch(new Request(request, { cache: 'no-cache' }))
    },
    // The host fails or takes too long.
    cachedResponseWillBeUsed: async ({ cachedResponse, state }) => cachedResponse ?? state?.kept,
  }
}

function isFromHost({ cache }: Request, { headers }: Response) {
  // The user has reloaded the page.
  if (cache === 'no-cache') return true
  const directives = (headers.get('cache-control') ?? '').toLowerCase().split(/\s*,\s*/)
  // Back and a restored tab take whatever the browser has stored, however old.
  const proofs = cache === 'force-cache' ? ['no-store'] : ['no-store', 'no-cache', 'max-age=0']
  return proofs.some((proof) => directives.includes(proof))
}

/** An open page does not even ask the worker for a script that it may still have in its memory. */
function keepOutOfMemory(): WorkboxPlugin {
  return {
    async handlerWillRespond({ response }) {
      if (response.status === OPAQUE) return response
      const copy = new Response(response.body, response)
      copy.headers.set('cache-control', 'no-cache')
      return copy
    },
  }
}

/** The fragment of a link through the proxy holds a bearer token, and a cache lies on disk. */
function storeNoFragment(): WorkboxPlugin {
  return {
    cacheKeyWillBeUsed: async ({ request }) => withoutFragment(request.url),
    // A response is stored with its whole address too. A copy has none; an opaque one has no copy.
    async cacheWillUpdate({ request, response }) {
      if (response.status === 200) return new Response(response.body, response)
      return response.status === OPAQUE && !request.url.includes('#') ? response : null
    },
  }
}

function withoutFragment(url: string) {
  return url.replace(/#.*/, '')
}

function atMost(maxEntries: number) {
  return new ExpirationPlugin({ maxEntries })
}
