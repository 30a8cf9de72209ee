import { basename, dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build } from 'vite'
import { withoutEval } from './withoutEval.ts'

export function projectPath(path: string) {
  return fileURLToPath(new URL(`../../${path}`, import.meta.url))
}

export const alias = { '@': projectPath('src') }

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
