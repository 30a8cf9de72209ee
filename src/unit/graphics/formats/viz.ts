/*
 * Reads and writes a picture of fixed size with a 256-colour palette, followed by its labels. No
 * length is stored, so the place of each part is a constant, and the marker found at its place is
 * what shows that the picture is whole. To change only the labels, a caller passes the result of
 * `splitVizPicture` to `buildVizFile`, which keeps the palette and pixels as they are.
 */
import { base64ToBytes } from '@/lib/base64'
import type { Translate } from '@/lib/text'
import type { UnitRecord } from '../../site/unitRecord'
import { LOCAL_FILE_COUNT_SIZE, LOCAL_FILE_END_SIZE, LOCAL_FILE_MARKER_SIZE } from '../constants'
import { BackgroundImageLimits } from './backgroundFiles'
import { type Bytes, hasBytesAt, joinBytes } from './bytes'
import { LOCAL_GRAPHIC_MARKER, type ParsedGraphicFile } from './containers'
import type { ProjectDataPoint } from './projectDataPoint'
import { readRecords, VIZ_RECORD, writeRecords } from './records'

// The local graphic of units before G09:
//   palette (red, green, blue), one byte a pixel from the top row down, marker, count (1), records, 0, 0

export const PALETTE_COLOURS = 256
export const VIZ_PIXEL_COUNT =
  BackgroundImageLimits.VizMaxWidthPx * BackgroundImageLimits.VizMaxHeightPx

const PALETTE_SIZE = 3 * PALETTE_COLOURS
const MARKER_START = PALETTE_SIZE + VIZ_PIXEL_COUNT
const COUNT_START = MARKER_START + LOCAL_FILE_MARKER_SIZE
/**
 * The count is a single byte.
 */
const MAX_POINTS = 255

/** The picture comes as blue, green, red, 0 for each pixel. The records belong to `unit`. */
export function parseVizFile(
  base64: string,
  t: Translate,
  unit: Pick<UnitRecord, 'unit_addr'> | null | undefined,
): ParsedGraphicFile {
  try {
    const bytes = base64ToBytes(base64)
    if (!hasBytesAt(bytes, MARKER_START, LOCAL_GRAPHIC_MARKER)) throw new Error('No marker')
    // For a file that ends with its marker this is empty and the count byte is undefined, which is
    // read as 0 points.
    const records = bytes.subarray(COUNT_START + LOCAL_FILE_COUNT_SIZE)
    const host = Number(unit?.unit_addr ?? 0)
    return {
      imageParsed: paintPixels(bytes),
      projectDatapointsParsed: readRecords(records, bytes[COUNT_START] ?? 0, VIZ_RECORD, host),
      actualB64ByteArray: bytes,
    }
  } catch (cause) {
    throw new Error(t('t3636'), { cause })
  }
}

/** The first two arguments of `buildVizFile`, for a file that is to keep its picture. */
export function splitVizPicture(file: Uint8Array): [palette: Uint8Array, pixels: Uint8Array] {
  // Both are views into `file`, not copies: a change to either changes the file's bytes.
  return [file.subarray(0, PALETTE_SIZE), file.subarray(PALETTE_SIZE, MARKER_START)]
}

export function buildVizFile(
  palette: Uint8Array | null | undefined,
  pixels: Uint8Array,
  t: Translate,
  points?: readonly ProjectDataPoint[] | null,
): Bytes {
  const records = points ?? []
  if (!palette) throw new Error(t('t3535'))
  if (records.length > MAX_POINTS) throw new Error(t('t4720'))
  const end = new Uint8Array(LOCAL_FILE_END_SIZE)
  const tail = joinBytes([records.length], writeRecords(records, VIZ_RECORD), end)
  return joinBytes(palette, pixels, LOCAL_GRAPHIC_MARKER, tail)
}

function paintPixels(file: Uint8Array): Bytes {
  const [palette, pixels] = splitVizPicture(file)
  const image = new Uint8Array(4 * pixels.length)
  for (let index = 0; index < pixels.length; index++) {
    // A pixel of 17 points to palette bytes 51 to 53. If they hold 1, 2, 3, the image gets 3, 2,
    // 1, and its fourth byte keeps the 0 it was created with.
    const colour = 3 * (pixels[index] ?? 0)
    image[4 * index] = palette[colour + 2] ?? 0
    image[4 * index + 1] = palette[colour + 1] ?? 0
    image[4 * index + 2] = palette[colour] ?? 0
  }
  return image
}
