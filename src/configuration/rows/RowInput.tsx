/*
 * Draws an InputBox at the height of a row's controls, with an optional suffix over its right end.
 * The suffix's layer lets the pointer through to the input, so a suffix that wants clicks must
 * turn pointer events on for itself, as the button in ConfigurationTimeInput does.
 */
import type { ReactNode } from 'react'
import { InputBox, type InputBoxProps } from '@/design/foundation/inputs/InputBox'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { CONTROL_HEIGHT } from './rowLayout'

export type RowInputProps = InputBoxProps & {
  /** Stands in the box, at its end. */
  suffix?: ReactNode
}

/** A text field as low as a row. */
export function RowInput({ suffix, ...props }: RowInputProps) {
  const theme = useTheme()
  // The caller's props come after the defaults, and can replace them.
  return (
    <Div position="relative" display="flex" alignItems="center" minWidth={0}>
      <InputBox
        height={CONTROL_HEIGHT}
        pt={0}
        pb={0}
        endInputAddon={suffix}
        autoComplete="off"
        spellCheck={false}
        {...props}
      />
      {suffix && (
        <Div
          position="absolute"
          right={spacingPx(theme).xs}
          color={theme.palette.text.secondary}
          pointerEvents="none"
        >
          {suffix}
        </Div>
      )}
    </Div>
  )
}
