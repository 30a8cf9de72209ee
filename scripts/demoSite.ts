// What `npm start` and `npm run dev` share: the simulated supermarket, and how to get into it.
import type { Pages } from '../simulator/http/pages'
import { supermarket } from '../simulator/sites/supermarket'
import { USERS } from '../simulator/sites/users'
import { type RunningSite, startSite } from '../simulator/startSite'

/** The pages' port. The units and their neighbours take the ones after it. */
export const WISHED_PORT = Number(process.env.PORT) || 8080

const USER_NOTES: Record<keyof typeof USERS, string> = {
  supervisor: 'may do everything',
  manager: 'has no Configuration, and may not restart, back up or restore a unit',
  refused: 'is refused',
  expired: 'must choose a new password',
}

export function startDemoSite(embeddedPages?: Pages) {
  return startSite(supermarket(), { firstPort: WISHED_PORT + 1, pages: embeddedPages })
}

export function printWelcome(site: RunningSite, pagesPort: number, pages: string[][]) {
  printTable('Open', pages)
  printTable(
    'Simulated units (log in to the first)',
    site.units.map(({ record, host }) => [record.name, host]),
  )
  printTable(
    'Users',
    Object.entries(USER_NOTES).map(([kind, note]) => {
      const { user, password } = USERS[kind as keyof typeof USERS]
      return [user, password, note]
    }),
  )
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
