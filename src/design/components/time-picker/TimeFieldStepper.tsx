/*
 * Stacks an up button, the caller's box and a down button, and reports a press as 1 or -1. It
 * holds no value: the owner does the stepping and says through the disabled flags when a limit is
 * reached.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { Div } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'

interface TimeFieldStepperProps {
  onStep: (direction: 1 | -1) => void
  /**
   * Blocks the button alone; arrow keys handled inside the children are not stopped by it.
   */
  isUpDisabled?: boolean
  /**
   * The message needs this flag, a text and the disabled state together.
   */
  showUpDisabledMessage?: boolean
  upDisabledMessage?: string
  isDownDisabled?: boolean
  showDownDisabledMessage?: boolean
  downDisabledMessage?: string
  children: ReactNode
  testId?: string
}

/** A box between an up and a down button. The keyboard steps with the arrow keys, in the box. */
export function TimeFieldStepper(props: TimeFieldStepperProps) {
  const { testId } = props
  const { t } = useTranslation()
  const { xs } = spacingPx(useTheme())

  // Both buttons use the same chevron, turned by 180 degrees for up. They share one testId with
  // the surrounding box, so a test has to tell them apart by their accessible name. The tabIndex
  // takes them out of the tab order, and Tab goes from one box straight to the next.
  const button = (direction: 1 | -1, disabled?: boolean, message?: string | false) => (
    <Button
      testId={testId}
      iconProps={{ glyph: ICON.CHEVRON_DOWN, rotate: direction > 0 ? 180 : 0 }}
      aria-label={direction > 0 ? t('t4050') : t('t4051')}
      tabIndex={-1}
      p={xs}
      disabled={disabled}
      toolTip={
        disabled && message ? { message, testId, styles: { root: { width: 'auto' } } } : undefined
      }
      onClick={() => props.onStep(direction)}
    />
  )

  return (
    <Div testId={testId} display="flex" flexDirection="column" alignItems="center" mx={xs}>
      {button(1, props.isUpDisabled, props.showUpDisabledMessage && props.upDisabledMessage)}
      {props.children}
      {button(-1, props.isDownDisabled, props.showDownDisabledMessage && props.downDisabledMessage)}
    </Div>
  )
}
