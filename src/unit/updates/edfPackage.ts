import { bytesToBase64 } from '@/lib/base64'
import { isMacShadow, readZip } from '@/lib/readZip'
import type { EdfUploadRecord } from '../files/packageUpload'

export interface EdfPackage {
  /** One for each entry of the archive. */
  records: EdfUploadRecord[]
  /** The device files among them. */
  parsedEdfFiles: { name: string; date: Date; size: number }[]
}

/** The zip for G03 and G08 units. They check nothing, so a damaged entry must be caught here. */
export async function readEdfPackage(file: Blob): Promise<EdfPackage> {
  const entries = await readZip(file).catch((cause: unknown) => {
    throw new Error('File is not valid', { cause })
  })
  return {
    records: entries.map(({ name, bytes }) => {
      const b64 = bytesToBase64(bytes)
      return { name, b64, size: b64.length, offset: bytes.length }
    }),
    parsedEdfFiles: entries
      .filter(
        ({ path, name, isDirectory }) => !isDirectory && !isMacShadow(path) && isEdfFileName(name),
      )
      .map(({ name, date, bytes }) => ({ name, date, size: bytes.length })),
  }
}

export function isEdfFileName(name: string): boolean {
  return name.endsWith('.ed3') || name.endsWith('.ed4')
}
