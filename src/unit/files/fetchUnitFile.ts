import { buildProxyRequest } from '../wire/proxy'
import { timedFetch } from '../wire/timedFetch'

const TIME_LIMIT_MS = 120_000

/** A file that an older unit serves beside its commands, also through the proxy. */
export function fetchUnitFile(unitUrl: string, fileName: string): Promise<Uint8Array<ArrayBuffer>> {
  const { url, headers } = buildProxyRequest(unitUrl, fileName)
  return timedFetch(
    url,
    async (response) => {
      const { status, statusText } = response
      if (status !== 200) throw new Error('t4402', { cause: `${status} ${statusText}` })
      return new Uint8Array(await response.arrayBuffer())
    },
    // Each query and each report writes the same file again.
    { headers, unitUrl, cache: 'no-store', timeLimitMs: TIME_LIMIT_MS },
  )
}
