// Serves the built pages beside the simulated supermarket.
import { startPageServer } from '../simulator/http/pages'
import { DEMO_FLAGS as flags, printWelcome, startDemoSite, WISHED_PORT } from './demoSite'

const folder = process.env.PAGES_DIR ?? 'dist'
// Each side needs the other's address, and a port is known only once it is taken.
const settings = { EXPERIMENTAL: 'true' }
const pages = await startPageServer({ folder, flags, settings, isCompressed: true }, WISHED_PORT)
const site = await startDemoSite({
  folder,
  flags,
  settings: { ...settings, WEB_APP_URL: pages.url('https:') },
})
Object.assign(settings, site.settings)

printWelcome(site, pages.port, [
  ['Over HTTP', pages.url('http:')],
  ['Over HTTPS', pages.url('https:'), "accept the certificate here and at each unit's address"],
  ['Served by the unit', `${site.units[0].baseUrl}/`],
])
