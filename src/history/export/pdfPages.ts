/** A PNG as a data address, with its size in pixels. */
export interface Snapshot {
  image: string
  width: number
  height: number
}

/** In millimetres from the top left corner of the page. */
interface PlacedSnapshot extends Snapshot {
  left: number
  top: number
}

const PAGE_WIDTH = 210
const CONTENT_TOP = 40
const CONTENT_BOTTOM = 267
const SPACING = 10

/** Each as wide as the page and never cut: one that is too high for any page is made smaller. */
export function placeOnPages(snapshots: readonly Snapshot[]) {
  const pages: PlacedSnapshot[][] = []
  let top = Number.POSITIVE_INFINITY
  for (const { image, ...pixels } of snapshots) {
    const ratio = pixels.height / pixels.width
    const height = Math.min(PAGE_WIDTH * ratio, CONTENT_BOTTOM - CONTENT_TOP)
    const width = height / ratio
    if (top + height > CONTENT_BOTTOM) {
      pages.push([])
      top = CONTENT_TOP
    }
    pages.at(-1)?.push({ image, width, height, left: (PAGE_WIDTH - width) / 2, top })
    top += height + SPACING
  }
  return pages
}
