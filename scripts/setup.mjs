// Installs what is missing. Plain JavaScript without packages: it runs before any is installed.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { findChromium, findProgram } from './programs.mjs'

const INSTALL_STAMP = 'node_modules/.installed-lock'

const PACKAGE_MANAGERS = [
  { name: 'apt-get', refresh: 'update', install: 'install -y', display: 'xvfb xauth' },
  { name: 'dnf', install: 'install -y', display: 'xorg-x11-server-Xvfb' },
  { name: 'pacman', install: '-S --noconfirm', display: 'xorg-server-xvfb' },
]

checkNodeVersion()
installPackages()
if (process.argv.includes('--browser')) installBrowser()

function checkNodeVersion() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
  if (major >= 24 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) return
  fail(`Node.js ${process.versions.node} is not supported. Install 20.19, 22.12, or 24 and newer.`)
}

function installPackages() {
  const lockDigest = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  if (existsSync(INSTALL_STAMP) && readFileSync(INSTALL_STAMP, 'utf8') === lockDigest) return
  console.log('Installing packages ...')
  if (!run('npm ci --include=dev --loglevel=error')) fail('The packages could not be installed.')
  writeFileSync(INSTALL_STAMP, lockDigest)
}

function installBrowser() {
  const needsChromium = !findChromium()
  // The desktop window is tested on a virtual display.
  const needsDisplay = process.platform === 'linux' && !findProgram('xvfb-run')
  if (!needsChromium && !needsDisplay) return

  const manager = PACKAGE_MANAGERS.find(({ name }) => findProgram(name))
  const asRoot = rootPrefix()
  if (manager && asRoot !== undefined) {
    const packages = [needsChromium && 'chromium', needsDisplay && manager.display].filter(Boolean)
    console.log(`Installing ${packages.join(' ')} ...`)
    if (manager.refresh) run(`${asRoot}${manager.name} ${manager.refresh}`)
    run(`${asRoot}${manager.name} ${manager.install} ${packages.join(' ')}`)
  }
  if (!findChromium()) {
    fail('No Chromium was found. Install the package "chromium", or set CHROMIUM_PATH to one.')
  }
}

/** What a command needs in front to run as root without a question; nothing where it cannot. */
function rootPrefix() {
  if (process.getuid?.() === 0) return ''
  return spawnSync('sudo', ['-n', 'true']).status === 0 ? 'sudo -n ' : undefined
}

/** @param {string} command */
function run(command) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  return spawnSync(command, { shell: true, stdio: 'inherit', env }).status === 0
}

/** @param {string} message */
function fail(message) {
  console.error(message)
  process.exit(1)
}
