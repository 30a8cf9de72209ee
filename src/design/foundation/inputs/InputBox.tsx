import type { ComponentProps } from 'react'
import { Input } from '../styling/primitives'
import { styled } from '../styling/styled'
import { useTheme } from '../theme/ThemeProvider'
import {
  addonRoom,
  type FieldLayout,
  fieldBoxStyles,
  fieldHeight,
  fixedBorderColor,
  verticalPadding,
} from './fieldLook'

export type InputBoxProps = Omit<ComponentProps<typeof Input>, 'size'> &
  FieldLayout & { error?: unknown }

const FOCUS_SHADOW =
  '0 0 4px -1px rgba(0,0,0,0.12), 0 0 4px 0 rgba(0,0,0,0.08), 0 1px 10px 0 rgba(0,0,0,0.06)'

export function InputBox({
  size,
  label,
  startInputAddon,
  endInputAddon,
  error,
  borderColor,
  ...props
}: InputBoxProps) {
  const theme = useTheme()
  const { palette, spacing } = theme
  const { disabled, readOnly, boxShadow } = props
  const fixedColor = fixedBorderColor(theme, { disabled, borderColor, error })
  const sidePadding = (addon: unknown) => `${addon ? addonRoom(theme) : spacing.xs}px`
  return (
    <Box
      {...fieldBoxStyles(theme, disabled)}
      {...verticalPadding(theme, { size, label })}
      display="block"
      height={fieldHeight(theme, size)}
      pl={sidePadding(startInputAddon)}
      pr={sidePadding(endInputAddon)}
      color={error ? palette.error.main : palette.text.primary}
      bg={disabled ? palette.action.disabledBackground : palette.common.white}
      border="1px solid"
      borderColor={fixedColor ?? palette.grey[60]}
      // The label's target is not enough: a glyph or another field may have the same id ("user").
      aria-label={typeof label === 'string' ? label : undefined}
      aria-invalid={error ? true : undefined}
      $highlightsBorder={!fixedColor}
      $liftsOnFocus={!readOnly && !boxShadow}
      {...props}
    />
  )
}

const Box = styled(Input)<{ $highlightsBorder: boolean; $liftsOnFocus: boolean }>`
  &:hover,
  &:focus {
    ${({ $highlightsBorder, theme }) => $highlightsBorder && `border-color: ${theme.palette.grey[100]};`}
  }
  &:focus {
    ${({ $liftsOnFocus }) => $liftsOnFocus && `box-shadow: ${FOCUS_SHADOW};`}
  }
`
