import { accessSync, constants } from 'node:fs'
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

/** The Chromium named by CHROMIUM_PATH, else the first one on the PATH. */
export function findChromium() {
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'chrome']
  return process.env.CHROMIUM_PATH || names.map(findProgram).find(Boolean)
}

/** @param {string} name */
export function findProgram(name) {
  const fileName = process.platform === 'win32' ? `${name}.exe` : name
  const folders = (process.env.PATH ?? '').split(delimiter)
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
