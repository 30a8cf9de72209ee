/*
 * Joins a strip's position, dragging and selection into the state, styles and operations that a
 * component draws from. Arrow steps, `scrollTo` and resizes compute a shift from the strip as read
 * at that moment and hand it to `moveTo`. The render that follows lets a layout effect compare the
 * new values with the previous ones and adjust the strip and its arrows, and a later effect
 * reports the shift once no drag is going on.
 */
import {
  type ReactElement,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import {
  allItemsFit,
  itemsInView,
  shiftAfterArrow,
  shiftAfterResize,
  shiftToItem,
} from './stripGeometry'
import { useStripDrag } from './useStripDrag'
import { useStripPosition } from './useStripPosition'

export type StripItem = ReactElement<{ selected?: boolean; onClick?: () => void }>

export interface ScrollMenuSettings {
  /** The items, each with a key. */
  data?: StripItem[]
  /**
   * Compared with the item keys as text, so 2 selects the item with key "2". Changing it to
   * undefined leaves the present selection as it is.
   */
  selected?: string | number
  onSelect?: (key: string) => void
  /** The strip has come to rest at a new shift. */
  onUpdate?: (position: { translate: number }) => void
  /** The starting shift in pixels; a new number moves the strip there. */
  translate?: number
  alignCenter?: boolean
  /**
   * After a resize, moves the first item that is wholly in view to the edge, or shows all items if
   * they fit.
   */
  alignOnResize?: boolean
  scrollToSelected?: boolean
  /** Items per arrow step; 0 is a page. */
  scrollBy?: number
  dragging?: boolean
  /**
   * Lets the click that ends a drag count as a click on the item.
   */
  clickWhenDrag?: boolean
  inertiaScrolling?: boolean
  inertiaScrollingSlowdown?: number
  /** Seconds per movement. */
  transition?: number
  /** Disables both arrows while all items fit. */
  hideArrows?: boolean
  /** Disables each arrow while its end of the strip is reached. */
  hideSingleArrow?: boolean
}

const RESIZE_WAIT_MS = 250
/**
 * One shared array, because a fresh one per render would look like new data to the layout effect
 * and set the strip up again each time.
 */
const NO_ITEMS: StripItem[] = []

/** All that a `ScrollMenu` does; the component only draws it. */
export function useScrollMenu({
  data = NO_ITEMS,
  selected,
  onSelect,
  onUpdate,
  translate = 0,
  alignCenter = true,
  alignOnResize = true,
  scrollToSelected = false,
  scrollBy = 0,
  dragging = true,
  clickWhenDrag = false,
  inertiaScrolling = false,
  inertiaScrollingSlowdown = 0.25,
  transition = 0.4,
  hideArrows = false,
  hideSingleArrow = false,
}: ScrollMenuSettings) {
  const position = useStripPosition(translate, alignCenter)
  const { shift, moveTo, readStrip, currentShift } = position
  // With the defaults for both factors, inertia gives 0.25 * 0.4 * 1000 = 100 ms.
  const glideMs = inertiaScrolling ? inertiaScrollingSlowdown * transition * 1000 : 0
  const drag = useStripDrag(position, { isEnabled: dragging, glideMs })
  const [isLoaded, setLoaded] = useState(false)
  const [selectedKey, setSelectedKey] = useState(String(selected ?? ''))
  const [isLeftDisabled, setLeftDisabled] = useState(true)
  const [isRightDisabled, setRightDisabled] = useState(false)

  const indexOfKey = (key = '') => (key ? data.findIndex((item) => item.key === key) : -1)

  function refreshArrows() {
    const strip = readStrip()
    // Without `hideSingleArrow` the view at the given `translate` decides, so moving the strip
    // does not change the arrows.
    const inView = itemsInView(strip, hideSingleArrow ? currentShift() : translate)
    const isNeedless = hideArrows && allItemsFit(strip)
    setLeftDisabled(isNeedless || inView.includes(0))
    setRightDisabled(isNeedless || inView.includes(data.length - 1))
  }

  function updateWidth() {
    position.updateWidth()
    refreshArrows()
  }

  function initialise() {
    // Items may be replaced during a drag, and the strip must not then jump away from the pointer.
    if (scrollToSelected && !drag.isDragging)
      position.bringIntoView(indexOfKey(selected?.toString()))
    refreshArrows()
  }

  const previous = useRef({ data, selected, translate, shift })
  // Without a dependency list this runs after every render and finds out for itself what changed.
  // On the first run nothing differs, and `onLoad` does the placing.
  useLayoutEffect(() => {
    const before = previous.current
    // Stored before the steps below, so that a render they cause does not repeat them.
    previous.current = { data, selected, translate, shift }
    const isNewSelection = selected !== undefined && selected !== before.selected
    if (isNewSelection) setSelectedKey(String(selected))
    // When the items change as well, the new `translate` is passed over and the branch below
    // places the strip.
    if (translate !== before.translate && data === before.data) moveTo(translate)
    if (data !== before.data || (isNewSelection && scrollToSelected)) {
      position.updateWidth()
      position.leaveNoGap()
      initialise()
    } else if (hideSingleArrow && shift !== before.shift) refreshArrows()
  })

  // Effect events see the latest props and state, although the listeners are added only once.
  const onLoad = useEffectEvent(initialise)
  const onResized = useEffectEvent(() => {
    position.updateWidth()
    if (alignOnResize) moveTo(shiftAfterResize(readStrip(), currentShift()))
    refreshArrows()
  })
  useLayoutEffect(() => {
    onLoad()
    // One signal removes all three listeners; the timers have to be cleared separately.
    const listening = new AbortController()
    const options = { passive: true, signal: listening.signal }
    // The first placement must be drawn before movements begin to take time.
    const loadTimer = setTimeout(() => setLoaded(true))
    let resizeTimer: ReturnType<typeof setTimeout> | undefined
    function awaitEndOfResizing() {
      // Each resize event restarts the wait: events at 0, 100 and 200 ms lead to a single run at
      // about 450 ms.
      clearTimeout(resizeTimer)
      resizeTimer = setTimeout(onResized, RESIZE_WAIT_MS)
    }
    addEventListener('resize', awaitEndOfResizing, options)
    addEventListener('load', onLoad, options)
    // The items' widths change when their typeface arrives.
    document.fonts.addEventListener('loadingdone', onLoad, options)
    return () => {
      listening.abort()
      clearTimeout(loadTimer)
      clearTimeout(resizeTimer)
    }
  }, [])

  const restingShift = useRef(translate)
  const lastTranslateUpdate = useRef(0)
  useEffect(() => {
    // Shifts during a drag are not reported, and a drag that ends where it began reports nothing.
    if (drag.isDragging || shift === restingShift.current) return
    restingShift.current = shift
    if (shift === lastTranslateUpdate.current) return
    lastTranslateUpdate.current = shift
    onUpdate?.({ translate: shift })
  })

  // During a drag the strip must follow the pointer without delay.
  const seconds = drag.isDragging || !isLoaded ? 0 : transition
  return {
    areaRef: position.areaRef,
    movement: {
      transform: `translate3d(${shift}px, 0px, 0px)`,
      transition: `transform ${seconds}s${inertiaScrolling ? ' ease-out' : ''}`,
    },
    selectedKey,
    isLeftDisabled,
    isRightDisabled,
    handleDragStart: drag.handleDragStart,
    isEndOfDrag: () => drag.wasDragged() && !clickWhenDrag,
    bringIntoView: position.bringIntoView,
    operations: {
      updateWidth,
      // Marks the key as selected even if no item has it, but then does not move. Unlike a click,
      // this does not call `onSelect`.
      scrollTo(key: string) {
        setSelectedKey(key)
        const index = indexOfKey(key)
        if (index >= 0) moveTo(shiftToItem(readStrip(), index))
      },
      handleArrowClick(left = true) {
        moveTo(shiftAfterArrow(readStrip(), currentShift(), left, scrollBy))
      },
      // The mark changes at once. The strip follows only if the owner returns the key as a changed
      // `selected` and `scrollToSelected` is on, so a second click on the same item does not move
      // it.
      onItemClick(key: string) {
        setSelectedKey(key)
        onSelect?.(key)
      },
    },
  }
}
