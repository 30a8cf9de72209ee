/*
 * Keeps one blob per key in a container and reads, writes and deletes it over HTTP. Each request
 * is handed to the `SasPolicy`, which was given `send` for the transfer itself. A request may name
 * one refusal that it expects, which comes back as undefined, while other refusals throw. Reading
 * and changing turn such errors into results, but `connect` passes them on to its caller.
 */
import { sha256Hex } from '@/lib/digest'
import { type TimedRequest, timedFetch } from '../../wire/timedFetch'
import {
  type FetchResult,
  logFailure,
  type StorageConnector,
  type StorageResult,
  WHOLE_FILE_TIME_LIMIT_MS,
} from './connector'
import type { ZipBytes } from './convertors'
import { SasPolicy, SasStore } from './sas'

export interface AzureConfig {
  /** The account's host. */
  ACCOUNT: string
  SAS_TOKEN: string
  CONTAINER_NAME: string
}

interface BlobRequest extends Pick<TimedRequest, 'method' | 'headers' | 'body' | 'answerLimitMs'> {
  url: string
  /** The one refusal that is an answer, not a failure. */
  allowedStatus?: number
}

const NOT_FOUND = 404
const ALREADY_EXISTS = 409

/** Keeps the views in a blob of the cloud account. */
export class AzureConnector implements StorageConnector<ZipBytes> {
  readonly #clientUrl: string
  readonly #blobClientUrl: string
  readonly #policy

  constructor(key: string, { ACCOUNT, SAS_TOKEN, CONTAINER_NAME }: AzureConfig) {
    // The hash consists of hex digits only, so no character of the key can disturb the URL.
    const blockBlobName = sha256Hex(key)
    this.#clientUrl = `https://${ACCOUNT}/${CONTAINER_NAME}`
    this.#blobClientUrl = `${this.#clientUrl}/${blockBlobName}`
    this.#policy = new SasPolicy(new SasStore(SAS_TOKEN), send)
  }

  async connect() {
    const url = `${this.#clientUrl}?restype=container`
    // An answer without content is still an array and thus truthy. Only a 404 gets to the creation
    // below.
    if (await this.#policy.sendRequest({ url, allowedStatus: NOT_FOUND })) return
    // A 409 means that the container has come into being since the check above, which is just as
    // good.
    await this.#policy.sendRequest({ url, method: 'PUT', allowedStatus: ALREADY_EXISTS })
  }

  async fetch(answerLimitMs?: number): Promise<FetchResult> {
    try {
      const url = this.#blobClientUrl
      const blobBody = await this.#policy.sendRequest({
        ...{ url, answerLimitMs },
        allowedStatus: NOT_FOUND,
      })
      if (blobBody) return { succeeded: true, blobBody }
      // `isMissing` lets `ViewStorage` open with no views, where another failure would make it
      // throw.
      return { succeeded: false, error: new Error('No views are stored'), isMissing: true }
    } catch (error) {
      return logFailure('Azure connector FETCH', error)
    }
  }

  put(zip: ZipBytes) {
    return this.#change({ method: 'PUT', headers: { 'x-ms-blob-type': 'BlockBlob' }, body: zip })
  }

  delete() {
    return this.#change({ method: 'DELETE' })
  }

  async #change(request: Omit<BlobRequest, 'url'>): Promise<StorageResult> {
    try {
      // Neither `put` nor `delete` names an allowed status, so deleting a blob that does not exist
      // gives a failed result.
      await this.#policy.sendRequest({ ...request, url: this.#blobClientUrl })
      return { succeeded: true }
    } catch (error) {
      return logFailure(`Azure connector ${request.method}`, error)
    }
  }
}

/** The answer's content; nothing for the allowed refusal. */
function send({ url, allowedStatus, ...request }: BlobRequest) {
  const read = async (response: Response) => {
    const content = new Uint8Array(await response.arrayBuffer())
    if (response.ok) return content
    // Without an allowed status this compares with undefined, which no status equals, and the
    // refusal throws.
    if (response.status === allowedStatus) return undefined
    throw new Error(`The storage answered with HTTP ${response.status}`)
  }
  const timeLimitMs = WHOLE_FILE_TIME_LIMIT_MS
  // With `no-store` the browser's HTTP cache cannot answer with an older state of the blob.
  return timedFetch(url, read, { ...request, cache: 'no-store', timeLimitMs })
}
