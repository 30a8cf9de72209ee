import { staticFileUrl } from '@/runtime/settings/settings'

/** Waits for the page's load, so that filling the caches does not slow the first screen. */
export function registerServiceWorker() {
  if (!('serviceWorker' in navigator)) return
  addEventListener('load', () => {
    // A browser refuses workers behind a unit's self-signed certificate; the pages work without.
    navigator.serviceWorker
      .register(staticFileUrl('service-worker.js'))
      .catch((error) => console.warn(`The pages will not be kept for offline use: ${error}`))
  })
}
