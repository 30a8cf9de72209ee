import { unzipSync, ZipPassThrough } from 'fflate'
import { nextTask } from '@/lib/pause'

const END_OF_DIRECTORY = { mark: 0x06054b50, length: 22 }

/** Whether each entry has its checksum, which `unzipSync` does not compare. */
export async function isIntactZip(zip: Uint8Array): Promise<boolean> {
  try {
    const checksums = readChecksums(zip)
    const entries = Object.values(unzipSync(zip))
    if (entries.length !== checksums.length) return false
    for (const [index, entry] of entries.entries()) {
      await nextTask()
      if (checksumOf(entry) !== checksums[index]) return false
    }
    return true
  } catch {
    return false
  }
}

/** As the directory at the zip's end states them. */
function readChecksums(zip: Uint8Array): number[] {
  const view = new DataView(zip.buffer, zip.byteOffset, zip.length)
  let end = zip.length - END_OF_DIRECTORY.length
  while (view.getUint32(end, true) !== END_OF_DIRECTORY.mark) end--

  let entry = view.getUint32(end + 16, true)
  return Array.from({ length: view.getUint16(end + 10, true) }, () => {
    const checksum = view.getInt32(entry + 16, true)
    // The name, a further field and a comment follow, of these lengths.
    const lengths = [28, 30, 32].map((at) => view.getUint16(entry + at, true))
    entry += lengths.reduce((sum, length) => sum + length, 46)
    return checksum
  })
}

function checksumOf(bytes: Uint8Array): number {
  const file = new ZipPassThrough('')
  file.ondata = () => {}
  file.push(bytes, true)
  return file.crc
}
