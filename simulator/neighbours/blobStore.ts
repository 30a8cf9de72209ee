import { randomBytes } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'
import { allowCrossOrigin, header, requestPath, requestUrl, send } from '../http/exchange'
import {
  causeTrouble,
  type PlannedTrouble,
  planHold,
  type Trouble,
  type TroubleScope,
} from '../trouble'
import { reply } from '../wire/command'

export const CONTAINER_PATH = '/scada-container'

type BlobAction = 'check' | 'create' | 'get' | 'put' | 'delete'
type Outcome = [status: number, content?: Buffer | string]

interface BlobScope extends Pick<TroubleScope, 'times' | 'after'> {
  /** Default: any request. */
  action?: BlobAction
}

const CONTAINER_ACTIONS: Record<string, BlobAction> = { GET: 'check', HEAD: 'check', PUT: 'create' }
const BLOB_ACTIONS: Record<string, BlobAction> = { GET: 'get', PUT: 'put', DELETE: 'delete' }
const CROSS_ORIGIN = {
  headers: 'content-type, x-ms-blob-type, x-ms-version',
  methods: 'GET, HEAD, PUT, DELETE',
}
const DAY = 24 * 3600_000

/** The cloud's store of view storages: one container, which only its token opens. */
export function createBlobStore() {
  const troubles: PlannedTrouble[] = []
  const se = new Date(Date.now() + 365 * DAY).toISOString()
  const token = new URLSearchParams({ sp: 'rcwd', se, sig: randomBytes(32).toString('base64') })

  const controls = {
    /** Change it, and pages that hold the former one are refused. */
    token: `?${token}`,
    /** A container that holds a blob exists, whatever this says. */
    hasContainer: false,
    blobs: new Map<string, Buffer>(),
    /** Oldest first. */
    requests: [] as { action?: BlobAction; name: string; hasToken: boolean }[],
    trouble(trouble: Trouble, scope: BlobScope = {}) {
      troubles.push({ trouble, ...scope })
    },
    /** Keeps these requests waiting until the function that it gives is called. */
    hold: (scope: BlobScope) => planHold(troubles, scope),
    recover() {
      troubles.length = 0
    },
  }

  function perform(action: BlobAction, name: string, body: Buffer, blobType?: string): Outcome {
    const { blobs } = controls
    const exists = controls.hasContainer || blobs.size > 0
    controls.hasContainer = exists || action === 'create'
    if (action === 'create') return exists ? [409, 'ContainerAlreadyExists'] : [201]
    if (!exists) return [404, 'ContainerNotFound']
    if (action === 'check') return [200]
    if (action === 'put') {
      if (blobType !== 'BlockBlob') return [400, 'MissingRequiredHeader']
      blobs.set(name, body)
      return [201]
    }
    if (!blobs.has(name)) return [404, 'BlobNotFound']
    if (action === 'get') return [200, blobs.get(name)]
    blobs.delete(name)
    return [202]
  }

  async function serve(request: IncomingMessage, response: ServerResponse) {
    if (allowCrossOrigin(request, response, CROSS_ORIGIN)) return
    const query = requestUrl(request).searchParams
    const name = requestPath(request).slice(CONTAINER_PATH.length + 1)
    const containerActions = query.get('restype') === 'container' ? CONTAINER_ACTIONS : {}
    const action = (name ? BLOB_ACTIONS : containerActions)[request.method ?? '']
    const wanted = [...new URLSearchParams(controls.token)]
    const hasToken = wanted.every(([key, value]) => query.get(key) === value)
    controls.requests.push({ action, name, hasToken })

    const body = await buffer(request)
    const carryOut = async () => {
      if (action && hasToken) perform(action, name, body, header(request, 'x-ms-blob-type'))
      return reply({})
    }
    if (await causeTrouble(troubles, { names: [undefined, action] }, response, carryOut)) return
    if (!hasToken) return answer(response, [403, 'AuthenticationFailed'])
    if (!action) return answer(response, [400, 'InvalidUri'])
    answer(response, perform(action, name, body, header(request, 'x-ms-blob-type')))
  }

  return { controls, serve }
}

/** A text is the code of an error. */
function answer(response: ServerResponse, [status, content = Buffer.alloc(0)]: Outcome) {
  if (typeof content !== 'string') send(response, status, 'application/octet-stream', content)
  else send(response, status, 'application/xml', `<Error><Code>${content}</Code></Error>`)
}
