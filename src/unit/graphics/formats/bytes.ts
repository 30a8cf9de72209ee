/**
 * Small helpers for reading, joining and comparing the raw bytes of the graphic formats.
 */
export type Bytes = Uint8Array<ArrayBuffer>

/**
 * Passes the offset on, since a subarray shares a larger buffer and would otherwise be read from
 * that buffer's start.
 */
export function viewOf({ buffer, byteOffset, byteLength }: Uint8Array): DataView {
  return new DataView(buffer, byteOffset, byteLength)
}

export function joinBytes(...parts: readonly ArrayLike<number>[]): Bytes {
  const bytes = new Uint8Array(parts.reduce((length, part) => length + part.length, 0))
  let at = 0
  for (const part of parts) {
    bytes.set(part, at)
    at += part.length
  }
  return bytes
}

/**
 * Beyond the end a byte is undefined, so a file that is too short gives false.
 */
export function hasBytesAt(bytes: Uint8Array, at: number, expected: readonly number[]): boolean {
  return expected.every((byte, index) => bytes[at + index] === byte)
}
