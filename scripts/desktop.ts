// Opens a desktop package in its window: desktop.ts FOLDER [arguments for the host program]
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join, resolve } from 'node:path'
import { createChromiumHost } from '@/shell/desktop/chromiumHost'
import { createWindow } from '@/shell/desktop/createWindow'
import { readLaunch } from '@/shell/desktop/launch'
import { projectPath } from './build/bundleScript'
import { findChromium, QUIET_CHROMIUM_ARGUMENTS } from './programs.mjs'

const [folder = '', ...hostArguments] = process.argv.slice(2)
const appDirectory = resolve(folder)

if (process.getuid?.() === 0) {
  console.warn('Running as root, where the window can only open without its sandbox.')
  hostArguments.push('--no-sandbox')
}

const electronPath = process.env.DESKTOP_HOST === 'chromium' ? undefined : findElectron()
const chromiumPath = findChromium()

if (electronPath) {
  const { status } = spawnSync(electronPath, [appDirectory, ...hostArguments], { stdio: 'inherit' })
  process.exit(status ?? 1)
} else if (chromiumPath) {
  const host = createChromiumHost({
    programPath: chromiumPath,
    profileDirectory: process.env.DESKTOP_PROFILE || join(homedir(), '.quillary-web'),
    furtherArguments: [...QUIET_CHROMIUM_ARGUMENTS, ...hostArguments],
    onExit: process.exit,
  })
  await createWindow(host, readLaunch(appDirectory))
} else {
  console.error('No window host was found. Run "npx install-electron", or install Chromium.')
  process.exit(1)
}

/** Looks for the file, since importing the package would start a download when it is missing. */
function findElectron() {
  const pathFile = projectPath('node_modules/electron/path.txt')
  if (!existsSync(pathFile)) return undefined
  const programPath = projectPath(`node_modules/electron/dist/${readFileSync(pathFile, 'utf8')}`)
  return existsSync(programPath) ? programPath : undefined
}
