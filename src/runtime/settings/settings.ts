import { version } from '../../../package.json'
import { buildEnvironmentConfig } from './environmentConfig'
import type { SettingsRecord } from './settingKeys'

declare global {
  /** Set by `env.js` beside the page. The start-up removes it outside the desktop package. */
  var env: SettingsRecord | undefined
  /** Present only in the desktop window. */
  var desktopConstants: Readonly<SettingsRecord> | undefined
}

export const appPackage = { version }

/** A snapshot, taken when this module is first loaded. */
export const {
  getSetting,
  websiteName,
  isEmbedded,
  isDesktopPackage,
  isExperimental,
  scadaStorageKind,
  isAzureStorage,
  isXmlStorage,
  webAppUrl,
  archiveUrl,
  desktopInstallerUrl,
  updateServerUrl,
  fileDownloadServerUrl,
  staticFileUrl,
} = buildEnvironmentConfig({
  env: globalThis.env,
  desktopConstants: globalThis.desktopConstants,
  isDevelopment: import.meta.env.MODE === 'development',
  packageVersion: version,
  pageUrl: globalThis.location?.href ?? 'http://localhost/',
})
