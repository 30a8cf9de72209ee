/*
 * Checks the reading and writing of `.viz` files and the conversion of BMPs, down to single bytes.
 * `vizEndingWith` makes a valid picture with a tail of the test's choice, and `convert` cuts a
 * converted BMP into palette, pixels and tail. As `t` returns its key, an expected error is named
 * by the key of its text.
 */
import { expect, test } from 'vitest'
import { BMP_PIXELS_START, exampleBmp } from '../../../../testing/exampleBmp'
import { buildBmpFile, convertBmpToViz } from './bmp'
import { buildVizFile, parseVizFile, splitVizPicture } from './viz'

const PIXELS = 792 * 548
const t = (key: string) => key
const hex = (text: string) => Buffer.from(text.replaceAll(' ', ''), 'hex')

/** Its first pixel has the colour 1, 2, 3. */
function vizEndingWith(tail: string) {
  const picture = Buffer.alloc(768 + PIXELS)
  // Entry 17 lies at bytes 51 to 53. Its three different values reveal a swapped channel; all
  // other entries stay black.
  picture.set([1, 2, 3], 3 * 17)
  picture[768] = 17
  return Buffer.concat([picture, hex(tail)])
}

const read = (file: Buffer) => parseVizFile(file.toString('base64'), t, { unit_addr: '4' })

function convert(bmp: Uint8Array) {
  const viz = Buffer.from(convertBmpToViz(bmp, t), 'base64')
  return {
    colourAt: (position: number) => [...viz.subarray(3 * position, 3 * position + 3)],
    pixels: viz.subarray(768, 768 + PIXELS),
    /** The pixels that the BMP begins with. */
    bottomRow: viz.subarray(768 + PIXELS - 792, 768 + PIXELS),
    tail: viz.subarray(768 + PIXELS),
  }
}

test('a .viz is read, shown as a BMP, and written back as it was', () => {
  // After the marker come the count, 14 bytes of one record and two closing zeros. The last
  // number, 9c40, is 40,000: too large for a signed 16-bit read, so it proves that positions are
  // unsigned.
  const file = vizEndingWith('deadbeef 01 01 00 01 01 02 07 05 06 0107 012c 9c40 0000')
  const { imageParsed, projectDatapointsParsed: points } = read(file)
  const flags = { iPointName: 1, iUnits: 0, iParameterName: 1, iSize: 1 }
  const address = { host: 4, nodetype: 2, node: 7, mod: 5, point: 6, parmIndex: 263 }
  expect(points).toEqual([{ name: '', ...flags, ...address, x: 300, y: 40_000, generic_node: 7 }])

  const bmp = Buffer.from(buildBmpFile(imageParsed).finalBmpImage)
  const fileHeader = '424d b67d1a00 00000000 36000000'
  const info = `28000000 18030000 dcfdffff 0100 2000 00000000 807d1a00 ${'00'.repeat(16)}`
  expect(bmp.subarray(0, 62)).toEqual(hex(`${fileHeader} ${info} 03020100 00000000`))
  // 54 bytes of headers and 4 for each of the 434,016 pixels.
  expect(bmp).toHaveLength(1_736_118)

  expect(file.equals(buildVizFile(...splitVizPicture(file), t, points))).toBe(true)
  const tooMany = Array(256).fill(points[0])
  expect(() => buildVizFile(...splitVizPicture(file), t, tooMany)).toThrow('t4720')
})

test('a .viz may end with its marker, but not before it or inside a record', () => {
  expect(read(vizEndingWith('deadbeef')).projectDatapointsParsed).toEqual([])
  // Half a marker, the marker of a `.flp`, and a count of 1 with only 13 of the record's 14 bytes.
  for (const tail of ['dead', 'deaddead 00', `deadbeef 01 ${'00'.repeat(13)}`]) {
    expect(() => read(vizEndingWith(tail))).toThrow('t3636')
  }
})

