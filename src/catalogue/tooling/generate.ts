import { isUtf8 } from 'node:buffer'
import { readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { checkTable } from './check.ts'
import { readSource } from './source.ts'

const SOURCE_FOLDER = fileURLToPath(new URL('../source', import.meta.url))
const INSTALLED_FOLDER = fileURLToPath(new URL('../installed', import.meta.url))

interface Table {
  name: string
  text: string
  place: string
  /** Reading it has silently turned each "é" into U+FFFD, which the checker must accept. */
  isMisencoded?: boolean
}

interface Folders {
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
  const tables: Table[] = [
    ...readSource(source),
    ...(installed === 'none' ? [] : readInstalled(installed)),
  ]

  const problems = tables.flatMap(({ name, text, place, isMisencoded }) =>
    (isMisencoded ? ['not UTF-8'] : checkTable(name, text)).map(
      (problem) => `${place}: ${problem}`,
    ),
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
      const bytes = readFileSync(place)
      const name = basename(file, '.json')
      return { name, text: bytes.toString(), place, isMisencoded: !isUtf8(bytes) }
    })
}
