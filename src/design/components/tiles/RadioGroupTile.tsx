/*
 * Lays a radio button and an optional note out as a card. The padding sits on the radio and not on
 * the card, so the radio's own area reaches to the card's edges. The note is placed beside the
 * radio in the markup, outside the element that is dimmed.
 */
import type { ReactNode } from 'react'
import { Card } from '../../foundation/layout/Card'
import { Div } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { Radio, type RadioProps } from '../fields/Radio'

interface RadioGroupTileProps extends RadioProps {
  /** Stands below the label, and stays readable when that is greyed out. */
  note?: ReactNode
}

/** A child of a `RadioGroup`: a card that can be tapped anywhere. */
export function RadioGroupTile({ note, ...props }: RadioGroupTileProps) {
  const theme = useTheme()
  const { palette, typography } = theme
  const { xs, md } = spacingPx(theme)
  // Opacity is set on the radio's root alone, which is why a disabled tile leaves the note at full
  // strength. These styles are passed after the props and so replace any styles a caller hands in.
  const root = {
    boxSizing: 'border-box',
    p: md,
    fontSize: typography.fontSizeBase,
    fontWeight: typography.fontWeightBold,
    color: props.isChecked ? palette.text.primary : palette.text.secondary,
    opacity: props.isDisabled ? 0.5 : 1,
  } as const
  return (
    <Card
      testIds={{ content: 'system-radioGroup-tile' }}
      styles={{ root: { mb: xs }, content: { p: 0 } }}
    >
      <Div testId={`radioGroupItem-${props.value}-label`}>
        <Radio {...props} styles={{ root }} />
        {note && (
          <Div px={md} pb={md} fontSize={typography.fontSizeSmall}>
            {note}
          </Div>
        )}
      </Div>
    </Card>
  )
}