test('the colours of a BMP follow those of the system, and its rows are turned over', () => {
  // A BMP begins with its bottom row, so pixel 0 ends up bottom left and pixel `PIXELS - 792` top
  // left. The used indexes 3, 7 and 200 take the places 16, 17 and 18, in the order of the table
  // and not of the pixels.
  const indexOf = (pixel: number) => (pixel === 0 ? 200 : pixel === PIXELS - 792 ? 3 : 7)
  const viz = convert(exampleBmp(indexOf, (index) => [index, 1, 2]))

  expect([1, 15, 16, 17, 18, 19].map(viz.colourAt)).toEqual([
    [221, 0, 0],
    [255, 255, 255],
    [3, 1, 2],
    [7, 1, 2],
    [200, 1, 2],
    [0, 0, 0],
  ])
  expect([viz.pixels[0], viz.pixels[1], viz.bottomRow[0]]).toEqual([16, 17, 18])
  expect(viz.tail).toEqual(hex('deadbeef 00 0000'))
})

// Shades of red one apart: the finest grid joins each four of them, from the darkest on.
test.each([
  { used: 240, declared: 0, kept: 240, first: [16, 17, 18, 19, 20] },
  { used: 241, declared: 241, kept: 240, first: [16, 16, 17, 18, 19] },
  { used: 241, declared: 0, kept: 239, first: [16, 16, 16, 16, 17] },
  { used: 256, declared: 256, kept: 224, first: [16, 16, 16, 16, 17] },
])('$used colours, $declared declared, leave $kept', ({ used, declared, kept, first }) => {
  const bmp = exampleBmp(
    (pixel) => pixel % used,
    (index) => [index, 9, 9],
  )
  new DataView(bmp.buffer).setUint32(46, declared, true)
  const { colourAt, bottomRow } = convert(bmp)

  // Only 240 places are free behind the system's 16. With 241 colours used, one merge is enough if
  // the table is not full; a full table is placed whole, which takes 1 + 16 merges and leaves 256
  // - 17 = 239.
  const own = Array.from({ length: 240 }, (_, place) => colourAt(16 + place))
  expect(own.filter(([, green]) => green === 9)).toHaveLength(kept)
  expect([...bottomRow.subarray(0, 5)]).toEqual(first)
})

test('colours that lie far apart are merged too, each into a neighbour', () => {
  // Red and green go in steps of 32 and blue in steps of 64, so grids up to 32 wide join nothing.
  // At 64, each cell holds four colours.
  const colourOf = (index: number) =>
    [(index & 7) << 5, ((index >> 3) & 7) << 5, (index >> 6) << 6] as const
  const { colourAt, bottomRow } = convert(exampleBmp((pixel) => pixel % 256, colourOf))

  for (const [index, position] of bottomRow.subarray(0, 256).entries()) {
    expect(position).toBeGreaterThanOrEqual(16)
    const cellOf = (colour: readonly number[]) => colour.map((channel) => channel >> 6)
    expect(cellOf(colourAt(position))).toEqual(cellOf(colourOf(index)))
  }
})

const WHOLE = BMP_PIXELS_START + PIXELS

test.each<[string, Record<number, number>, number, string]>([
  ['is empty', {}, 0, 't3530'],
  ['ends in its header', { 2: 20 }, 20, 't3531'],
  ['states a size one short', { 2: WHOLE - 1 }, WHOLE, 't3531'],
  ['has a longer header', { 14: 108 }, WHOLE, 't3532'],
  ['has 24 bits a pixel', { 28: 24 }, WHOLE, 't3533'],
  ['begins with its top row', { 22: -548 }, WHOLE, 't3533'],
  ['is compressed', { 30: 1 }, WHOLE, 't3533'],
  ['has a short colour table', { 10: 118 }, WHOLE, 't3534'],
  ['lacks a row', { 2: WHOLE - 792 }, WHOLE - 792, 't3531'],
])('a BMP that %s is refused', (_, fields, length, key) => {
  const bmp = exampleBmp(
    () => 0,
    () => [0, 0, 0],
  )
  const header = new DataView(bmp.buffer)
  // Signed for the height of -548. Each write covers four bytes, so the one at 28 also sets the
  // two at 30 to zero.
  for (const [at, value] of Object.entries(fields)) header.setInt32(Number(at), value, true)
  expect(() => convertBmpToViz(bmp.slice(0, length), t)).toThrow(key)
})
