// Settings of the desktop window. public/env.js explains the keys.
// An environment variable of the same name wins: the place for the token and the key.
window.env = {
  QYW_APP_WEBSITE_NAME: 'Veltrona - Quillary Web Desktop',
  QYW_APP_QYW_VERSION: '5.2.4',
  QYW_APP_IS_DESKTOP_PACKAGE: 'true',
  QYW_APP_IS_EMBEDDED: 'False',
  QYW_APP_EXPERIMENTAL: 'false',
  QYW_APP_READ_ONLY_MODE: 'false',
  QYW_APP_TARGET_ACCESS_LEVEL: '',
  QYW_APP_SCADA_STORAGE: 'azure',
  QYW_APP_AZURE_ACCOUNT: '',
  QYW_APP_AZURE_TOKEN: '',
  QYW_APP_FEATURE_HUB_URL: '',
  QYW_APP_FEATURE_HUB_API_KEY: '',
  QYW_APP_PROXY_USER_API_URL: '',
  QYW_APP_ARCHIVE_URL: 'https://archive.example.com',
  QYW_APP_UPDATE_SERVER_URL: '',
  QYW_APP_FILE_DOWNLOAD_SERVER_URL: '',
  // It hides nothing, and installations that exchange .hst files must share it.
  QYW_APP_HST_HEADER_PASSPHRASE: 'QuillaryHistoryFileHeader2026A',
}
