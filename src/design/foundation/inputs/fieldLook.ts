import type { ReactNode } from 'react'
import type { StyleProps, StyleValue } from '../styling/styleProps'
import { darken } from '../theme/colors'
import { spacingPx, type Theme } from '../theme/theme'
import { createTransition } from '../theme/transitions'

export type FieldSize = 'default' | 'small'

export interface FieldError {
  errorMessage?: ReactNode
}

/** What stands in a field's box beside its text. */
export interface FieldLayout {
  size?: FieldSize
  label?: ReactNode
  startInputAddon?: ReactNode
  endInputAddon?: ReactNode
}

export const ADDON_SIZE = 24

/** One line, cut short when too long: a select's chosen value, a read-only field's text. */
export const singleLineStyles = {
  overflow: 'hidden',
  textOverflow: 'ellipsis',
  whiteSpace: 'nowrap',
} satisfies StyleProps

/** What the boxes of text fields and selects have in common. */
export function fieldBoxStyles({ typography, shape }: Theme, disabled?: boolean) {
  return {
    boxSizing: 'border-box',
    width: '100%',
    fontFamily: typography.fontFamily,
    fontWeight: typography.fontWeightBold,
    // Phones zoom in on a focused field whose text is smaller than 16 px.
    fontSize: [16, 16, 14].map(typography.pxToRem),
    borderRadius: shape.borderRadius,
    outline: 'none',
    cursor: disabled ? 'not-allowed' : 'auto',
    transition: createTransition(['border-color', 'box-shadow'], { duration: 'shorter' }),
  } satisfies StyleProps
}

export function fieldHeight({ shape }: Theme, size?: FieldSize) {
  return size === 'small' ? shape.inputHeightSmall : shape.inputHeight
}

export function addonRoom({ spacing }: Theme) {
  return spacing.xs + ADDON_SIZE + spacing.xs
}

export function verticalPadding(theme: Theme, { size, label }: FieldLayout) {
  const { xxs, xs, xlg } = spacingPx(theme)
  if (!label) return { pt: xs, pb: xs }
  return size === 'small' ? { pt: `${theme.spacing.lg - 2}px`, pb: xxs } : { pt: xlg, pb: xs }
}

/** The border colour that holds whatever the pointer and the focus do, if there is one. */
export function fixedBorderColor(
  { palette }: Theme,
  field: { disabled?: boolean; borderColor?: StyleValue; error?: unknown },
) {
  if (field.disabled) return darken(palette.action.disabledBackground, 0.1)
  if (field.borderColor && field.borderColor !== palette.grey[60]) return field.borderColor
  return field.error ? palette.error.main : undefined
}
