import { readFileSync } from 'node:fs'
import { normalizePath, type Plugin } from 'vite'
import { projectPath } from './bundleScript.ts'

const CATALOGUE = 'src/runtime/messages/en.json'
const READER = 'src/runtime/messages/i18n.ts'
/** The texts that a module brings beyond those that it names. */
const FURTHER_KEYS: Record<string, RegExp> = {
  // Behind the login a key may also be put together, or come from data.
  'src/app/routes/PrivateScreens.tsx': /./,
  'src/app/module-shell/ModuleAppShell.tsx': /./,
  // A unit can refuse before the login is done, and the key of the reason is made from its code.
  'src/unit/wire/xmlError.ts': /^t2([01]\d\d|99\d)$/,
}
const TEXTS = 'virtual:english-texts'

/**
 * Keeps the texts of the screens out of the script before login. In a build the English catalogue
 * starts empty, and each module adds the texts whose keys it names before its own code runs: no
 * text can come later than the code that shows it.
 */
export function englishTexts(): Plugin {
  const idOf = (path: string) => normalizePath(projectPath(path))
  let english: Record<string, string> = {}
  return {
    name: 'english-texts',
    apply: 'build',
    enforce: 'pre',
    buildStart() {
      english = JSON.parse(readFileSync(projectPath(CATALOGUE), 'utf8'))
    },
    resolveId: {
      filter: { id: new RegExp(`^${TEXTS}$|/en\\.json$`) },
      handler: (id, importer) => (id === TEXTS || importer === idOf(READER) ? `\0${TEXTS}` : null),
    },
    load: { filter: { id: new RegExp(`^\0${TEXTS}$`) }, handler: () => 'export default {}' },
    transform: {
      filter: { id: { include: /\/src\/.*\.tsx?$/, exclude: /\/node_modules\// } },
      handler(code, id) {
        const named = new Set(code.match(/\bt\d+\b/g))
        const [, further] = Object.entries(FURTHER_KEYS).find(([path]) => id === idOf(path)) ?? []
        const texts = Object.entries(english).filter(
          ([key]) => named.has(key) || further?.test(key),
        )
        if (texts.length === 0) return null
        const addition = `Object.assign(__english, ${JSON.stringify(Object.fromEntries(texts))})`
        // On the first line, so that the lines of error messages stay right.
        return `import __english from '${TEXTS}';${addition};${code}`
      },
    },
  }
}
