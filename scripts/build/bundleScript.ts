import { basename, dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build } from 'vite'
import { withoutEval } from './withoutEval.ts'

export function projectPath(path: string) {
  return fileURLToPath(new URL(`../../${path}`, import.meta.url))
}

export const alias = { '@': projectPath('src') }

/** The oldest that are served. A build lowers syntax alone: `src/lib/olderBrowsers.ts` adds methods. */
export const OLDEST_BROWSERS = ['chrome109', 'edge109', 'firefox115', 'safari16.4']

interface Script {
  /** From the project's root. */
  entry: string
  target: string
  format: 'iife' | 'cjs' | 'es'
  constants?: Record<string, unknown>
}

/** Builds a program that runs outside the page into one file. */
export async function bundleScript({ entry, target, format, constants = {} }: Script) {
  await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    plugins: [withoutEval()],
    resolve: { alias },
    define: constants,
    build: {
      target: OLDEST_BROWSERS,
      outDir: dirname(target),
      emptyOutDir: false,
      lib: {
        entry: projectPath(entry),
        formats: [format],
        name: '_',
        fileName: () => basename(target),
      },
      rolldownOptions: { external: ['electron', /^node:/] },
    },
  })
}
