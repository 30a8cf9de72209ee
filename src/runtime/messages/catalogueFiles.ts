import { timedFetch } from '@/unit/wire/timedFetch'

/**
 * A catalogue is a file named by its language code. They stay data, and are no scripts: the service
 * worker stores every script at the first visit, and a browser never asks again for one that failed.
 */
const FILE_URLS = import.meta.glob<string>(['./*.json', '!./en.json'], {
  query: '?url&no-inline',
  import: 'default',
  eager: true,
})

/** Gives nothing for a language that has no catalogue. */
export async function fetchCatalogue(code: string): Promise<Record<string, string> | undefined> {
  const url = FILE_URLS[`./${code}.json`]
  if (!url) return undefined
  // With a time limit, or one that hangs would leave every later login of this page in English.
  return timedFetch(url, (response) => {
    if (!response.ok) throw new Error(`Status ${response.status}`)
    return response.json()
  })
}
