import { useRef, useState } from 'react'
import { describeStrip, itemsInView, shiftToItem } from './stripGeometry'

export type StripPosition = ReturnType<typeof useStripPosition>

/** Holds the shift of a strip and reads its geometry from the drawn elements. */
export function useStripPosition(initialShift: number, alignCenter: boolean) {
  const areaRef = useRef<HTMLDivElement>(null)
  const [shift, setShift] = useState(initialShift)
  // Several pointer events can arrive between two drawings.
  const latestShift = useRef(initialShift)
  const measuredAt = useRef(initialShift)

  function moveTo(target: number) {
    latestShift.current = target
    setShift(target)
  }

  function readStrip() {
    const area = areaRef.current
    const row = area?.firstElementChild
    // Places are taken against the moving row, so they hold in the middle of a movement too.
    const rowStart = row?.getBoundingClientRect().left ?? 0
    const items = Array.from(row?.children ?? [], (item) => {
      const { left, width } = item.getBoundingClientRect()
      return { start: toHundredths(left - rowStart), width: toHundredths(width) }
    })
    const menuWidth = toHundredths(area?.getBoundingClientRect().width ?? 0)
    return describeStrip({ items, menuWidth, alignCenter }, measuredAt.current)
  }

  return {
    areaRef,
    shift,
    moveTo,
    readStrip,
    currentShift: () => latestShift.current,
    updateWidth() {
      measuredAt.current = latestShift.current
    },
    /** Fewer items than before may all lie left of the drag area. */
    leaveNoGap() {
      const leastShift = Math.min(readStrip().endShift, 0)
      if (latestShift.current < leastShift) moveTo(leastShift)
    },
    bringIntoView(index: number) {
      const strip = readStrip()
      if (index < 0 || itemsInView(strip, latestShift.current).includes(index)) return
      moveTo(shiftToItem(strip, index))
    },
  }
}

/** A moving element's box carries rounding noise. */
function toHundredths(pixels: number) {
  return Math.round(pixels * 100) / 100
}
