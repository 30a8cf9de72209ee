// Measures the built pages in Chromium against a large simulated site. The figures are to be looked
// at: none of them fails the command. `npm run bench -- history` takes only the runs of that name.
import { mkdtemp, rm } from 'node:fs/promises'
import { availableParallelism, loadavg, tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright'
import type { App } from '../flows/support/fixtures'
import { LOOPBACK_ONLY_ARGUMENTS } from '../flows/support/problems'
import { findChromium, TEST_CHROMIUM_ARGUMENTS } from '../scripts/programs.mjs'
import { withLargeView } from '../simulator/graphics/siteGraphics'
import { startPageServer } from '../simulator/http/pages'
import type { SiteRecord } from '../simulator/records'
import { largeSite, longListSite, manyUnitSite } from '../simulator/sites/largeSite'
import { oneUnitSite } from '../simulator/sites/smallSites'
import { withForeignUsers } from '../simulator/sites/users'
import { startSite } from '../simulator/startSite'
import { longAlarmListSite, measureAlarms } from './alarms'
import { measureCanvas } from './canvas'
import { longMenuSite, measureConfiguration } from './configuration'
import { measureCopySearch } from './copyWizard'
import {
  measureEqualPoll,
  measureGermanLogin,
  measureLogin,
  measureManyUnits,
  measureScrolling,
} from './dashboard'
import { longLogSite, measureDiagnostics } from './diagnostics'
import { manyEdfFilesSite, measureEdfTable } from './edf'
import { measureEquipment, measureLiveEquipmentList } from './equipment'
import { type Figure, printFigures } from './figures'
import { buildPages, measureFirstLoad } from './firstLoad'
import { measureLargeBackground, measureStorageOpening, measureStorageScript } from './graphics'
import { measureHistory } from './history'
import { measureDeviceEditor } from './integration'
import { measurePointTree } from './pointTree'
import { measureReplyHandling } from './replies'
import { measureHaccpPdf } from './reports'
import { measureStaging } from './staging'
import { measureEqualStatusPoll, measureStatusHeap } from './statusViews'
import { measurePackageUpload } from './updates'
import { measureBlinking, measureViewer } from './viewer'
import { measureVizConversion } from './viz'
import { measureLayoutWizard } from './wizards'

// Some measures log in from here, and the simulated units sign their own certificate.
process.env.NODE_TLS_REJECT_UNAUTHORIZED = '0'

/**
 * Shared by the whole command: the pages are built into it, the page server gets it, and some
 * measures add files of their own, such as the probe script.
 */
const folder = await mkdtemp(join(tmpdir(), 'bench-'))
console.log('Building and measuring, for a few minutes ...')
/**
 * What the build returns is needed again by the measures of the first load and of the storage
 * script.
 */
const chunks = await buildPages(folder)
const pages = await startPageServer({ folder, flags: { DeviceIntegration: true } })
const browser = await chromium.launch({
  executablePath: findChromium(),
  args: [...TEST_CHROMIUM_ARGUMENTS, ...LOOPBACK_ONLY_ARGUMENTS],
})

/**
 * One shape for all, so that the table below can list them side by side. Measures that need the
 * folder or the chunks as well are wrapped in a function that takes only the app.
 */
type Measure = (app: App) => Promise<Figure[]>
/**
 * The spread makes a new record, so the flag does not reach the record that `largeSite` returned.
 */
const liveSite = () => ({ ...largeSite(), live: true })
const firstLoad: Measure = (app) => measureFirstLoad(app, chunks)
const storageScript: Measure = (app) => measureStorageScript(app, chunks)
const replyHandling: Measure = (app) => measureReplyHandling(app, folder)

/**
 * A name may stand in several rows, and asking for it runs them all, in this order. Each row
 * starts with a fresh site and page, while the measures within a row share them, so their order
 * counts: `measureStaging` needs a page that is logged in and follows `measureConfiguration`. The
 * site is a function, so that its record is built only when the row runs.
 */
const RUNS: [name: string, site: () => SiteRecord, measures: Measure[]][] = [
  ['dashboard', largeSite, [firstLoad, measureLogin, measureEqualPoll, replyHandling]],
  ['dashboard', longListSite, [measureScrolling]],
  ['units', manyUnitSite, [measureManyUnits]],
  ['languages', () => withForeignUsers(largeSite()), [measureGermanLogin]],
  ['configuration', longMenuSite, [measureConfiguration, measureStaging]],
  ['alarms', longAlarmListSite, [measureAlarms]],
  ['equipment', liveSite, [measureLiveEquipmentList]],
  ['equipment', largeSite, [measureEquipment]],
  ['equipment', largeSite, [measureEqualStatusPoll]],
  ['equipment', liveSite, [measureStatusHeap]],
  ['history', largeSite, [measureHistory]],
  ['history', largeSite, [measureHaccpPdf]],
  ['maintenance', oneUnitSite, [measurePackageUpload]],
  ['maintenance', manyEdfFilesSite, [measureEdfTable]],
  ['maintenance', longLogSite, [measureDiagnostics]],
  ['wizards', largeSite, [measureLayoutWizard]],
  ['wizards', largeSite, [measureCopySearch]],
  ['integration', oneUnitSite, [measureDeviceEditor]],
  ['graphics', largeSite, [storageScript, measureStorageOpening]],
  ['viewer', () => withLargeView(largeSite()), [measureViewer]],
  ['blinking', () => withLargeView(largeSite()), [measureBlinking]],
  ['editor', () => withLargeView(largeSite()), [measurePointTree]],
  ['graphics', oneUnitSite, [(app) => measureLargeBackground(app, folder)]],
  ['graphics', oneUnitSite, [(app) => measureCanvas(app, folder)]],
  ['graphics', oneUnitSite, [(app) => measureVizConversion(app, folder)]],
]
/**
 * With `history viewer` three rows run, two for history and one for the viewer. A name that
 * matches no row adds nothing.
 */
const wanted = process.argv.slice(2)

try {
  const figures: Figure[] = []
  // One run at a time, since a second one would compete for the processor and distort the times.
  for (const [name, site, measures] of RUNS) {
    if (wanted.length === 0 || wanted.includes(name))
      figures.push(...(await onSite(site(), measures)))
  }
  // Reached only when all wanted runs are through: a measure that throws ends the command without
  // a table, though the clean-up below still happens.
  printFigures(figures)
  // The average of the last minute. Read against the number of cores, it tells whether other work
  // may have slowed the figures.
  console.log(
    `\nLoad of this machine: ${loadavg()[0]?.toFixed(1)} on ${availableParallelism()} cores`,
  )
} finally {
  // The folder goes last, after the browser and the server that use it have stopped.
  await browser.close()
  await pages.stop()
  await rm(folder, { recursive: true })
}

/** Each measure goes on in the page that the one before it left. */
async function onSite(record: SiteRecord, measures: Measure[]) {
  const site = await startSite(record)
  // A page made directly from the browser gets a context of its own, so no login or stored data
  // passes from one run to the next. Service workers are blocked, as they could answer requests
  // from a cache.
  const page = await browser.newPage({
    viewport: { width: 1280, height: 800 },
    ignoreHTTPSErrors: true,
    serviceWorkers: 'block',
  })
  // tsx wraps named functions in this helper, also those that are sent to the page.
  await page.addInitScript('globalThis.__name = (named) => named')
  try {
    const figures: Figure[] = []
    // Awaited one by one, because all of them drive the same page.
    for (const measure of measures) {
      figures.push(...(await measure({ page, site, url: pages.url('https:') })))
    }
    return figures
  } finally {
    // The page closes before its site stops, so that it does not go on polling units that are
    // gone.
    await page.close()
    await site.stop()
  }
}
