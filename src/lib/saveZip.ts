import { base64ToBytes } from './base64'
import { saveFile } from './saveFile'

/** Offers the files as one zip, their bytes as they are. A failure carries no text. */
export async function saveBase64FilesAsZip(
  names: readonly string[],
  files: readonly { b64: string }[] | undefined,
  zipName: string,
): Promise<true> {
  try {
    // Not the streaming writer: its two headers of an entry disagree, which `openZip` refuses.
    const { zipSync } = await import('fflate')
    const nameEntry = createEntryNamer()
    const entries = (files ?? []).map(({ b64 }, at) => [nameEntry(names[at]), base64ToBytes(b64)])
    const zip = zipSync(Object.fromEntries(entries))
    saveFile(new Blob([zip], { type: 'application/zip' }), `${zipName}.zip`)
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
