/*
 * The label lies over its input and moves between two places: large at the height of the typed
 * text, or small above it. `shouldFloat` picks the place, and the padding keeps the text clear of
 * the addons. The floating look is also handed to the stylesheet, which applies it by itself when
 * the browser has autofilled the input.
 */
import type { ComponentProps } from 'react'
import { Label } from '../styling/primitives'
import { styled } from '../styling/styled'
import { useTheme } from '../theme/ThemeProvider'
import { createTransition } from '../theme/transitions'
import { addonRoom, type FieldLayout, singleLineStyles } from './fieldLook'

type FloatingLabelProps = Omit<ComponentProps<typeof Label>, 'size' | 'left'> &
  Omit<FieldLayout, 'label'> & {
    shouldFloat?: boolean
    /** `true` leaves room as if a start addon were there; any other value is the style property. */
    left?: ComponentProps<typeof Label>['left'] | true
    disabled?: boolean
  }

/**
 * Pixels from the top of the field: a small field's label rests at 10 and floats at 4.
 */
const TOP = { default: { floating: 8, resting: 14 }, small: { floating: 4, resting: 10 } }

export function FloatingLabel({
  shouldFloat,
  size = 'default',
  startInputAddon,
  endInputAddon,
  left,
  disabled,
  ...props
}: FloatingLabelProps) {
  const theme = useTheme()
  const { typography, palette, spacing } = theme
  // The left padding has three cases: `addonRoom` + 1 with a start addon, `addonRoom` + 1 + `xs`
  // when only `left` is `true`, and `xs` alone otherwise.
  const isIndented = Boolean(startInputAddon) || left === true
  const { floating, resting } = TOP[size]
  // Both looks are built whatever `shouldFloat` says, since `MovingLabel` needs the floating one
  // for autofilled inputs even while the label is told to rest.
  const looks = {
    floating: { fontSize: typography.fontSizeSmall, transform: `translateY(${floating}px)` },
    resting: { fontSize: typography.fontSizeBase, transform: `translateY(${resting}px)` },
  }
  return (
    <MovingLabel
      {...typography.label}
      {...singleLineStyles}
      position="absolute"
      top={0}
      left={left === true ? 0 : left || 0}
      right={0}
      boxSizing="border-box"
      width="100%"
      // Padding, not a shift: as wide as its box, a moved label would stick out at the right.
      pl={`${(isIndented ? addonRoom(theme) + 1 : 0) + (startInputAddon ? 0 : spacing.xs)}px`}
      pr={`${endInputAddon ? addonRoom(theme) + spacing.xs : spacing.md}px`}
      textAlign="left"
      color={palette.text.secondary}
      opacity={disabled ? palette.action.disabledOpacity : 1}
      pointerEvents="none"
      transition={createTransition(['color', 'transform', 'font-size'], {
        duration: 'shorter',
        easing: 'easeOut',
      })}
      {...looks[shouldFloat ? 'floating' : 'resting']}
      $floating={looks.floating}
      {...props}
    />
  )
}

/**
 * `~` matches later siblings only, so the label has to precede the input. The added `:has` makes
 * the rule more specific than the plain class that carries the resting look.
 */
const MovingLabel = styled(Label)<{ $floating: Record<string, string> }>`
  /* Until the first click or key, a browser hides from the page what it has filled in. */
  &:has(~ input:is(:autofill, :-webkit-autofill)) {
    ${({ $floating }) => $floating}
  }
`
