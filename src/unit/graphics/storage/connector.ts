export type StorageResult =
  { succeeded: true; error?: undefined } | { succeeded: false; error: Error }

export type FetchResult =
  | { succeeded: true; blobBody: Uint8Array }
  | {
      succeeded: false
      error: Error
      /** Nothing was ever stored. Any other failure says nothing of what is there. */
      isMissing?: boolean
      /** Where "missing" is only likely: fails unless a second look says the same. */
      confirmMissing?: () => Promise<void>
      /** Somebody has stored a shorter file in the middle of the read. */
      isOvertaken?: boolean
    }

/** The place where a site's views lie, as one file. Only `connect` fails; the others tell. */
export interface StorageConnector<Payload> {
  connect(): Promise<void>
  /** `answerLimitMs` is for the start of the answer alone. */
  fetch(answerLimitMs?: number): Promise<FetchResult>
  put(payload: Payload): Promise<StorageResult>
  delete(): Promise<StorageResult>
}

/** One reply may hold the whole file. */
export const WHOLE_FILE_TIME_LIMIT_MS = 300_000

export function toFailure(cause: unknown): { succeeded: false; error: Error } {
  return { succeeded: false, error: cause instanceof Error ? cause : new Error(String(cause)) }
}

export function logFailure(operation: string, cause: unknown) {
  const failure = toFailure(cause)
  console.warn(`${operation} error: ${failure.error.message}`)
  return failure
}
