import { base64ToBytes } from './base64'
import { saveFile } from './saveFile'

/** Offers the files as one zip, their bytes as they are. A failure carries no text. */
export async function saveBase64FilesAsZip(
  names: readonly string[],
  files: readonly { b64: string }[] | undefined,
  zipName: string,
): Promise<true> {
  try {
    const { Zip, ZipDeflate } = await import('fflate')
    const pieces: BlobPart[] = []
    const zip = new Zip((error, piece) => {
      if (error) throw error
      pieces.push(piece)
    })
    const nameEntry = createEntryNamer()
    for (const [index, { b64 }] of (files ?? []).entries()) {
      const entry = new ZipDeflate(nameEntry(names[index]))
      zip.add(entry)
      entry.push(base64ToBytes(b64), true)
    }
    zip.end()
    saveFile(new Blob(pieces, { type: 'application/zip' }), `${zipName}.zip`)
    return true
  } catch (cause) {
    throw new Error(undefined, { cause })
  }
}

/** The names are a unit's. Unpacked, none may leave its folder or overwrite another. */
function createEntryNamer() {
  const taken = new Set<string>()
  return (path = '') => {
    const name = path.replace(/^.*[/\\]/s, '').replace(/^\.*$/, 'file')
    let free = name
    // Many file systems take no notice of case.
    for (let number = 2; taken.has(free.toLowerCase()); number++) {
      free = name.replace(/(\.[^.]*)?$/, ` (${number})$1`)
    }
    taken.add(free.toLowerCase())
    return free
  }
}
