import { useLayoutEffect, useRef } from 'react'
import { useSteady } from '../hooks/useSteady'

/**
 * Hands a step's buttons to the bar of its dialog. The list may be written anew at each drawing: it
 * is published only when it looks different, and a click always reaches the newest handler.
 */
export function usePublishedButtons<Button extends { onClick: () => void }>(
  publish: (buttons: Button[]) => void,
  buttons: readonly Button[],
) {
  const looks = useSteady(buttons.map(({ onClick: _, ...look }) => look))
  const newest = useRef(buttons)
  useLayoutEffect(() => {
    newest.current = buttons
  })
  useLayoutEffect(() => {
    publish(
      looks.map(
        (look, at) => ({ ...look, onClick: () => newest.current[at]?.onClick() }) as Button,
      ),
    )
  }, [looks, publish])
}
