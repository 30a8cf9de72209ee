// Installs what is missing. Plain JavaScript without packages: it runs before any is installed.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { findChromium, findProgram } from './programs.mjs'

const INSTALL_STAMP = 'node_modules/.installed-lock'

const PACKAGE_MANAGERS = [
  {
    name: 'apt-get',
    refresh: 'update',
    install: '-o DPkg::Lock::Timeout=300 install -y',
    display: 'xvfb xauth',
  },
  { name: 'dnf', install: 'install -y', display: 'xorg-x11-server-Xvfb' },
  { name: 'pacman', install: '-S --noconfirm', display: 'xorg-server-xvfb' },
]
const manager = PACKAGE_MANAGERS.find(({ name }) => findProgram(name))

checkNodeVersion()
installPackages()
if (process.argv.includes('--browser')) installBrowser()
if (process.argv.includes('--display')) installDisplay()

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
  if (findChromium()) return
  installFromSystem('chromium')
  // Ubuntu has no such package, other systems have no such manager, or a sudo that asks.
  if (!findChromium()) run('npx playwright install chromium')
  if (findChromium()) return
  fail('No Chromium was found. Install the package "chromium", or set CHROMIUM_PATH to one.')
}

/** The desktop window is tested on a virtual display, or else on the user's own. */
function installDisplay() {
  if (process.platform !== 'linux' || process.env.DISPLAY || findProgram('xvfb-run')) return
  const packages = manager?.display ?? 'xvfb'
  installFromSystem(packages)
  if (findProgram('xvfb-run')) return
  fail(`The desktop window's test needs a display. Install ${packages}, or set DISPLAY.`)
}

/** @param {string} packages */
function installFromSystem(packages) {
  const asRoot = rootPrefix()
  if (!manager || asRoot === undefined) return
  console.log(`Installing ${packages} ...`)
  if (manager.refresh) {
    const refresh = `${asRoot}${manager.name} ${manager.refresh}`
    // A new machine may be doing the same by itself, and apt-get waits for no lock on its lists.
    for (let tries = 1; !run(refresh) && tries < 10; tries++) spawnSync('sleep', ['6'])
  }
  run(`${asRoot}${manager.name} ${manager.install} ${packages}`)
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
