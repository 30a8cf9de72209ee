import { existsSync, readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { projectPath } from './bundleScript.ts'

const FILES: Record<string, () => string> = {
  // The program holds the same table as its built-in copy.
  'feature-flags.json': () => read('src/runtime/flags/feature-flags.json'),
  'version-updates.json': () => toInformationFile(read('deploy/information/releaseNotes.md')),
  'privacy.json': () => toInformationFile(read('deploy/information/privacy.md')),
  'license.json': () => toInformationFile(listLicenses()),
  // A page cannot list a folder.
  'files/edf/index.json': () => JSON.stringify(listFolder('public/files/edf')),
}

/** The JSON files beside the page whose sources lie elsewhere. */
export function generatedFiles(): Plugin {
  return {
    name: 'generated-files',
    configureServer(server) {
      for (const [fileName, generate] of Object.entries(FILES)) {
        server.middlewares.use(`/${fileName}`, (_, response) => {
          response.setHeader('content-type', 'application/json').end(generate())
        })
      }
    },
    generateBundle() {
      for (const [fileName, generate] of Object.entries(FILES)) {
        this.emitFile({ type: 'asset', fileName, source: generate() })
      }
    },
  }
}

function toInformationFile(markdown: string) {
  return JSON.stringify({ content: markdown })
}

/** Every installed package that is not a mere development tool. */
function listLicenses() {
  const packages: Record<string, { dev?: boolean }> = JSON.parse(read('package-lock.json')).packages
  const rows = Object.entries(packages)
    .filter(([folder, { dev }]) => folder && !dev && existsSync(projectPath(folder)))
    .map(([folder]) => {
      const { name, version, license, repository } = JSON.parse(read(`${folder}/package.json`))
      const source: string = repository?.url ?? repository ?? '-'
      return `| ${name}@${version} | ${license ?? '-'} | ${source.replace(/^git\+|\.git$/g, '')} |`
    })
  return ['| Module | License | Repository |', '|---|---|---|', ...new Set(rows)].join('\n')
}

function listFolder(path: string) {
  return existsSync(projectPath(path)) ? readdirSync(projectPath(path)) : []
}

function read(path: string) {
  return readFileSync(projectPath(path), 'utf8')
}
