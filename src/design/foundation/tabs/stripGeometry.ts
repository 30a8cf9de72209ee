/** An item's place in pixels from the strip's start. */
export interface ItemBox {
  start: number
  width: number
}

/** A row of items behind a drag area. A shift below 0 brings later items into view. */
export interface Strip {
  items: ItemBox[]
  menuWidth: number
  allItemsWidth: number
  alignCenter: boolean
  startShift: number
  endShift: number
}

export type DragSample = { time: number; shift: number }

type View = Pick<Strip, 'items' | 'menuWidth' | 'alignCenter'>

const TOLERANCE = 1
const GLIDE_SAMPLE_AGE_MS = 150

/** A centred strip takes its first page from the items in view at `measuredAt`. */
export function describeStrip(view: View, measuredAt: number): Strip {
  const allItemsWidth = totalWidth(view.items)
  const flushRight = view.menuWidth - allItemsWidth
  const firstPageOffset = centreOffset(view, measuredAt)
  const lastPageOffset = centreOffset(view, flushRight)
  return {
    ...view,
    allItemsWidth,
    startShift: firstPageOffset,
    endShift: flushRight - lastPageOffset,
  }
}

/** The numbers of the items that lie wholly inside the drag area. */
export function itemsInView({ items, menuWidth }: View, shift: number) {
  return items.flatMap(({ start, width }, index) =>
    start + shift >= -TOLERANCE && start + shift + width <= menuWidth + TOLERANCE ? [index] : [],
  )
}

export function allItemsFit(strip: Strip) {
  return strip.allItemsWidth <= strip.menuWidth
}

export function clampShift(strip: Strip, shift: number) {
  if (isBeforeStart(strip, shift)) return strip.startShift
  return isPastEnd(strip, shift) ? strip.endShift : shift
}

/** `scrollBy` 0 steps by a page. */
export function shiftAfterArrow(strip: Strip, shift: number, left: boolean, scrollBy: number) {
  const inView = itemsInView(strip, shift)
  const lastItem = strip.items.length - 1

  if (left) {
    // A left page goes back by one item more than are in view.
    const before = Math.max((inView[0] ?? 0) - 1, 0)
    const candidate = shiftToStartOf(strip, before - (scrollBy > 0 ? scrollBy - 1 : inView.length))
    const reachesStart = inView[0] === 0 || isBeforeStart(strip, candidate)
    return reachesStart ? strip.startShift : centred(strip, candidate)
  }

  if (!strip.alignCenter && hasRoomLeft(strip)) return shift
  const first = inView[0] ?? strip.items.findLastIndex(({ start }) => start + shift <= TOLERANCE)
  const target = scrollBy > 0 ? first + scrollBy : (inView.at(-1) ?? lastItem) + 1
  const candidate = shiftToStartOf(strip, target)
  const reachesEnd = inView.at(-1) === lastItem || isPastEnd(strip, candidate)
  return reachesEnd ? strip.endShift : centred(strip, candidate)
}

export function shiftToItem(strip: Strip, index: number) {
  return clampShift(strip, centred(strip, shiftToStartOf(strip, index)))
}

export function shiftAfterResize(strip: Strip, shift: number) {
  // Once everything fits the arrows may be gone, so no item may stay out of view.
  if (allItemsFit(strip)) return centreOffset(strip, 0)
  return shiftToStartOf(strip, itemsInView(strip, shift)[0] ?? 0) + centreOffset(strip, shift)
}

/** In pixels per millisecond, over the last moments of a drag; 0 when they tell no speed. */
export function dragSpeed(history: DragSample[], now: number) {
  const recent = history.filter(({ time }) => now - time < GLIDE_SAMPLE_AGE_MS)
  const [oldest, newest] = [recent[0], recent.at(-1)]
  if (recent.length <= 2 || !oldest || !newest || newest.time === oldest.time) return 0
  return (newest.shift - oldest.shift) / (newest.time - oldest.time)
}

function hasRoomLeft(strip: Strip) {
  return strip.allItemsWidth < strip.menuWidth
}

function isBeforeStart(strip: Strip, shift: number) {
  return hasRoomLeft(strip) || shift > strip.startShift
}

function isPastEnd(strip: Strip, shift: number) {
  return hasRoomLeft(strip) || (shift < 0 && shift < strip.endShift)
}

function shiftToStartOf({ items }: View, index: number) {
  const item = items[Math.min(Math.max(index, 0), items.length - 1)]
  return item?.start ? -item.start : 0
}

function centred(view: View, shift: number) {
  return shift + centreOffset(view, shift)
}

/** What centres the items that are in view at `shift`; 0 for a left-aligned strip. */
function centreOffset(view: View, shift: number) {
  const inView = view.alignCenter ? itemsInView(view, shift) : []
  if (inView.length === 0) return 0
  return (view.menuWidth - totalWidth(view.items.filter((_, index) => inView.includes(index)))) / 2
}

function totalWidth(items: ItemBox[]) {
  return items.reduce((sum, { width }) => sum + width, 0)
}
