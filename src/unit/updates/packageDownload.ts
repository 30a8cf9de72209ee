import { timedFetch } from '../wire/timedFetch'
import { fetchText } from './latestSoftware'
import { getVersionFromFileName, type UpdateType } from './updateTypes'

/** The newest package of a kind, as its server names it. */
export interface LatestPackage {
  fileName: string
  version: string
  url: string
}

export interface DownloadOptions {
  signal?: AbortSignal
  /** In whole per cent. */
  onProgress?: (progress: number) => void
  /** For a package whose damage shows when it is opened here, before any unit gets it. */
  isSizeOptional?: boolean
}

export async function fetchLatestPackage(
  latestFileUrl: string,
  filesFolder: string,
  type: UpdateType,
): Promise<LatestPackage> {
  const fileName = await fetchText(latestFileUrl)
  if (!fileName) throw new Error('The server names no package')
  const url = `${filesFolder}/${encodeURIComponent(fileName)}`
  return { fileName, version: getVersionFromFileName(fileName, type), url }
}

/** The packages of the older generations have no script that names the newest, only a listing. */
export async function fetchLatestEdfPackage(folderUrl: string): Promise<LatestPackage> {
  const listing = await timedFetch(folderUrl, (response) => checkStatus(response).text())
  const fileName = findNewestEdfFile(listing)
  if (!fileName) throw new Error('The listing names no package')
  return {
    fileName,
    version: getEdfVersion(fileName),
    url: folderUrl + encodeURIComponent(fileName),
  }
}

/** Has no time limit, since a store's line can be slow: the caller ends it by `signal`. */
export async function downloadPackage(
  { url, fileName }: LatestPackage,
  { signal, onProgress, isSizeOptional }: DownloadOptions = {},
): Promise<File> {
  const { body, headers } = checkStatus(await fetch(url, { signal }))
  if (!body) throw new Error('ReadableStream not yet supported in this browser.')
  // Of a compressed answer, "content-length" counts other bytes than those that arrive here.
  const size = Number(
    headers.get(headers.has('content-encoding') ? 'x-file-size' : 'content-length'),
  )
  if (!size && !isSizeOptional) throw new Error('Response size header unavailable')

  let received = 0
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(part, stream) {
      received += part.length
      if (size) onProgress?.(Math.min(Math.round((received / size) * 100), 100))
      stream.enqueue(part)
    },
  })
  const content = await new Response(body.pipeThrough(counter)).blob()
  if (received < size) throw new Error(`Only ${received} of ${size} bytes arrived`)
  return new File([content], fileName)
}

function checkStatus(response: Response) {
  if (!response.ok) throw new Error(`${response.status} ${response.statusText}`)
  return response
}

/** The n-th text of the listing, a date followed by a size, belongs to its n-th EDF link. */
function findNewestEdfFile(listing: string): string | undefined {
  const page = new DOMParser().parseFromString(listing, 'text/html')
  const nodes = [...page.querySelectorAll('pre')].flatMap((block) => [...block.childNodes])
  const textsOf = (type: number) =>
    nodes.flatMap((node) => (node.nodeType === type && node.textContent?.trim()) || [])

  const times = textsOf(Node.TEXT_NODE).map((text) => Date.parse(text.replace(/\s+\S+$/, '')))
  const names = textsOf(Node.ELEMENT_NODE).filter((text) => /ED[34]/.test(text))
  return names[times.indexOf(Math.max(...times.filter(Number.isFinite)))]
}

/** "20230512" of "RZ_ED3_files_2023_5_12.zip"; the name itself when it holds no date. */
function getEdfVersion(fileName: string): string {
  const [, year, month, day] = fileName.match(/^(?:[^_.]*_){3}(\d{4})_(\d\d?)_(\d\d?)\b/) ?? []
  return year && month && day ? year + month.padStart(2, '0') + day.padStart(2, '0') : fileName
}
