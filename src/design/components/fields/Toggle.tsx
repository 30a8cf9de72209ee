/*
 * Draws an on/off switch as a checkbox input with a painted track and knob beside it. The state
 * belongs to the owner: `isChecked` comes in, a click or a key press reports the wanted state
 * through `onChange`, and the drawing follows once the owner passes the new value back. Input,
 * track and text sit in one label, so a click on the text or the track reaches the input too.
 */
import type { AriaAttributes, ChangeEvent, ReactNode } from 'react'
import { focusRing } from '../../foundation/keyboard/focusRing'
import { Div, Label, Span } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles, StyleProps } from '../../foundation/styling/styleProps'
import { FieldLabel } from '../../foundation/text/FieldLabel'
import { alpha } from '../../foundation/theme/colors'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { createTransition } from '../../foundation/theme/transitions'
import { HiddenInput } from './HiddenInput'

interface TrackState {
  isChecked?: boolean
  isLarge?: boolean
  isDisabled?: boolean
}

export interface ToggleProps extends TrackState, Pick<AriaAttributes, 'aria-label'> {
  onChange?: (event: ChangeEvent<HTMLInputElement>, isChecked: boolean) => void
  name?: string
  id?: string
  renderLabels?: (isChecked: boolean) => ReactNode
  labelPlacement?: 'left' | 'right'
  styles?: PartStyles & { track?: (state: TrackState) => StyleProps }
}

/**
 * Pixels, with the track's 2px border counted in its width. The unchecked knob has its right edge
 * at the middle of the inner track: normal is 45 - 4 = 41 inside, so a knob of 20 starts 20.5 - 20
 * = 0.5 from the left; large is 50 inside, and 25 - 24 = 1 equals its `endGap`.
 */
const SIZES = {
  normal: { knob: 20, width: 45, height: 24, endGap: 0 },
  large: { knob: 24, width: 54, height: 29, endGap: 1 },
}

const transition = createTransition('all', { duration: 'shorter' })

export function Toggle(props: ToggleProps) {
  const { isChecked = false, isLarge = false, isDisabled = false, name, id = name, styles } = props
  const theme = useTheme()
  const { palette } = theme
  const { knob, width, height, endGap } = SIZES[isLarge ? 'large' : 'normal']
  // False unless the toggle is on and enabled, which lets the `||` fallbacks below choose. A
  // disabled track thus has the same default colours whether on or off, and the knob's place tells
  // the two apart.
  const activeColor = isChecked && !isDisabled && palette.primary.main
  const isLabelFirst = props.labelPlacement === 'left'
  const text = props.renderLabels?.(isChecked)
  const label = text && (
    <FieldLabel as="span" {...{ [isLabelFirst ? 'mr' : 'ml']: spacingPx(theme).sm }}>
      {text}
    </FieldLabel>
  )

  return (
    <Div testId="toggle-wrapper" display="inline-block" {...styles?.root}>
      <Label
        position="relative"
        display="flex"
        alignItems="center"
        cursor={isDisabled ? 'not-allowed' : 'pointer'}
      >
        {isLabelFirst && label}
        <HiddenInput
          type="checkbox"
          role="switch"
          aria-label={props['aria-label']}
          {...{ id, name }}
          checked={isChecked}
          disabled={isDisabled}
          onChange={(event) => props.onChange?.(event, event.target.checked)}
        />
        <Track
          {...{ width, height, transition }}
          borderRadius={knob}
          border={`2px solid ${activeColor || palette.divider}`}
          bg={activeColor || (isDisabled ? palette.divider : palette.common.white)}
          {...styles?.track?.({ isChecked, isLarge, isDisabled })}
        >
          <Span
            position="absolute"
            top="50%"
            right={isChecked ? `${endGap}px` : '50%'}
            size={knob}
            borderRadius="50%"
            bg={palette.common.white}
            boxShadow={`0 0 4px ${alpha(palette.primary.main, 0.4)}`}
            transform="translateY(-50%)"
            transition={transition}
          />
        </Track>
        {!isLabelFirst && label}
      </Label>
    </Div>
  )
}

/**
 * The focus ring depends on the track being the input's next sibling. That is why the label text
 * goes before the input or after the track, but not between them.
 */
const Track = styled(Span).attrs(() => ({
  position: 'relative',
  flex: 'none',
  boxSizing: 'border-box',
}))`
  input:focus-visible + & {
    ${focusRing(1)}
  }
`
