// What `npm start` and `npm run dev` share: the simulated sites, and how to get into them.
import type { Pages } from '../simulator/http/pages'
import { withUnits } from '../simulator/sites/shorthand'
import { olderSite } from '../simulator/sites/smallSites'
import { supermarket } from '../simulator/sites/supermarket'
import { ALL_USERS, withForeignUsers } from '../simulator/sites/users'
import { startSite } from '../simulator/startSite'
import { provideSamples } from '../simulator/updates/samples'

/** The pages' port. The units and their neighbours take the ones after it. */
export const WISHED_PORT = Number(process.env.PORT) || 8080

/** Off in the shipped file, and on here so that their screens can be tried. */
export const DEMO_FLAGS = { DeviceIntegration: true }

const USER_NOTES: Record<keyof typeof ALL_USERS, string> = {
  supervisor: 'may do everything',
  manager: 'has no Configuration, and may not update, restart or restore a unit',
  refused: 'is refused',
  expired: 'must choose a new password',
  german: 'a supervisor who reads German',
  chinese: 'a supervisor who reads Chinese',
}

const SAMPLE_FOLDER = 'samples'
/** Long enough to see a unit missed by two probes. */
const RESTART = { restartTime: 12_000 }

export async function startDemoSite(pages?: Pages) {
  const firstPort = WISHED_PORT + 1
  const site = await startSite(withForeignUsers(withUnits(supermarket(), RESTART)), {
    firstPort,
    pages,
  })
  const older = await startSite(withForeignUsers(olderSite(RESTART)), {
    firstPort: firstPort + site.units.length + 1,
  })
  return { ...site, olderUnit: older.units[0], samples: await provideSamples(site, SAMPLE_FOLDER) }
}

type DemoSite = Awaited<ReturnType<typeof startDemoSite>>

export function printWelcome(site: DemoSite, pagesPort: number, pages: string[][]) {
  printTable('Open', pages)
  printTable(
    'Simulated units (log in to the first)',
    site.units.map(({ record, host }) => [record.name, host]),
  )
  printTable('A site of the older generation (G08; open the pages over HTTP)', [
    [site.olderUnit.record.name, site.olderUnit.host],
  ])
  printTable(
    'Users',
    Object.entries(USER_NOTES).map(([kind, note]) => {
      const { user, password } = ALL_USERS[kind as keyof typeof ALL_USERS]
      return [user, password, note]
    }),
  )
  printTable(`Files to update a unit with, in ${SAMPLE_FOLDER}/`, site.samples)
  if (pagesPort !== WISHED_PORT) {
    console.log(`\nPort ${WISHED_PORT} is in use, so another was taken. Set PORT to choose one.`)
  }
  console.log('\nCtrl-C ends everything.')
}

function printTable(title: string, rows: string[][]) {
  const width = (column: number) => Math.max(...rows.map((row) => row[column]?.length ?? 0))
  console.log(`\n${title}`)
  for (const row of rows) {
    const cells = row.map((cell, column) => cell.padEnd(width(column)))
    console.log(`  ${cells.join('   ').trimEnd()}`)
  }
}
