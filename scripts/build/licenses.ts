import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { projectPath } from './bundleScript.ts'

interface Library {
  /** Name and version. */
  title: string
  folder: string
  /** As the compiler, which some libraries offer types to. */
  isOptional: boolean
  license?: string
  author?: string | { name: string }
  repository?: string | { url: string }
}

interface LockEntry {
  dev?: boolean
  optional?: boolean
  devOptional?: boolean
}

const LEGAL_FILE = /^(licen[cs]e|copying|notice)/i
/** Stands in a comment of the hyphenation patterns, and the bundler drops comments. */
const NOTICE_IN_CODE = { file: 'patterns/en-us.js', text: /^ *\/\/ copyright:[\s\S]*?preserved\./m }

/** The table on the Licences page. */
export function listLicenses() {
  const rows = findLibraries().map(
    (library) => `| ${library.title} | ${library.license ?? '-'} | ${sourceOf(library)} |`,
  )
  return ['| Module | License | Repository |', '|---|---|---|', ...rows].join('\n')
}

/** The texts that the licences ask to go with every copy of a library, fonts included. */
export function licenseTexts() {
  const libraries = findLibraries().filter(({ isOptional }) => !isOptional)
  const texts = new Map(libraries.map((library) => [library, findTexts(library.folder)]))
  const sections = libraries.map((library) => {
    const { title, license, author } = library
    const own = texts.get(library)
    if (own) return `## ${title} (${license})\n\n${own}`
    // Some packages leave the file out, so the terms come from a neighbour under the same licence.
    const neighbour = libraries.find((other) => other.license === license && texts.get(other))
    const terms = neighbour && texts.get(neighbour)?.match(/^Permission [\s\S]*/m)?.[0]
    const name = typeof author === 'object' ? author.name : author
    return `## ${title} (${license})\n\nBy ${name ?? 'its authors'}, ${sourceOf(library)}\n\n${terms}`
  })
  return ['# Licenses of the libraries in this program', ...sections, ''].join('\n\n')
}

/** Every installed package that is not a mere development tool, each version once. */
function findLibraries(): Library[] {
  const lock = JSON.parse(readFileSync(projectPath('package-lock.json'), 'utf8'))
  const libraries = Object.entries<LockEntry>(lock.packages)
    .map(([path, entry]) => ({ ...entry, path, folder: projectPath(path) }))
    .filter(({ path, dev, folder }) => path && !dev && existsSync(folder))
    .map(({ folder, optional, devOptional }): Library => {
      const manifest = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
      const title = `${manifest.name}@${manifest.version}`
      return { ...manifest, title, folder, isOptional: Boolean(optional || devOptional) }
    })
  return [...new Map(libraries.map((library) => [library.title, library])).values()]
}

function sourceOf({ repository }: Library) {
  const source = typeof repository === 'object' ? repository.url : repository
  return (source ?? '-').replace(/^git\+|\.git$/g, '')
}

function findTexts(folder: string) {
  const read = (path: string) => readFileSync(join(folder, path), 'utf8').trim()
  const entries = readdirSync(folder, { withFileTypes: true })
  const texts = entries
    .filter(({ name }) => LEGAL_FILE.test(name))
    .flatMap((entry) =>
      entry.isFile()
        ? read(entry.name)
        : readdirSync(join(folder, entry.name)).map((name) => read(join(entry.name, name))),
    )
  const readme = entries.find(({ name }) => /^readme/i.test(name))
  if (texts.length === 0 && readme) {
    texts.push(...(read(readme.name).match(/^Copyright .*\n+Permission [\s\S]*/m) ?? []))
  }
  if (existsSync(join(folder, NOTICE_IN_CODE.file))) {
    texts.push(...(read(NOTICE_IN_CODE.file).match(NOTICE_IN_CODE.text) ?? []))
  }
  return texts.join('\n\n')
}
