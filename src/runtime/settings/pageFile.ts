import { timedFetch } from '@/unit/wire/timedFetch'
import { staticFileUrl } from './settings'

/** Reads a file beside the page as its host has it now, not as the browser has kept it. */
export function readPageFile<Content>(
  path: string,
  read: (response: Response) => Promise<Content>,
): Promise<Content> {
  return timedFetch(
    staticFileUrl(path),
    (response) => {
      if (!response.ok) throw new Error(`HTTP ${response.status}`)
      return read(response)
    },
    { cache: 'no-cache' },
  )
}
