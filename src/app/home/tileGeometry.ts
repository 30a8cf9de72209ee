import { breakpointWidths, type Theme } from '@/design/foundation/theme/theme'

export const TILE_HEADER_HEIGHT = 50
const STACKED_CONTENT_HEIGHT = 300

/** By the number of device tiles, the span of each tile on a wide screen, the alarm tile first. */
const WIDE_SPANS = [[12], [6, 6], [12, 6, 6], [6, 6, 6, 6], [6, 6, 4, 4, 4], [4, 4, 4, 4, 4, 4]]

export function getTileSpans(deviceTileCount: number, position: number) {
  const lg = WIDE_SPANS[deviceTileCount]?.[position] ?? 12
  return { xs: 12, sm: Math.max(lg, 6), lg }
}

export interface TileRoom {
  /** Of the page area, or of the widget. */
  height: number
  /** How many rows of tiles share that height. */
  rowCount?: number
  isMaximized?: boolean
  /** The tile fills a widget of the flexible layout. */
  isWidget?: boolean
}

/** Only in a wide window do all tiles fit the page; in a narrower one the page scrolls. */
export function getContentHeight(room: TileRoom, windowWidth: number, theme: Theme): number {
  const { height, rowCount = 2, isMaximized, isWidget } = room
  if (isWidget || isMaximized) return height - TILE_HEADER_HEIGHT
  if (windowWidth < breakpointWidths(theme).lg) return STACKED_CONTENT_HEIGHT
  const gaps = (rowCount + 1) * theme.spacing.xlg
  return Math.floor((height - gaps) / rowCount - TILE_HEADER_HEIGHT)
}
