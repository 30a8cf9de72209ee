export interface ZipEntry {
  path: string
  /** The part of the path after the last "/"; empty for a directory. */
  name: string
  isDirectory: boolean
  /** An archive knows no time zone: the local fields of this date are the ones it states. */
  date: Date
  bytes: Uint8Array
}

/** All entries in the archive's order. Fails for what is no zip, and for a damaged entry. */
export async function readZip(file: Blob): Promise<ZipEntry[]> {
  const { BlobReader, ZipReader } = await import('@zip.js/zip.js/lib/zip-core.js')
  const reader = new ZipReader(new BlobReader(file), { useWebWorkers: false, checkCrc32: true })
  const entries: ZipEntry[] = []
  for (const entry of await reader.getEntries()) {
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
