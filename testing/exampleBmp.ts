export const BMP_PIXELS_START = 1078

type Colour = readonly [red: number, green: number, blue: number]

/** The one kind of BMP that becomes a `.viz`. Pixels are counted as stored, from the bottom row. */
export function exampleBmp(
  indexOfPixel: (pixel: number) => number,
  colourOfIndex: (index: number) => Colour,
) {
  const bytes = new Uint8Array(BMP_PIXELS_START + 792 * 548)
  const header = new DataView(bytes.buffer)
  bytes.set([66, 77])
  const fields = { 2: bytes.length, 10: BMP_PIXELS_START, 14: 40, 18: 792, 22: 548, 26: 1, 28: 8 }
  for (const [at, value] of Object.entries(fields)) header.setUint32(Number(at), value, true)
  for (let index = 0; index < 256; index++) {
    const [red, green, blue] = colourOfIndex(index)
    bytes.set([blue, green, red], 54 + 4 * index)
  }
  for (let at = BMP_PIXELS_START; at < bytes.length; at++) {
    bytes[at] = indexOfPixel(at - BMP_PIXELS_START)
  }
  return bytes
}
