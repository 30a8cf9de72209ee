import { useEffect, useEffectEvent } from 'react'

/**
 * Hears the listed keys anywhere in the window, before any element does. "Enter" loses its default
 * action. "Backspace" is only kept from the elements' own handlers and never reaches `handler`.
 */
export function useKeyPress(
  keys: string | readonly string[],
  handler: (event: KeyboardEvent) => void,
): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (![keys].flat().includes(event.key)) return
    if (event.key === 'Backspace') return event.stopPropagation()
    if (event.key === 'Enter') event.preventDefault()
    handler(event)
  })

  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listener, true)
    return () => window.removeEventListener('keydown', listener, true)
  }, [])
}
