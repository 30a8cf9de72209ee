import type { SiteRecord } from '../simulator/records'
import { siteForTest } from '../simulator/siteForTest'
import type { RunningUnit } from '../simulator/startSite'
import { openPage } from './openPage'

/**
 * Starts a site for the running test, logs the supervisor in and loads the units, as the login page
 * does. `main` and `annex` are the simulated units, with empty logs; `mainUnit` and `annexUnit` are
 * what the program knows of them.
 */
export async function logInToSite(record: SiteRecord) {
  const site = await siteForTest(record)
  const [main, annex] = site.units
  const page = openPage()
  const user = await page.enter(main)
  const { units, loadError } = page.units.getState()
  const [mainUnit, annexUnit] = units
  if (!mainUnit) throw loadError
  for (const unit of site.units) unit.log.length = 0

  return {
    proxy: site.proxy,
    main,
    annex,
    url: main.url,
    user,
    units,
    mainUnit,
    annexUnit: annexUnit ?? mainUnit,
  }
}

/** The attributes of each command that a unit got, in their order: `name=value name=value`. */
export function commandsOf(unit: RunningUnit): string[] {
  return unit.log.map(({ attributes }) =>
    Object.entries(attributes)
      .map(([name, value]) => `${name}=${value}`)
      .join(' '),
  )
}
