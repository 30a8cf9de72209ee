// Runs once before the flows, and again before each rerun in watch mode.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    pagesFolder: string
  }
}

/** A folder for each run: no flow tests a stale build, and two runs never share one. */
export default function buildPages(project: TestProject) {
  const { PAGES_DIR } = process.env
  if (PAGES_DIR) return project.provide('pagesFolder', resolve(PAGES_DIR))

  const folder = mkdtempSync(join(tmpdir(), 'pages-'))
  const build = () => {
    // Vite allows a project one build at a time, but builds into different folders share nothing.
    const options = ['--bypass-lock', '--logLevel', 'warn', '--emptyOutDir', '--outDir', folder]
    execFileSync(process.execPath, ['node_modules/vite/bin/vite.js', 'build', ...options], {
      stdio: 'inherit',
      // Under the tests' own value the pages would get React's development build.
      env: { ...process.env, NODE_ENV: 'production' },
    })
  }
  build()
  project.onTestsRerun(build)
  project.provide('pagesFolder', folder)
  return () => rmSync(folder, { recursive: true, force: true })
}
