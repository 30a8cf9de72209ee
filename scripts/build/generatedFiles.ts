import { existsSync, readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { projectPath } from './bundleScript.ts'
import { licenseTexts, listLicenses } from './licenses.ts'

const FILES: Record<string, () => string> = {
  // The program holds the same table as its built-in copy.
  'feature-flags.json': () => read('src/runtime/flags/feature-flags.json'),
  'version-updates.json': () => toInformationFile(read('deploy/information/releaseNotes.md')),
  'privacy.json': () => toInformationFile(read('deploy/information/privacy.md')),
  'license.json': () => toInformationFile(listLicenses()),
  'licenses.md': licenseTexts,
  // A page cannot list a folder.
  'files/edf/index.json': () => JSON.stringify(listFolder('public/files/edf')),
}

/** The files beside the page whose sources lie elsewhere. */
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

function listFolder(path: string) {
  return existsSync(projectPath(path)) ? readdirSync(projectPath(path)) : []
}

function read(path: string) {
  return readFileSync(projectPath(path), 'utf8')
}
