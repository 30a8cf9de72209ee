import {
  autoUpdate,
  flip,
  offset,
  type Placement,
  shift,
  size,
  useFloating,
} from '@floating-ui/react-dom'
import { useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { isInDialog } from '../../foundation/modal/useIsInDialog'

const LEAST_HEIGHT = 100

/** On a low screen a long pop-up ends within the window, and scrolls. */
const WITHIN_WINDOW = size({
  apply({ availableHeight, elements: { floating } }) {
    const { style, offsetHeight, scrollHeight } = floating
    const room = Math.max(availableHeight, LEAST_HEIGHT)
    // The few pixels are for its border, and against a change to and fro.
    const isTooLong = (style.maxHeight ? scrollHeight + 4 : offsetHeight) > room
    style.boxSizing = isTooLong ? 'border-box' : ''
    style.maxHeight = isTooLong ? `${room}px` : ''
    // Not where all has room: it would cut off what opens in the pop-up, as the menu of a select.
    style.overflowY = isTooLong ? 'auto' : ''
    // Nor does the page scroll on when the pop-up is at its end.
    style.overscrollBehavior = 'contain'
  },
})

interface PopupOptions {
  placement?: Placement
  /** Pixels by which the pop-up covers its anchor. */
  overlap?: number
  openByDefault?: boolean
}

/** The open state of a pop-up and its place against an anchor. Escape closes it, and so does Back. */
export function usePopup({
  placement = 'bottom-start',
  overlap = 0,
  openByDefault = false,
}: PopupOptions) {
  const [isOpen, setIsOpen] = useState(openByDefault)
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const { refs, elements, floatingStyles, update } = useFloating<HTMLElement>({
    placement,
    elements: { reference: anchor },
    strategy: isInDialog(anchor) ? 'fixed' : 'absolute',
    transform: false,
    middleware: [offset(-overlap), flip(), shift(), WITHIN_WINDOW],
  })
  const popup = elements.floating

  const actions = useMemo(
    () => ({
      open: () => setIsOpen(true),
      toggle: () => setIsOpen((wasOpen) => !wasOpen),
      close() {
        // The focus would be lost with the entry that holds it.
        if (refs.floating.current?.contains(document.activeElement)) {
          const box = refs.reference.current
          const trigger = box?.querySelector<HTMLElement>('button[aria-expanded]') ?? box
          trigger?.focus({ preventScroll: true })
        }
        setIsOpen(false)
      },
    }),
    [refs],
  )

  // Followed only while open: a table may hold a closed menu in each of its rows.
  useLayoutEffect(() => {
    if (isOpen && anchor && popup) return autoUpdate(anchor, popup, update)
  }, [isOpen, anchor, popup, update])

  useEffect(() => {
    if (!isOpen) return
    function closeOnEscape(event: KeyboardEvent) {
      const isForInnerSelect = document.activeElement?.matches(
        '[role=combobox][aria-expanded=true]',
      )
      if (event.key !== 'Escape' || isForInnerSelect) return
      // A dialog around the pop-up stays open.
      event.stopPropagation()
      actions.close()
    }
    document.addEventListener('keydown', closeOnEscape, true)
    addEventListener('popstate', actions.close)
    return () => {
      document.removeEventListener('keydown', closeOnEscape, true)
      removeEventListener('popstate', actions.close)
    }
  }, [isOpen, actions])

  return {
    isOpen,
    ...actions,
    anchor,
    popup,
    setAnchor,
    setPopup: refs.setFloating,
    position: floatingStyles,
  }
}
