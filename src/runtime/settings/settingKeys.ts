/** Begins every key of `env.js` and of the desktop constants. It must occur in no file path. */
export const SETTING_PREFIX = 'QYW_APP_'

export type SettingKey =
  | 'WEBSITE_NAME'
  | 'IS_DESKTOP_PACKAGE'
  | 'IS_EMBEDDED'
  | 'SCADA_STORAGE'
  | 'AZURE_ACCOUNT'
  | 'AZURE_TOKEN'
  | 'TARGET_ACCESS_LEVEL'
  | 'FEATURE_HUB_URL'
  | 'FEATURE_HUB_API_KEY'
  | 'PROXY_USER_API_URL'
  | 'READ_ONLY_MODE'
  | 'WEB_APP_URL'
  | 'ARCHIVE_URL'
  | 'UPDATE_SERVER_URL'
  | 'FILE_DOWNLOAD_SERVER_URL'
  | 'HST_HEADER_PASSPHRASE'
  | 'QYW_VERSION'
  | 'EXPERIMENTAL'
  | 'DESKTOP_STATIC_PATH'

/** Texts by prefixed key. */
export type SettingsRecord = Record<string, string | undefined>

export function prefixed(key: SettingKey) {
  return SETTING_PREFIX + key
}
