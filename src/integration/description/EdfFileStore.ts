import { openZip } from '@/lib/readZip'
import { readPageFile } from '@/runtime/settings/pageFile'

/** Beside the page. The build writes the folder's listing. */
const edfFolders = { filesEdfFolder: 'files/edf/' }

const LISTING = 'index.json'
const ED4_ENTRY = 'edffile.ed3'

/** The device descriptions that come with the program, kept once they are loaded. */
export const EdfFileStore = {
  edfFilesMap: new Map<string, string>(),

  getAllEdfFileNames: () => fetchFile<string[]>(LISTING, (response) => response.json()),

  async getEdfFile(name: string) {
    if (!EdfFileStore.edfFilesMap.has(name)) await EdfFileStore.loadEdfFile(name)
    return EdfFileStore.edfFilesMap.get(name) ?? ''
  },

  async loadEdfFile(name: string) {
    const read = READERS.get(name.split('.')[1]) ?? (async () => '')
    EdfFileStore.edfFilesMap.set(name, await readListed(name, read))
  },

  loadEd4File: (name: string) => readListed(name, readEd4),
}

const READERS = new Map<string | undefined, (name: string) => Promise<string>>([
  ['ed3', (name) => fetchFile(name, (response) => response.text())],
  ['ed4', readEd4],
])

/** Only a listed name is fetched, so that none can lead out of the folder. */
async function readListed(name: string, read: (name: string) => Promise<string>) {
  try {
    if ((await EdfFileStore.getAllEdfFileNames()).includes(name)) return await read(name)
  } catch (cause) {
    throw new Error(`EDF file ${name} is invalid see output ${cause}`, { cause })
  }
  throw new Error(`EDF file ${name} does not exists`)
}

async function readEd4(name: string) {
  const entries = await openZip(await fetchFile(name, (response) => response.blob()))
  const entry = entries.find((one) => one.name === ED4_ENTRY)
  if (!entry) throw new Error(`The archive has no ${ED4_ENTRY}`)
  return new TextDecoder().decode(await entry.read())
}

function fetchFile<Content>(name: string, read: (response: Response) => Promise<Content>) {
  return readPageFile(edfFolders.filesEdfFolder + encodeURIComponent(name), read)
}
