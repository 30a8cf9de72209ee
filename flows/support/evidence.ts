import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright'
import type { App } from './fixtures'

const FOLDER = 'flow-failures'

/** What a failed flow leaves behind: the page as it ended, and all that the units were sent. */
export async function saveEvidence({ page, site }: App, testName: string) {
  const stem = join(FOLDER, testName.replace(/\W+/g, '-').slice(0, 120))
  // The link through the proxy holds a token.
  const address = page.url().replace(/(proxy=).*/, '$1***')
  const listCommands = (count = Infinity) =>
    site.units.flatMap(({ log }, index) => [
      `# Unit ${index}`,
      ...log.slice(-count).map(({ attributes }) => JSON.stringify(attributes, hidePassword)),
    ])
  await mkdir(FOLDER, { recursive: true })
  await writeFile(`${stem}.log`, `${address}\n${listCommands().join('\n')}\n`)
  // The page may be closed or hung: the flow's own failure is the one to report.
  const isAlive = await page.screenshot({ path: `${stem}.png`, timeout: 5000 }).then(
    () => true,
    () => false,
  )
  console.error(`The page and the units' logs are in ${stem}.*`)
  // There the files are gone with the machine.
  if (!process.env.CI) return
  const content = isAlive ? await describe(page).catch(String) : 'The page does not answer'
  console.error([address, content, ...listCommands(40)].join('\n'))
}

function hidePassword(attribute: string, value: unknown) {
  return attribute.endsWith('password') ? '***' : value
}

async function describe(page: Page) {
  // A snapshot would show what is typed there.
  await page
    .locator('input[type=password], input[data-testid*=assword]')
    .evaluateAll((fields) => fields.map((field) => field.setAttribute('aria-hidden', 'true')))
  return page.ariaSnapshot({ timeout: 5000 })
}
