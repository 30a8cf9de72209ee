import type { IncomingMessage, ServerResponse } from 'node:http'
import { allowCrossOrigin, requestPath, send, sendNotFound } from '../http/exchange'

const FOLDERS = { spk: 'sw_shared', lpk: 'Orbos_shared', epk: 'EDF_shared' }
const PACKAGE_SIZE = 300_000

/** The maker's server: for each kind of package a script that names the newest, and a folder. */
export function createUpdateServer() {
  // The versions that the simulated units run, so that no update is due unless a test says so.
  const latest = {
    spk: 'HM60A-4.1.2.spk',
    lpk: 'Orbos5.3.lpk',
    epk: 'EDF_Files_Update_20240214.epk',
  }

  return {
    latest,
    serve(request: IncomingMessage, response: ServerResponse) {
      if (allowCrossOrigin(request, response, { headers: 'content-type' })) return
      const path = requestPath(request)
      for (const kind of ['spk', 'lpk', 'epk'] as const) {
        const name = latest[kind]
        if (path === `/get_${kind}_latest.php`) return send(response, 200, 'text/plain', name)
        if (path === `/${FOLDERS[kind]}/${name}`) {
          return send(response, 200, 'application/octet-stream', Buffer.alloc(PACKAGE_SIZE, name))
        }
      }
      sendNotFound(response)
    },
  }
}
