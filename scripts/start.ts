// Serves the built pages beside the simulated supermarket.
import { startPageServer } from '../simulator/http/pages'
import { printWelcome, startDemoSite, WISHED_PORT } from './demoSite'

const folder = process.env.PAGES_DIR ?? 'dist'
const site = await startDemoSite({ folder })
const pages = await startPageServer({ folder, settings: site.settings }, WISHED_PORT)

printWelcome(site, pages.port, [
  ['Over HTTP', pages.url('http:')],
  ['Over HTTPS', pages.url('https:'), "accept the certificate here and at each unit's address"],
  ['Served by the unit', `${site.units[0].baseUrl}/`],
])
