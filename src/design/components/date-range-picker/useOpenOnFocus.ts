import { type FocusEvent, type KeyboardEvent, useRef, useState } from 'react'

/** An open flag that is turned over when a text box is focused, and by mouse and keys after that. */
export function useOpenOnFocus() {
  const [isOpen, setOpen] = useState(false)
  const toggle = () => setOpen((wasOpen) => !wasOpen)
  const box = useRef<HTMLInputElement>(null)
  const isFocusReturning = useRef(false)

  return {
    isOpen,
    /** For when the user has gone elsewhere. */
    dismiss: () => setOpen(false),
    /** Takes the focus back, which would otherwise be lost with the panel. */
    close() {
      isFocusReturning.current = true
      box.current?.focus()
      isFocusReturning.current = false
      setOpen(false)
    },
    boxProps: {
      elRef: box,
      onFocus() {
        if (!isFocusReturning.current) toggle()
        isFocusReturning.current = false
      },
      onBlur({ target }: FocusEvent) {
        // The box stays the active element when it is the window that loses the focus.
        isFocusReturning.current = document.activeElement === target
      },
      onMouseDown() {
        if (document.activeElement === box.current) toggle()
      },
      onKeyDown(event: KeyboardEvent) {
        if (!['Enter', ' ', 'ArrowDown'].includes(event.key)) return
        event.preventDefault()
        setOpen(true)
      },
    },
  }
}
