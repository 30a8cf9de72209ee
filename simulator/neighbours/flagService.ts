import type { IncomingMessage, ServerResponse } from 'node:http'
import { allowCrossOrigin, header, requestUrl, sendJson, sendNotFound } from '../http/exchange'

export const FLAG_SERVICE_KEY = 'simulated-site/demo'

/** Answers the polls of a FeatureHub client. */
export function createFlagService() {
  const flags: Record<string, boolean> = {}
  const contexts: Record<string, string>[] = []
  // A client ignores a value whose version is not above the one it holds.
  let version = 0

  return {
    /** Change it, and the next poll brings the change. */
    flags,
    /** The attributes of the latest polls, oldest first. */
    contexts,
    serve(request: IncomingMessage, response: ServerResponse) {
      const headers = 'content-type, if-none-match, x-featurehub'
      if (allowCrossOrigin(request, response, { headers })) return
      if (requestUrl(request).searchParams.get('apiKey') !== FLAG_SERVICE_KEY) {
        return sendNotFound(response)
      }
      if (contexts.push(readContext(header(request, 'x-featurehub'))) > 100) contexts.shift()
      version = Math.max(version + 1, Date.now())
      const features = Object.entries(flags).map(([key, value]) => {
        return { id: key, key, value, version, type: 'BOOLEAN', l: false }
      })
      // The client asks for this header, and Chromium logs an error unless it may.
      response.setHeader('access-control-expose-headers', 'etag')
      sendJson(response, [{ id: 'simulated-site', features }])
    },
  }
}

function readContext(text = '') {
  return Object.fromEntries(new URLSearchParams(text.replaceAll(',', '&')))
}
