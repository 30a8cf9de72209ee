// A floor plan as SVG, as palette pixels and as PNG.
import { crc32, deflateSync } from 'node:zlib'
import { element, writeXml } from '../wire/xml'
import { dotsOf, LETTER_HEIGHT, LETTER_WIDTH } from './letters'

type Place = [x: number, y: number, width: number, height: number]
export type Fixture = [kind: keyof typeof LOOKS, ...Place, caption?: string]

/** Later fixtures lie over earlier ones. */
export interface Plan {
  width: number
  height: number
  fixtures: Fixture[]
}

interface Look {
  fill: string
  edge?: string
  edgeWidth?: number
  /** The colour of the strip along its front. */
  front?: string
  /** The distance of the lines across it. */
  bays?: number
}

const INK = '#263845'
const WALL = '#56636e'
const LOOKS = {
  building: { fill: '#f8f7f3', edge: WALL, edgeWidth: 4 },
  backOfHouse: { fill: '#ebeae5', edge: WALL, edgeWidth: 4 },
  room: { fill: '#e1e2df', edge: WALL, edgeWidth: 2 },
  coldRoom: { fill: '#dcedf7', edge: WALL, edgeWidth: 2 },
  freezerRoom: { fill: '#c9d8f2', edge: WALL, edgeWidth: 2 },
  door: { fill: '#cfc7b4' },
  mat: { fill: '#e3dfd3' },
  chilled: { fill: '#dcedf7', edge: '#6f9fbd', front: '#a9cfe6' },
  frozen: { fill: '#c9d8f2', edge: '#6580b8', front: '#9db4e0' },
  produce: { fill: '#e0efd8', edge: '#7fa66b', front: '#b6d6a5' },
  counter: { fill: '#f5e8d0', edge: '#bd9f68', front: '#e3cb9c' },
  shelves: { fill: '#e6e1d6', edge: '#b0a894', bays: 20 },
  checkout: { fill: '#dde1e4', edge: '#8f9aa3', bays: 26 },
  machine: { fill: '#e7ecef', edge: '#7b8b97', front: '#bcc8d0' },
  suctionPipe: { fill: '#6f9fbd' },
  hotPipe: { fill: '#d08770' },
  sign: { fill: '' },
} satisfies Record<string, Look>

const CAPTION_TOP = 5
/** The palette files keep the colours below this for the unit's own screen. */
const FIRST_COLOUR = 16

export function svgOf(plan: Plan, scale: number) {
  const { width, height } = plan
  const shapes = plan.fixtures
    .flatMap(patchesOf)
    .map(([fill, x, y, width, height]) => element('rect', { x, y, width, height, fill }))
  const captions = captionsOf(plan).map(({ text, x, y }) =>
    element('text', { x, y: y + LETTER_HEIGHT + 1 }, text),
  )
  const font = { 'font-family': 'sans-serif', 'font-size': 9.5, 'font-weight': 600 }
  const frame = { width: width * scale, height: height * scale, viewBox: `0 0 ${width} ${height}` }
  return writeXml(
    element('svg', { xmlns: 'http://www.w3.org/2000/svg', ...frame }, [
      element('g', { 'shape-rendering': 'crispEdges' }, shapes),
      element('g', { ...font, fill: INK, 'text-anchor': 'middle' }, captions),
    ]),
  )
}

/** 256 colours of three bytes, and a byte for each pixel, the top row first. */
export const pixelsOf = oncePerPlan((plan) => {
  const palette = Buffer.alloc(768)
  const pixels = Buffer.alloc(plan.width * plan.height)
  const colours: string[] = []
  function paint(colour: string, ...[x, y, width, height]: Place) {
    if (!colours.includes(colour)) colours.push(colour)
    const index = FIRST_COLOUR + colours.indexOf(colour)
    palette.write(colour.slice(1), index * 3, 'hex')
    for (let row = y; row < y + height; row++) {
      pixels.fill(index, row * plan.width + x, row * plan.width + x + width)
    }
  }
  for (const patch of plan.fixtures.flatMap(patchesOf)) paint(...patch)
  for (const { text, x, y } of captionsOf(plan)) {
    const left = Math.round(x - (text.length * LETTER_WIDTH) / 2)
    for (const dot of dotsOf(text)) paint(INK, left + dot.x, y + dot.y, 1, 1)
  }
  return { palette, pixels }
})

export const pngOf = oncePerPlan((plan) => {
  const { width, height } = plan
  const { palette, pixels } = pixelsOf(plan)
  // Each row begins with its filter, which is none.
  const rows = Buffer.alloc((width + 1) * height)
  for (let row = 0; row < height; row++) {
    pixels.copy(rows, row * (width + 1) + 1, row * width, (row + 1) * width)
  }
  const eightBitPalette = Buffer.from([8, 3, 0, 0, 0])
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    pngChunk('IHDR', Buffer.concat([uint32(width), uint32(height), eightBitPalette])),
    pngChunk('PLTE', palette),
    pngChunk('IDAT', deflateSync(rows)),
    pngChunk('IEND', Buffer.alloc(0)),
  ])
})

export function uint32(value: number) {
  const bytes = Buffer.alloc(4)
  bytes.writeUInt32BE(value)
  return bytes
}

function pngChunk(type: string, data: Buffer) {
  const body = Buffer.concat([Buffer.from(type), data])
  return Buffer.concat([uint32(data.length), body, uint32(crc32(body))])
}

function patchesOf([kind, x, y, width, height]: Fixture) {
  const { fill, edge, edgeWidth = 1, front, bays = Infinity }: Look = LOOKS[kind]
  const inset = edge ? edgeWidth : 0
  const [left, inner] = [x + inset, width - 2 * inset]
  const patches: [colour: string, ...Place][] = []
  if (edge) patches.push([edge, x, y, width, height])
  if (fill) patches.push([fill, left, y + inset, inner, height - 2 * inset])
  if (front) patches.push([front, left, y + height - 6, inner, 5])
  for (let down = bays; edge && down < height - 1; down += bays) {
    patches.push([edge, left, y + down, inner, 1])
  }
  return patches
}

/** Each with the middle of its top edge. */
function captionsOf({ fixtures }: Plan) {
  return fixtures.flatMap(([, x, y, width, , text]) =>
    text ? [{ text, x: x + width / 2, y: y + CAPTION_TOP }] : [],
  )
}

// Every test that starts the supermarket would draw its plans again.
function oncePerPlan<Result>(draw: (plan: Plan) => Result) {
  const results = new WeakMap<Plan, Result>()
  return (plan: Plan) => {
    const result = results.get(plan) ?? draw(plan)
    results.set(plan, result)
    return result
  }
}
