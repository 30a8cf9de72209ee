import { sessionStore } from '@/lib/stores'

/** The entries of the per-session store. The units' older interface shares these names. */
export enum SessionKey {
  AUTH_LEVEL = 'AuthLevel',
  USER = 'User',
  /** Placed only by the older interface: this program never stores a password. */
  PASSWORD = 'Password',
  LANGUAGE = 'Language',
  FULL_LANGUAGE = 'FullLanguage',
  PROXY = 'smProxy',
  BACKEND_IP = 'xmlBackendIp',
  BACKEND_PROTOCOL = 'xmlBackendProtocol',
  /** Placed only by the older interface. */
  UNIT_XML_URL = 'unitXMLURL',
  TOKENS = 'sessionToken',
  METADATA = 'metadata',
  CHANGE_TOKEN = 'sessionTokenChange',
  INITIAL_UNIT = 'initialUnit',
  SELECTED_UNIT = 'selectedUnit',
}

export function removeEntries(...keys: SessionKey[]) {
  for (const key of keys) sessionStore.remove(key)
}
