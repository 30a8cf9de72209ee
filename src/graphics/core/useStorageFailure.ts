import { useSCADA } from '@/runtime/graphics-storage/SCADAProvider'

/** Why the cloud views are missing, with the call that reads them again where that may help. */
export function useStorageFailure() {
  const { storageConnectionError, retry } = useSCADA().scadaStorage
  if (!storageConnectionError) return undefined
  return { messageKey: retry ? 't5299' : 't3803', retry }
}
