// Vite's server with hot reload, beside the simulated supermarket.
import { readFile } from 'node:fs/promises'
import { createServer, type Plugin } from 'vite'
import { send } from '../simulator/http/exchange'
import { withSettings } from '../simulator/http/pages'
import shippedFlags from '../src/runtime/flags/feature-flags.json'
import { DEMO_FLAGS, printWelcome, startDemoSite, WISHED_PORT } from './demoSite'

const site = await startDemoSite()

const simulatedNeighbours: Plugin = {
  name: 'simulated-neighbours',
  // Ahead of the plugin that serves the shipped flags.
  enforce: 'pre',
  configureServer({ middlewares }) {
    middlewares.use('/feature-flags.json', (_request, response) => {
      send(response, 200, 'application/json', JSON.stringify({ ...shippedFlags, ...DEMO_FLAGS }))
    })
    middlewares.use('/env.js', async (_request, response) => {
      const script = withSettings(await readFile('public/env.js', 'utf8'), site.settings)
      send(response, 200, 'text/javascript', script)
    })
  },
}

const vite = await createServer({
  plugins: [simulatedNeighbours],
  // The units listen on 127.0.0.1 only; on the same address Vite sees which ports they took.
  server: { host: '127.0.0.1', port: WISHED_PORT },
})
await vite.listen()

const port = Number(new URL(vite.resolvedUrls?.local[0] ?? '').port)
printWelcome(site, port, [
  ['The pages', `http://localhost:${port}/`],
  ['The gallery of widgets', `http://localhost:${port}/gallery.html`],
])
