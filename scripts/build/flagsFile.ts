import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { projectPath } from './bundleScript.ts'

const FILE_NAME = 'feature-flags.json'

/** Puts the table that the program also holds as its built-in copy beside the page. */
export function flagsFile(): Plugin {
  const read = () => readFileSync(projectPath(`src/runtime/flags/${FILE_NAME}`))
  return {
    name: 'flags-file',
    configureServer(server) {
      server.middlewares.use(`/${FILE_NAME}`, (_, response) => {
        response.setHeader('content-type', 'application/json').end(read())
      })
    },
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: FILE_NAME, source: read() })
    },
  }
}
