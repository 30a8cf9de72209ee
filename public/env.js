// Settings of the pages on a web host. Every value is a text; a switch is on only for 'true'.
// Whoever can load the page can read this file: give the token and the key narrow rights.
window.env = {
  QYW_APP_WEBSITE_NAME: 'Veltrona - Quillary Web',
  // One patch ahead of the release, since the pages show one patch less.
  QYW_APP_QYW_VERSION: '5.2.4',
  QYW_APP_EXPERIMENTAL: 'false',
  // STOREMANAGER, TECHNICIAN or SUPERVISOR; empty means SUPERVISOR.
  QYW_APP_TARGET_ACCESS_LEVEL: '',

  // Where graphic views are kept: 'xml' on the unit, 'azure' in the account below. With 'xml' only a G09
  // unit has graphic views: a G10 needs 'azure'.
  QYW_APP_SCADA_STORAGE: 'xml',
  QYW_APP_AZURE_ACCOUNT: '',
  QYW_APP_AZURE_TOKEN: '',

  // Without both, the flags come from feature-flags.json alone.
  QYW_APP_FEATURE_HUB_URL: '',
  QYW_APP_FEATURE_HUB_API_KEY: '',
  // Host and path of the cloud proxy's user service, without a scheme.
  QYW_APP_PROXY_USER_API_URL: '',

  // Encodes the header of an exported .hst file that holds letters beyond Latin-1. It hides nothing,
  // and installations that are to open each other's files must share it.
  QYW_APP_HST_HEADER_PASSPHRASE: 'QuillaryHistoryFileHeader2026A',

  // For pages that a unit serves: where a user goes on to after accepting the unit's certificate.
  // Empty means the maker's web application.
  QYW_APP_WEB_APP_URL: '',
  // Where the login offers the desktop version: downloads/desktop/Veltrona-QuillaryWeb-VERSION.exe, with
  // the version of package.json. No build puts it there. Empty means the folder of this page.
  QYW_APP_ARCHIVE_URL: '',
  // Empty means that no update is looked for.
  QYW_APP_UPDATE_SERVER_URL: '',
  QYW_APP_FILE_DOWNLOAD_SERVER_URL: '',
}
