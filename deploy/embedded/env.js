// Settings of the pages that a unit serves itself. public/env.js explains the keys.
window.env = {
  QYW_APP_WEBSITE_NAME: 'Veltrona - Quillary Web',
  QYW_APP_QYW_VERSION: '5.2.4',
  QYW_APP_IS_EMBEDDED: 'true',
  QYW_APP_EXPERIMENTAL: 'false',
  QYW_APP_TARGET_ACCESS_LEVEL: '',
  QYW_APP_WEB_APP_URL: '',
  // No storage is opened here, but the pages for the unit's own graphics need a kind: 'xml' for a G09
  // unit, 'azure' for any other, such as a G10.
  QYW_APP_SCADA_STORAGE: 'xml',
  // It hides nothing, and installations that exchange .hst files must share it.
  QYW_APP_HST_HEADER_PASSPHRASE: 'QuillaryHistoryFileHeader2026A',
}
