import { readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { checkTable } from './check.ts'
import { readSource } from './source.ts'

const SOURCE_FOLDER = fileURLToPath(new URL('../source', import.meta.url))
const INSTALLED_FOLDER = fileURLToPath(new URL('../installed', import.meta.url))

export interface Folders {
  source?: string
  /** "none" leaves the installation's own tables out. */
  installed?: string
}

/** Every table's JSON text, ascending by name. Throws one report of all that breaks the format. */
export function generateCatalogue({
  source = SOURCE_FOLDER,
  installed = process.env.CATALOGUE_DIR || INSTALLED_FOLDER,
}: Folders = {}): Map<string, string> {
  // An installed table comes later, and so replaces a stand-in of the same name.
  const tables = [...readSource(source), ...(installed === 'none' ? [] : readInstalled(installed))]

  const problems = tables.flatMap(({ name, text, place }) =>
    checkTable(name, text).map((problem) => `${place}: ${problem}`),
  )
  if (problems.length > 0) {
    throw new Error(['The parameter catalogue breaks its format:', ...problems].join('\n  '))
  }

  const texts = new Map(tables.map(({ name, text }) => [name, text]))
  return new Map([...texts].sort(([a], [b]) => (a < b ? -1 : 1)))
}

function readInstalled(folder: string) {
  return readdirSync(folder)
    .filter((file) => /\.json$/i.test(file) && !file.startsWith('.'))
    .map((file) => {
      const place = join(folder, file)
      return { name: basename(file, '.json'), text: readFileSync(place, 'utf8'), place }
    })
}
