import { crc32, inflateRawSync } from 'node:zlib'

/** The entries of a zip by name, read from its central directory without the program's library. */
export function readZip(zip: Buffer): Record<string, Buffer> {
  const end = zip.lastIndexOf('PK\x05\x06', undefined, 'latin1')
  const entries: Record<string, Buffer> = {}
  let at = zip.readUInt32LE(end + 16)
  for (let left = zip.readUInt16LE(end + 10); left > 0; left--) {
    const nameEnd = at + 46 + zip.readUInt16LE(at + 28)
    const isUtf8 = zip.readUInt16LE(at + 8) & 0x800
    const name = zip.toString(isUtf8 ? 'utf8' : 'latin1', at + 46, nameEnd)

    const header = zip.readUInt32LE(at + 42)
    const start = header + 30 + zip.readUInt16LE(header + 26) + zip.readUInt16LE(header + 28)
    const data = zip.subarray(start, start + zip.readUInt32LE(at + 20))
    const isStored = zip.readUInt16LE(at + 10) === 0
    const content = isStored ? data : inflateRawSync(data)
    if (crc32(content) !== zip.readUInt32LE(at + 16)) throw new Error(`"${name}" is damaged`)

    entries[name] = content
    at = nameEnd + zip.readUInt16LE(at + 30) + zip.readUInt16LE(at + 32)
  }
  return entries
}
