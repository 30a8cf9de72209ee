import { nextTask } from './pause'
import { splitText } from './text'

// A "binary string" is a text with one character per byte, which is what `atob` and `btoa` speak.

/** Whether `btoa` takes the text, which it does up to the last letter of Latin-1. */
export function isBinaryString(text: string): boolean {
  return !/[\u0100-\uffff]/.test(text)
}

/** Gives a binary string; fails for a text that is not Base64. */
export function decodeBase64(base64: string): string {
  return atob(base64)
}

export function bytesToBase64(bytes: Uint8Array | readonly number[]): string {
  // Where a browser has it, it saves a package upload most of its work.
  if ('toBase64' in bytes && typeof bytes.toBase64 === 'function') return bytes.toBase64()
  return btoa(bytesToBinaryString(bytes))
}

/** Fails, without a message, for a text that is not Base64. */
export function base64ToBytes(base64: string): Uint8Array<ArrayBuffer> {
  try {
    // Where a browser has it, a floor plan's picture is decoded several times faster.
    if ('fromBase64' in Uint8Array && typeof Uint8Array.fromBase64 === 'function') {
      return Uint8Array.fromBase64(base64)
    }
    return binaryStringToBytes(atob(base64))
  } catch (cause) {
    throw new Error(undefined, { cause })
  }
}

const CHARACTERS_PER_TURN = 0x80000

/**
 * For a text of megabytes, in pieces: even joining them would hold the page up, which here draws
 * between the slices. Fails for a text that is not Base64.
 */
export async function base64ToBytesInTurns(
  pieces: readonly string[],
): Promise<Uint8Array<ArrayBuffer>> {
  const slices = pieces.flatMap((piece) => splitText(piece, CHARACTERS_PER_TURN))
  const bytes = new Uint8Array(slices.reduce((sum, { length }) => sum + length * 0.75, 3))
  let [length, rest] = [0, '']
  for (const [index, characters] of slices.entries()) {
    await nextTask()
    // Only whole groups of four decode alone, and a line break would shift them.
    const text = rest + characters.replace(/\s/g, '')
    const cut = index < slices.length - 1 ? text.length - (text.length % 4) : text.length
    const slice = binaryStringToBytes(atob(text.slice(0, cut)))
    bytes.set(slice, length)
    length += slice.length
    rest = text.slice(cut)
  }
  return bytes.subarray(0, length)
}

/** Fails for a text that is not Base64. */
export function base64ByteLength(base64: string): number {
  return decodeBase64(base64).length
}

export function binaryStringToBytes(binaryString: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(binaryString.length)
  for (let index = 0; index < bytes.length; index++) bytes[index] = binaryString.charCodeAt(index)
  return bytes
}

/** A call takes only so many arguments, so a large file is converted in slices. */
const BYTES_PER_CALL = 0x2000

export function bytesToBinaryString(bytes: Uint8Array | readonly number[]): string {
  let text = ''
  for (let start = 0; start < bytes.length; start += BYTES_PER_CALL) {
    text += Reflect.apply(String.fromCharCode, null, bytes.slice(start, start + BYTES_PER_CALL))
  }
  return text
}

export function bytesToImageDataUrl(
  bytes: Uint8Array | readonly number[],
  imageType: string,
): { base64Src: string; imageString: string } {
  const imageString = bytesToBase64(bytes)
  return { base64Src: `data:image/${imageType};base64,${imageString}`, imageString }
}

export async function readFileAsBase64(file: Blob): Promise<string> {
  return bytesToBase64(new Uint8Array(await file.arrayBuffer()))
}

export async function readFileAsDataUrl(file: Blob): Promise<string> {
  return `data:${file.type || 'application/octet-stream'};base64,${await readFileAsBase64(file)}`
}

/** The text that the bytes spell in UTF-8; bytes that are not UTF-8 are read as Latin-1. */
export function binaryStringToText(binaryString: string): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(binaryStringToBytes(binaryString))
  } catch {
    return binaryString
  }
}
