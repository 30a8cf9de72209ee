import { useLayoutEffect, useRef } from 'react'
import { useSteady } from '@/runtime/hooks/useSteady'
import { useSoftwareUpdate } from './SoftwareUpdateProvider'
import type { StepButton } from './wizardState'

/**
 * Shows these buttons in the wizard's bar. The list may be written anew at each drawing: it is
 * published only when it looks different, and a click always reaches the newest handler.
 */
export function useStepButtons(buttons: readonly StepButton[]) {
  const { setButtons } = useSoftwareUpdate()
  const looks = useSteady(buttons.map(({ onClick: _, ...look }) => look))
  const newest = useRef(buttons)
  useLayoutEffect(() => {
    newest.current = buttons
  })
  useLayoutEffect(() => {
    setButtons(looks.map((look, at) => ({ ...look, onClick: () => newest.current[at]?.onClick() })))
  }, [looks, setButtons])
}
