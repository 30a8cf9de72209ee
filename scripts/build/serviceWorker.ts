import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'
import { bundleScript } from './bundleScript.ts'

const PAGE = 'index.html'

/** Builds the service worker after the pages, since it holds the list of their files. */
export function serviceWorker(): Plugin {
  return {
    name: 'service-worker',
    async writeBundle({ dir = '' }, bundle) {
      if (!(PAGE in bundle)) return
      const files = Object.keys(bundle).sort()
      const digestOf = (url: string) =>
        createHash('sha256')
          .update(readFileSync(join(dir, url)))
          .digest('base64')
      await bundleScript({
        entry: 'src/shell/service-worker/serviceWorker.ts',
        target: join(dir, 'service-worker.js'),
        format: 'iife',
        constants: {
          'process.env.NODE_ENV': '"production"',
          PRECACHE_LIST: files
            .filter((url) => url === PAGE || /\.(js|css)$/.test(url))
            .map((url) =>
              url === PAGE
                ? { url, revision: digestOf(url) }
                : { url, revision: null, integrity: `sha256-${digestOf(url)}` },
            ),
          FIRST_VISIT_FONTS: files.filter((url) => /-latin-\d.*\.woff2$/.test(url)),
        },
      })
    },
  }
}
