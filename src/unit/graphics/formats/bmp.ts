/*
 * Converts an 8-bit BMP of the exact `.viz` size into a `.viz` file, and wraps the pixels of a
 * parsed `.viz` in a 32-bit BMP for display. The first way checks the header, fits the colour
 * table to the target palette, then renumbers the pixels and turns the rows over. Both ways find
 * the header fields through one table of offsets.
 */
import { bytesToBase64, bytesToImageDataUrl } from '@/lib/base64'
import type { Translate } from '@/lib/text'
import { BMP_HEADER_SIZE, BMP_HEIGHT, BMP_WIDTH } from '../constants'
import { BackgroundImageLimits } from './backgroundFiles'
import { hasBytesAt, joinBytes, viewOf } from './bytes'
import { type Colour, fitPalette } from './palette'
import type { ProjectDataPoint } from './projectDataPoint'
import { buildVizFile, PALETTE_COLOURS, VIZ_PIXEL_COUNT } from './viz'

/** Offsets into a BMP file, whose numbers are little-endian; the first two and the last are values. */
const BmpHeaderField = {
  ValidBMPImageByte1: 66,
  ValidBMPImageByte2: 77,
  Size: 2,
  Offset: 10,
  HeaderSize: 14,
  BMPWidth: 18,
  BMPHeight: 22,
  Planes: 26,
  Bpp: 28,
  Comp: 30,
  PixelBytes: 34,
  Colors: 46,
  InvalidHeaderSize: 40,
} as const

const SIGNATURE = [BmpHeaderField.ValidBMPImageByte1, BmpHeaderField.ValidBMPImageByte2]
const PALETTE_BITS_PER_PIXEL = 8
/**
 * The pixels follow the header and a full colour table of four bytes an entry.
 */
const PIXELS_START = BMP_HEADER_SIZE + 4 * PALETTE_COLOURS
const { VizMaxWidthPx: WIDTH, VizMaxHeightPx: HEIGHT } = BackgroundImageLimits

/** Gives the Base64 text of a `.viz`. Fails with the translated text of what is wrong with the BMP. */
export function convertBmpToViz(
  bmp: Uint8Array,
  t: Translate,
  points?: readonly ProjectDataPoint[] | null,
): string {
  // Has to come first: the fixed offsets and sizes below hold only for a file that passed.
  const fault = findFault(bmp)
  if (fault) throw new Error(t(fault))

  // One byte a pixel. BMP rows are padded to a multiple of four bytes, and 792 is one already, so
  // the rows lie without gaps.
  const indexes = bmp.subarray(PIXELS_START, PIXELS_START + VIZ_PIXEL_COUNT)
  // In a BMP, zero colours used means the full table for its bit depth.
  const declaredColours = viewOf(bmp).getUint32(BmpHeaderField.Colors, true)
  const isTableFull = declaredColours === 0 || declaredColours === PALETTE_COLOURS
  const { palette, positions } = fitPalette(readColourTable(bmp), indexes, isTableFull)

  // A BMP begins with its bottom row.
  const pixels = new Uint8Array(VIZ_PIXEL_COUNT)
  for (let row = 0; row < HEIGHT; row++) {
    // For row 0 this is 547 * 792 = 433,224, the start of the last row in the file.
    const source = (HEIGHT - 1 - row) * WIDTH
    for (let column = 0; column < WIDTH; column++) {
      // Fitting may move colours, so each index is translated to the place its colour has in the
      // new palette.
      pixels[row * WIDTH + column] = positions[indexes[source + column] ?? 0] ?? 0
    }
  }
  return bytesToBase64(buildVizFile(palette, pixels, t, points))
}

/** A picture that a browser can show, of the pixels that `parseVizFile` gives. */
export function buildBmpFile(pixels: Uint8Array) {
  // The rest of the header starts as zeros, so fields not set below, such as the compression, stay
  // 0.
  const finalBmpImage = joinBytes(SIGNATURE, new Uint8Array(BMP_HEADER_SIZE - 2), pixels)
  const header = viewOf(finalBmpImage)
  header.setUint32(BmpHeaderField.Size, finalBmpImage.length, true)
  header.setUint32(BmpHeaderField.Offset, BMP_HEADER_SIZE, true)
  // Despite its name this is the value 40 that a valid header states; findFault refuses any other.
  header.setUint32(BmpHeaderField.HeaderSize, BmpHeaderField.InvalidHeaderSize, true)
  // Width and height are signed in a BMP, where the sign of the height gives the order of the
  // rows.
  header.setInt32(BmpHeaderField.BMPWidth, BMP_WIDTH, true)
  header.setInt32(BmpHeaderField.BMPHeight, BMP_HEIGHT, true)
  header.setUint16(BmpHeaderField.Planes, 1, true)
  // At 32 bits there is no colour table, which is why the pixels start right after the header.
  header.setUint16(BmpHeaderField.Bpp, 32, true)
  header.setUint32(BmpHeaderField.PixelBytes, pixels.length, true)
  return { bmpImageSource: bytesToImageDataUrl(finalBmpImage, 'bmp'), finalBmpImage }
}

/** The message key of the first check that fails. */
function findFault(bmp: Uint8Array): string | undefined {
  const header = viewOf(bmp)
  const field = (offset: number) => header.getUint32(offset, true)

  if (!hasBytesAt(bmp, 0, SIGNATURE)) return 't3530'
  // The length is tested before the other fields are read, since a DataView throws beyond its end.
  if (bmp.length < BMP_HEADER_SIZE || field(BmpHeaderField.Size) !== bmp.length) return 't3531'
  if (field(BmpHeaderField.HeaderSize) !== BmpHeaderField.InvalidHeaderSize) return 't3532'
  // The depth has only two bytes; read as four it would take in the compression. The height is
  // read unsigned, so a top-down BMP with -548 gives 4,294,966,748 and is refused.
  const hasVizShape =
    header.getInt16(BmpHeaderField.Bpp, true) === PALETTE_BITS_PER_PIXEL &&
    field(BmpHeaderField.BMPWidth) === WIDTH &&
    field(BmpHeaderField.BMPHeight) === HEIGHT &&
    field(BmpHeaderField.Comp) === 0
  if (!hasVizShape) return 't3533'
  if (field(BmpHeaderField.Offset) !== PIXELS_START) return 't3534'
  // A file can state its own length correctly and still hold too few pixels.
  return bmp.length < PIXELS_START + VIZ_PIXEL_COUNT ? 't3531' : undefined
}

/**
 * BMP entries are blue, green, red and an unused byte, hence the reversed order.
 */
function readColourTable(bmp: Uint8Array): Colour[] {
  return Array.from({ length: PALETTE_COLOURS }, (_, index) => {
    const start = BMP_HEADER_SIZE + 4 * index
    const [blue = 0, green = 0, red = 0] = bmp.subarray(start, start + 3)
    return [red, green, blue]
  })
}
