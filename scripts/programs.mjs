import { accessSync, constants } from 'node:fs'
import { createRequire } from 'node:module'
import { delimiter, join } from 'node:path'

/** Keeps the browser from calling home, which a closed network answers slowly. */
export const QUIET_CHROMIUM_ARGUMENTS = [
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--no-first-run',
]

const UNWANTED_FEATURES = [
  // Chromium loads these pages for the address bar of every window, a headless one too.
  'WebUIOmniboxPopup,WebUIOmniboxAimPopup,WebUIOmniboxFullPopup',
  // The switch replaces Playwright's own, so what matters of that list is repeated.
  'AvoidUnnecessaryBeforeUnloadCheckSync,DestroyProfileOnBrowserClose,PaintHolding',
  'HttpsUpgrades,HttpsFirstBalancedModeAutoEnable,ThirdPartyStoragePartitioning',
  'AimEnabled,LensOverlay,MediaRouter,NetworkTimeServiceQuerying,OptimizationHints,PreconnectToSearch',
].join()

export const TEST_CHROMIUM_ARGUMENTS = [
  ...QUIET_CHROMIUM_ARGUMENTS,
  `--disable-features=${UNWANTED_FEATURES}`,
]

/** The Chromium named by CHROMIUM_PATH, else one on the PATH, in its usual place, or Playwright's. */
export function findChromium() {
  const names = ['chromium', 'google-chrome', 'chrome']
  // On Ubuntu this is a script that starts the snap.
  if (!isExecutable('/snap/bin/chromium')) names.push('chromium-browser')
  return (
    process.env.CHROMIUM_PATH ||
    names.map(findProgram).find(Boolean) ||
    usualPlaces().find(isExecutable) ||
    playwrightChromium()
  )
}

/** Neither macOS nor Windows puts a browser on the PATH. */
function usualPlaces() {
  const applications = ['Google Chrome', 'Chromium', 'Microsoft Edge']
  const programs = ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe']
  const programFolders = ['PROGRAMFILES', 'PROGRAMFILES(X86)', 'LOCALAPPDATA'].flatMap(
    (name) => process.env[name] ?? [],
  )
  return [
    ...applications.map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`),
    ...programs.flatMap((program) => programFolders.map((folder) => join(folder, program))),
  ]
}

/**
 * What "npx playwright install chromium" has fetched.
 * @returns {string | undefined}
 */
function playwrightChromium() {
  try {
    // Not imported above, since this file also runs before any package is installed.
    const path = createRequire(import.meta.url)('playwright').chromium.executablePath()
    return isExecutable(path) ? path : undefined
  } catch {
    return undefined
  }
}

/** @param {string} name */
export function findProgram(name) {
  const fileName = process.platform === 'win32' ? `${name}.exe` : name
  // A snap has a temporary folder of its own, where no test finds what it saved.
  const folders = (process.env.PATH ?? '').split(delimiter).filter((it) => !it.startsWith('/snap/'))
  return folders.map((folder) => join(folder, fileName)).find(isExecutable)
}

/** @param {string} path */
function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}
