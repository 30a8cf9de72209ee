import { unzipSync, zipSync } from 'fflate'
import { bytesToBase64 } from '@/lib/base64'
import { encodePieces, toJsonPieces } from '@/lib/jsonInTurns'
import { nextTask } from '@/lib/pause'
import type { View, ViewRecord } from '../model/View'

export type ZipBytes = Uint8Array<ArrayBuffer>

export interface ChunkedZip {
  /** Pieces of the zip's Base64 text, each of 102,400 characters but for the last. */
  fileChunksArray: string[]
  /** In bytes. */
  fileSize: number
}

/** In bytes. Whole groups of three, so that the chunks' texts join to that of the whole. */
const CHUNK_SIZE = 76_800

/** An imported view keeps its id, which must not lead out of the folder that the zip is unpacked in. */
export function entryNameOf(viewId: string): string {
  const folder = String(viewId).replace(
    /[%/\\:]|^\.(?=\.?$)/g,
    (mark) => `%${mark.charCodeAt(0).toString(16)}`,
  )
  return `${folder}/view.json`
}

/** Between views and their zip. The pictures make it megabytes, so the page draws between steps. */
export abstract class ViewConvertor<Payload> {
  /** The zip in the form that a connector takes. */
  abstract convert(zip: ZipBytes): Promise<Payload>

  /** Of the views as they are at the call. */
  async toZip(views: readonly View[]): Promise<ZipBytes> {
    const texts = views.map((view) => [entryNameOf(view.id), toJsonPieces(view)] as const)
    const entries: Record<string, Uint8Array> = {}
    for (const [name, pieces] of texts) entries[name] = await encodePieces(pieces)
    await nextTask()
    return zipSync(entries, { level: 0 }) as ZipBytes
  }

  /** Fails for a damaged zip, and for an entry that is no JSON. */
  async parse(zip: Uint8Array): Promise<ViewRecord[]> {
    const records: ViewRecord[] = []
    await nextTask()
    const entries = unzipSync(zip, { filter: ({ name }) => name.includes('json') })
    for (const entry of Object.values(entries)) {
      await nextTask()
      records.push(JSON.parse(new TextDecoder().decode(entry)))
    }
    return records
  }
}

export class ZipViewConvertor extends ViewConvertor<ZipBytes> {
  async convert(zip: ZipBytes) {
    return zip
  }
}

export class ChunkedZipViewConvertor extends ViewConvertor<ChunkedZip> {
  async convert(zip: ZipBytes) {
    const fileChunksArray: string[] = []
    for (let start = 0; start < zip.length; start += CHUNK_SIZE) {
      await nextTask()
      fileChunksArray.push(bytesToBase64(zip.subarray(start, start + CHUNK_SIZE)))
    }
    return { fileChunksArray, fileSize: zip.length }
  }
}
