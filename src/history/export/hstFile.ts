// A .hst file: the header in Base64, a "|", and then the unit's "history.pge" as it came.
import { bytesToBinaryString, decodeBase64, isBinaryString } from '@/lib/base64'
import { aesDecryptText, aesEncryptText } from '@/lib/cipher'
import { getSetting } from '@/runtime/settings/settings'
import { HistoryFileExtension } from '@/unit/history/exportFileName'
import { HST_SEGMENT_SIZE } from '@/unit/history/historyFile'
import {
  type HistoryImportState,
  type HstHeader,
  toHistoryImportState,
} from '@/unit/history/hstHeader'

export interface HstFile extends HistoryImportState {
  name: string
  rawData: Uint8Array
}

const HST_SEPARATOR = '|'
const HST_HEADER_PASSPHRASE = getSetting('HST_HEADER_PASSPHRASE') ?? ''
const MOST_BYTES = 100 * 1024 ** 2

export function writeHstFile(header: HstHeader, rawData: Uint8Array) {
  const parts = [encodeHstHeader(JSON.stringify(header)), HST_SEPARATOR, new Uint8Array(rawData)]
  return new Blob(parts, { type: 'application/octet-stream' })
}

/** Header and data, or neither: fails with the key of a message that says why. */
export async function readHstFile(file: File): Promise<HstFile> {
  const { name, size } = file
  if (!name.toLowerCase().endsWith(HistoryFileExtension.HST)) throw new Error('t4460')
  if (size > MOST_BYTES) throw new Error('t4461')
  try {
    const bytes = new Uint8Array(await file.arrayBuffer())
    const length = bytes.indexOf(HST_SEPARATOR.charCodeAt(0))
    const rawData = bytes.subarray(length + 1)
    const isWhole = length > 0 && rawData.length > 0 && rawData.length % HST_SEGMENT_SIZE === 0
    if (!isWhole) throw new Error('The header or the end of the data is missing')

    const header = decodeHstHeader(bytesToBinaryString(bytes.subarray(0, length)))
    return { ...toHistoryImportState(header), name, rawData }
  } catch (cause) {
    throw new Error('t4462', { cause })
  }
}

/** The cipher hides nothing. It is the format's way to carry letters that take more than a byte. */
function encodeHstHeader(text: string) {
  return isBinaryString(text) ? btoa(text) : aesEncryptText(text, HST_HEADER_PASSPHRASE)
}

function decodeHstHeader(text: string): unknown {
  try {
    return JSON.parse(aesDecryptText(text, HST_HEADER_PASSPHRASE))
  } catch {
    return JSON.parse(decodeBase64(text))
  }
}
