import type { ScadaStorageState } from './SCADAProvider'

export interface OpenedStorage extends Omit<ScadaStorageState, 'instance'> {
  storage: ScadaStorageState['instance']
}

/**
 * Opens the site's storage of graphic views. This version has no connector for either storage kind,
 * so every build gets the answer of an embedded one: there is none, and nothing to wait for.
 */
export function useScadaStorage(): OpenedStorage {
  return { storage: null, isLoading: false, storageConnectionError: null }
}
