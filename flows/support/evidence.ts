import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { App } from './fixtures'

const FOLDER = 'flow-failures'

/** What a failed flow leaves behind: the page as it ended, and all that the units were sent. */
export async function saveEvidence({ page, site }: App, testName: string) {
  const stem = join(FOLDER, testName.replace(/\W+/g, '-').slice(0, 120))
  const lines = site.units.flatMap((unit, address) => [
    `# Unit ${address}`,
    ...unit.log.map(({ attributes }) => JSON.stringify(attributes)),
  ])
  await mkdir(FOLDER, { recursive: true })
  await writeFile(`${stem}.log`, `${page.url()}\n${lines.join('\n')}\n`)
  // The page may be closed or hung: the flow's own failure is the one to report.
  await page.screenshot({ path: `${stem}.png`, timeout: 5000 }).catch(() => {})
  console.error(`The page and the units' logs are in ${stem}.*`)
}
