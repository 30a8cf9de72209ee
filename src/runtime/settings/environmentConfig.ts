import { DEFAULT_WEB_APP_URL } from './addresses'
import { prefixed, type SettingKey, type SettingsRecord } from './settingKeys'

export type EnvironmentConfig = ReturnType<typeof buildEnvironmentConfig>

interface Sources {
  env?: SettingsRecord
  desktopConstants?: SettingsRecord
  isDevelopment: boolean
  packageVersion: string
  pageUrl: string
}

const DEFAULTS = { [prefixed('WEBSITE_NAME')]: 'Veltrona - Quillary Web' }

export function buildEnvironmentConfig(sources: Sources) {
  const record: SettingsRecord = { ...DEFAULTS, ...sources.env, ...sources.desktopConstants }
  const getSetting = (key: SettingKey) => record[prefixed(key)]
  const isOn = (key: SettingKey) => getSetting(key) === 'true'

  const pageFolder = new URL('.', sources.pageUrl)
  const scadaStorageKind = getSetting('SCADA_STORAGE')
  const archiveUrl =
    getSetting('ARCHIVE_URL') || `https://${pageFolder.host}${pageFolder.pathname.slice(0, -1)}`

  return {
    getSetting,
    websiteName: getSetting('WEBSITE_NAME') ?? '',
    isEmbedded: isOn('IS_EMBEDDED'),
    isDesktopPackage: isOn('IS_DESKTOP_PACKAGE'),
    isExperimental: isOn('EXPERIMENTAL') || sources.isDevelopment,
    scadaStorageKind,
    isAzureStorage: scadaStorageKind === 'azure',
    isXmlStorage: scadaStorageKind === 'xml',
    webAppUrl: getSetting('WEB_APP_URL') || DEFAULT_WEB_APP_URL,
    archiveUrl,
    desktopInstallerUrl: `${archiveUrl}/downloads/desktop/Veltrona-QuillaryWeb-${sources.packageVersion}.exe`,
    // The program itself fetches from these two, so they have no example value to fall back on.
    updateServerUrl: getSetting('UPDATE_SERVER_URL') || undefined,
    fileDownloadServerUrl: getSetting('FILE_DOWNLOAD_SERVER_URL') || undefined,
    /** The address of a file that is shipped beside the page, wherever the page lies. */
    staticFileUrl: (path: string) => new URL(path, pageFolder).href,
  }
}
