import { basename } from 'node:path'
import type { Plugin } from 'vite'
import { generateCatalogue } from '../../src/catalogue/tooling/generate.ts'
import { projectPath } from './bundleScript.ts'

const LIST = 'virtual:catalogue'
const SERVED_TABLES = '/@catalogue/'

/** Makes a script of every parameter table, and the list of them that the loader imports. */
export function catalogue(): Plugin {
  const served = new Map<string, string>()
  return {
    name: 'catalogue',
    buildStart() {
      if (this.environment.mode !== 'build') return
      // The tables ship with the program whether or not a screen imports the loader.
      const id = projectPath('src/catalogue/loader.ts')
      this.emitFile({ type: 'chunk', id, name: 'catalogue', preserveSignature: 'allow-extension' })
    },
    resolveId: {
      filter: { id: new RegExp(`^(${LIST}|${SERVED_TABLES})`) },
      handler: (id) => `\0${id}`,
    },
    load: {
      filter: { id: new RegExp(`^\0(${LIST}|${SERVED_TABLES})`) },
      handler(id) {
        if (id !== `\0${LIST}`) return served.get(id.slice(1))

        const files = [...generateCatalogue()].map(([name, text]) => {
          // Without the name in it, the bundler would merge equal tables into one file.
          const source = `// ${name}\nexport default JSON.parse(${JSON.stringify(text)})\n`
          if (this.environment.mode === 'build') {
            // As finished files, since bundling thousands of tables is slow and gains nothing.
            const asset = this.emitFile({ type: 'asset', name: `${name}.js`, source })
            return [name, `./${basename(this.getFileName(asset))}`]
          }
          const url = `${SERVED_TABLES}${name}.js`
          served.set(url, source)
          return [name, url]
        })
        return `export const tableFiles = ${JSON.stringify(files)}`
      },
    },
  }
}
