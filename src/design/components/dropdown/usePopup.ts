import {
  autoUpdate,
  flip,
  offset,
  type Placement,
  shift,
  useFloating,
} from '@floating-ui/react-dom'
import { useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { isInDialog } from '../../foundation/modal/useIsInDialog'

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
    middleware: [offset(-overlap), flip(), shift()],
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
