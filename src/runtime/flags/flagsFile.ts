import { prefixed } from '../settings/settingKeys'
import { staticFileUrl } from '../settings/settings'
import builtInFlags from './feature-flags.json'
import type { FlagMap } from './flagClient'

const FILE_NAME = 'feature-flags.json'
const TIME_LIMIT_MS = 5000

export function getFlagsFileUrl(desktopConstants = globalThis.desktopConstants) {
  const directory = desktopConstants?.[prefixed('DESKTOP_STATIC_PATH')]
  return directory ? toFileUrl(`${directory}/${FILE_NAME}`) : staticFileUrl(FILE_NAME)
}

/** Never fails: the file is not kept for offline starts, and the pages must open without it. */
export async function readFlagsFile(url: string): Promise<FlagMap> {
  try {
    const signal = AbortSignal.timeout(TIME_LIMIT_MS)
    // Or a browser may go on with the file of a former release.
    const response = await fetch(url, { signal, cache: 'no-cache' })
    if (!response.ok) throw new Error(`status ${response.status}`)
    const flags = await response.json()
    if (flags?.constructor !== Object) throw new Error('not a table of flags')
    return flags
  } catch (error) {
    console.warn(`${FILE_NAME} could not be read (${error}); using the built-in flags.`)
    return builtInFlags
  }
}

/** Takes "/opt/app", "C:\app" and the network path "\\server\share". */
function toFileUrl(path: string) {
  const encoded = encodeURI(path.replaceAll('\\', '/')).replace(/[#?]/g, encodeURIComponent)
  return encoded.startsWith('//') ? `file:${encoded}` : `file:///${encoded.replace(/^\//, '')}`
}
