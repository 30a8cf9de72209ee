/*
 * Turns pointer events into shifts of a strip. A press records the starting shift, each effective
 * move adds a sample and goes through clampShift to position.moveTo, and the release adds a glide
 * worked out from those samples. The samples and the travelled distance sit in refs because they
 * need no redraw. Only isDragging is state, and it decides whether the window listeners exist.
 */
import {
  type PointerEvent as ReactPointerEvent,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import { clampShift, type DragSample, dragSpeed, itemsInView } from './stripGeometry'
import type { StripPosition } from './useStripPosition'

const SECONDARY_BUTTON = 2
const CLICK_SLACK_PX = 5

interface Settings {
  isEnabled: boolean
  /** For how long the strip keeps the drag's last speed after the release. */
  glideMs: number
}

/** Lets a mouse or a finger move the strip. */
export function useStripDrag(position: StripPosition, { isEnabled, glideMs }: Settings) {
  const [isDragging, setDragging] = useState(false)
  const drag = useRef<{ history: DragSample[]; xPoint?: number }>({ history: [] })
  const draggedDistance = useRef(0)

  function handleDragStart({ buttons, timeStamp }: ReactPointerEvent) {
    // The buttons field is a bit mask, so this turns away the secondary button alone; together
    // with the primary one it reads 3 and starts a drag.
    if (!isEnabled || buttons === SECONDARY_BUTTON) return
    drag.current = { history: [{ time: timeStamp, shift: position.currentShift() }] }
    draggedDistance.current = 0
    setDragging(true)
  }

  const handleDrag = useEffectEvent(({ clientX, timeStamp }: PointerEvent) => {
    const strip = position.readStrip()
    const from = position.currentShift()
    if (itemsInView(strip, from).length === strip.items.length) return
    // The first move has no earlier point, so its delta is 0 and it only sets the reference. Going
    // from 200 to 190 afterwards gives a delta of 10 and a shift 10 lower, before clamping.
    const delta = (drag.current.xPoint ?? clientX) - clientX
    drag.current.xPoint = clientX
    if (delta === 0) return
    const shift = clampShift(strip, from - delta)
    drag.current.history.push({ time: timeStamp, shift })
    // Adds up the travel, not the net movement: 3 px out and 3 px back make 6, which is above the
    // slack of 5.
    draggedDistance.current += Math.abs(delta)
    position.moveTo(shift)
  })

  const handleDragStop = useEffectEvent(({ timeStamp }: PointerEvent) => {
    const glide = dragSpeed(drag.current.history, timeStamp) * glideMs
    position.moveTo(clampShift(position.readStrip(), position.currentShift() + glide))
    setDragging(false)
  })

  useEffect(() => {
    if (!isDragging) return
    // One signal removes all three listeners when the drag ends or the component goes away. They
    // sit on the window, so a release outside the strip still ends the drag.
    const listening = new AbortController()
    const options = { passive: true, signal: listening.signal }
    addEventListener('pointermove', handleDrag, options)
    addEventListener('pointerup', handleDragStop, options)
    addEventListener('pointercancel', handleDragStop, options)
    return () => listening.abort()
  }, [isDragging])

  return {
    isDragging,
    handleDragStart,
    /** Whether the last press moved the strip too far to count as a click. */
    wasDragged: () => draggedDistance.current > CLICK_SLACK_PX,
  }
}
