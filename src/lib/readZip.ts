export interface ZipEntry {
  path: string
  /** The part of the path after the last "/"; empty for a directory. */
  name: string
  isDirectory: boolean
  /** An archive knows no time zone: the local fields of this date are the ones it states. */
  date: Date
  bytes: Uint8Array
}

/** A file of an opened archive. A copy under another name reads the same bytes. */
export interface OpenedZipEntry {
  /** With its folders. A Mac packs an "ä" as two characters; here it is one, as users type it. */
  name: string
  /** Unpacks this one entry; fails when it is damaged. */
  read: () => Promise<Uint8Array<ArrayBuffer>>
}

export type OpenedZip = readonly OpenedZipEntry[]

/** macOS packs a shadow of each file, whose name has the same ending. */
export function isMacShadow(path: string): boolean {
  return path.startsWith('__MACOSX/')
}

/** The archive's files in its order, none of them unpacked yet. Fails for what is no zip. */
export async function openZip(file: Blob): Promise<OpenedZip> {
  const files = (await listEntries(file)).filter((entry) => !entry.directory)
  return files.map((entry) => ({
    name: entry.filename.normalize(),
    read: async () => new Uint8Array(await entry.arrayBuffer()),
  }))
}

/** All entries in the archive's order. Fails for what is no zip, and for a damaged entry. */
export async function readZip(file: Blob): Promise<ZipEntry[]> {
  const entries: ZipEntry[] = []
  for (const entry of await listEntries(file)) {
    entries.push({
      path: entry.filename,
      name: entry.filename.slice(entry.filename.lastIndexOf('/') + 1),
      isDirectory: entry.directory,
      date: entry.lastModDate,
      bytes: new Uint8Array(entry.directory ? [] : await entry.arrayBuffer()),
    })
  }
  return entries
}

async function listEntries(file: Blob) {
  const { BlobReader, ZipReader } = await import('@zip.js/zip.js/lib/zip-core.js')
  return new ZipReader(new BlobReader(file), {
    useWebWorkers: false,
    checkCrc32: true,
  }).getEntries()
}
