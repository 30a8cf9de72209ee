// Lists the texts that a language lacks, each with its English and the places where it is shown.
// `npm run texts -- de fr` looks at those languages only.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'

const FOLDER = 'src/runtime/messages'

const readCatalogue = (code: string): Record<string, string> =>
  JSON.parse(readFileSync(join(FOLDER, `${code}.json`), 'utf8'))

const wanted = process.argv.slice(2)
const catalogues = readdirSync(FOLDER)
  .flatMap((file) => /^(\w\w)\.json$/.exec(file)?.[1] ?? [])
  .filter((code) => wanted.length === 0 || wanted.includes(code))
  .map((code) => ({ code, texts: readCatalogue(code) }))
const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
  .map((file) => ({ file, source: readFileSync(join('src', file), 'utf8') }))

const gaps = Object.entries(readCatalogue('en')).flatMap(([key, english]) => {
  const lacking = catalogues.filter(({ texts }) => !(key in texts)).map(({ code }) => code)
  if (lacking.length === 0) return []
  const places = sources.filter(({ source }) => source.includes(`'${key}'`)).map(({ file }) => file)
  return [
    `${key} ${JSON.stringify(english)}`,
    `in ${places.join(', ')}`,
    `not in ${lacking.join(' ')}`,
  ].join('\n    ')
})
console.log(gaps.join('\n') || 'No language lacks a text.')
