/** Keys of the persistent store. Logout removes the first two. */
export const PERSISTED_KEYS = {
  language: 'interfaceLanguage',
  proxy: 'smProxy',
  addressBook: 'addressbook',
} as const

/** The label of one line of a device's status summary, and the device field that it shows. */
export const CPT_LABEL = 'CPT'
export const CPT_KEY = 'cpt'

/** Ends the links that send a user to a unit's own HTTPS page to accept its certificate. */
export const LOGIN_QUERY_SUFFIX = '?qywlogin=true'
