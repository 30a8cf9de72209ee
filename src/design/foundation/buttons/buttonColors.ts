/*
 * Turns a variant and the palette into the colours of a button's states. Filled variants derive
 * their shades from one fill colour, while the others colour the text and leave the background
 * empty at rest.
 */
import { darken, lighten } from '../theme/colors'
import type { Palette } from '../theme/theme'

export type ButtonVariant =
  'default' | 'strong' | 'primary' | 'secondary' | 'tertiary' | 'tertiary-outlined'

/** Usable both as style properties and as a style rule. */
type Colors = { color?: string; backgroundColor?: string; border?: string }

/** Each state names only what differs from `rest`. */
interface StateColors {
  rest?: Colors
  disabled?: Colors
  hover?: Colors
  pressed?: Colors
  focusRing: string
}

export function buttonColors(variant: ButtonVariant, palette: Palette): StateColors {
  const { text, brand, primary, secondary, action, common, tonalOffset } = palette
  const faint = lighten(text.primary, 0.75)
  const plain = {
    rest: { color: text.secondary },
    disabled: { color: faint },
    focusRing: text.secondary,
  }
  // A fill of rgb(226, 0, 15) with an offset of 0.2 gives rgb(181, 0, 12) under the pointer and
  // rgb(248, 191, 195) when disabled. The pressed fill is passed in because it follows no common
  // rule: `primary` gets lighter, the other two darker.
  const filled = (fill: string, pressedFill: string) => ({
    rest: { color: common.white, backgroundColor: fill },
    disabled: { backgroundColor: lighten(fill, 0.75) },
    hover: { backgroundColor: darken(fill, tonalOffset) },
    pressed: { backgroundColor: pressedFill },
    focusRing: darken(fill, tonalOffset),
  })

  switch (variant) {
    case 'default':
      return {
        ...plain,
        hover: { color: text.primary },
        pressed: { color: lighten(text.primary, tonalOffset) },
      }
    case 'strong':
      return filled(brand.light, darken(brand.light, tonalOffset + 0.1))
    case 'primary':
      return filled(primary.main, lighten(primary.main, 0.05))
    case 'secondary':
      return filled(secondary.main, darken(secondary.main, 0.3))
    case 'tertiary':
      return {
        ...plain,
        hover: { color: text.primary, backgroundColor: action.hover },
        pressed: { backgroundColor: darken(action.hover, 0.05) },
      }
    // The disabled border repeats its width, since the shorthand replaces the whole border and
    // another width would shift the text.
    case 'tertiary-outlined':
      return {
        rest: { color: text.primary, border: `2px solid ${text.primary}` },
        disabled: { color: faint, border: `2px solid ${faint}` },
        hover: { backgroundColor: darken(action.hover, 0.05) },
        pressed: { backgroundColor: darken(action.hover, 0.1) },
        focusRing: text.secondary,
      }
    // Reached only by a value outside the type, say through a cast. Such a button gets no colours
    // but keeps its focus ring.
    default:
      return { focusRing: text.secondary }
  }
}
