/*
 * Shows a percentage as a horizontal bar with an optional text below it. The incoming number is
 * first brought into range, and that one result sets both the width and the value reported to
 * assistive technology.
 */
import { useTranslation } from 'react-i18next'
import { Div } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { createTransition } from '../../foundation/theme/transitions'

export interface ProgressBarProps {
  /** In per cent. */
  progress: number
  /**
   * Lower limit of the shown value, itself expected to lie between 0 and 100, since it is applied
   * after the cap.
   */
  minProgress?: number
  /**
   * Doubles as the accessible name; when missing or empty, a translated label is used and no text
   * row appears.
   */
  text?: string
  failure?: boolean
  styles?: PartStyles<'text'>
  testId?: string
}

export function ProgressBar({
  progress,
  minProgress = 0,
  text,
  failure,
  styles,
  testId,
}: ProgressBarProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { palette } = theme
  const { xxs, sm } = spacingPx(theme)
  // NaN counts as 0, 150 becomes 100, and 2 with a minimum of 5 becomes 5. At 0 the bar still
  // keeps its minimum width of 3 px.
  const percent = Math.max(Math.min(progress || 0, 100), minProgress)

  return (
    <Div width="100%" testId={testId}>
      <Div height={sm} bg={palette.grey[40]}>
        <Div
          role="progressbar"
          aria-label={text || t('t4132')}
          aria-valuenow={percent}
          height="100%"
          minWidth="3px"
          bg={failure ? palette.error.main : palette.success.main}
          transition={createTransition('width')}
          style={{ width: `${percent}%` }}
        />
      </Div>
      {text && (
        <Div mt={xxs} {...styles?.text}>
          {text}
        </Div>
      )}
    </Div>
  )
}
