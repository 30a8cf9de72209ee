import type { BrowserContext, ConsoleMessage } from 'playwright'

/**
 * No other host resolves, IP addresses included. Playwright's routing could abort such requests
 * too, but it answers cross-origin preflights itself and would hide a fault in them.
 */
export const LOOPBACK_ONLY_ARGUMENTS = [
  '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE 127.0.0.1',
  '--no-proxy-server',
]

export function watchForProblems(
  context: BrowserContext,
  pagesUrl: string,
  report: (problem: string) => void,
) {
  context.on('weberror', (error) => report(`Page error: ${error.error().stack || error.error()}`))
  context.on('console', (message) => {
    if (message.type() !== 'error' || isFailedUnitRequest(message, pagesUrl)) return
    report(`Console error: ${message.text()} (${message.location().url})`)
  })
  context.on('request', (request) => {
    const { protocol, hostname } = new URL(request.url())
    if (protocol.startsWith('http') && !['localhost', '127.0.0.1'].includes(hostname)) {
      report(`Blocked request: ${request.url()}`)
    }
  })
}

/** Chromium logs every failed request. Units may fail; a file of the pages may not. */
function isFailedUnitRequest(message: ConsoleMessage, pagesUrl: string) {
  const { url } = message.location()
  const isPageFile = url.startsWith(pagesUrl) && !/\/(xml\.cgi|metadata\.json)$/.test(url)
  return message.text().startsWith('Failed to load resource') && !isPageFile
}
