import { groupBy } from '@/lib/lists'
import { PALETTE_COLOURS } from './viz'

export type Colour = readonly [red: number, green: number, blue: number]

/** The unit draws its own screens with these, so they open every palette. */
// biome-ignore format: a table
const VIZ_SYSTEM_COLOURS: readonly Colour[] = [
  [0, 0, 0], [221, 0, 0], [0, 201, 0], [115, 148, 158],
  [0, 0, 221], [160, 181, 207], [0, 191, 191], [235, 235, 235],
  [198, 198, 198], [255, 0, 0], [190, 211, 217], [255, 255, 0],
  [0, 0, 255], [255, 0, 255], [0, 255, 255], [255, 255, 255],
]

const FREE_POSITIONS = PALETTE_COLOURS - VIZ_SYSTEM_COLOURS.length

/** The last has only 64 cells, so it always makes enough merges. */
const GRID_WIDTHS = [4, 8, 16, 32, 64]

/**
 * Places the colours of a picture behind the system's, merging similar ones where they are too many.
 * `positions` tells for each index of `table` where its colour went.
 */
export function fitPalette(table: readonly Colour[], indexes: Uint8Array, isTableFull: boolean) {
  const isUsed = new Uint8Array(PALETTE_COLOURS)
  for (let at = 0; at < indexes.length; at++) isUsed[indexes[at] ?? 0] = 1
  const all = [...table.entries()]
  const used = all.filter(([index]) => isUsed[index])

  const excess = used.length - FREE_POSITIONS
  const takesAll = excess > 0 && isTableFull
  const candidates = takesAll ? all : used
  const keepers = mergeColours(candidates, excess + (takesAll ? VIZ_SYSTEM_COLOURS.length : 0))

  const colours = [...VIZ_SYSTEM_COLOURS]
  const positions = new Uint8Array(PALETTE_COLOURS)
  for (const [index, colour] of candidates) {
    // A keeper always stands before those that it absorbed.
    const keeper = keepers.get(index)
    positions[index] = keeper === undefined ? colours.push(colour) - 1 : (positions[keeper] ?? 0)
  }
  const palette = new Uint8Array(3 * PALETTE_COLOURS)
  palette.set(colours.flat())
  return { palette, positions }
}

type Candidate = readonly [index: number, colour: Colour]

/** For each index that is merged, the index that stands in for it. */
function mergeColours(candidates: readonly Candidate[], merges: number): Map<number, number> {
  if (merges <= 0) return new Map()
  for (const width of GRID_WIDTHS) {
    const cells = groupBy(candidates, ([, colour]) =>
      colour.map((channel) => Math.floor(channel / width)).join(),
    )
    const possible = [...cells.values()].flatMap(([keeper, ...others]) =>
      keeper ? others.map(([index]) => [index, keeper[0]] as const) : [],
    )
    if (possible.length >= merges) return new Map(possible.slice(0, merges))
  }
  throw new Error('The picture has too many colours')
}
