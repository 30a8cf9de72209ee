/*
 * Shows a row's value either as bold text or as a button that looks like an input field. The
 * button does not edit anything itself: its caller passes the handlers that open an editor. Both
 * repeat the value as their title.
 */
import type { ComponentProps } from 'react'
import { fieldBoxStyles, singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { focusRing } from '@/design/foundation/keyboard/focusRing'
import { ButtonElement, Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { spacingPx } from '@/design/foundation/theme/theme'
import { CONTROL_HEIGHT } from './rowLayout'

/** A value that cannot be edited. It is set in line with those that can. */
export function ValueText({ value }: { value?: string }) {
  return <Text title={value}>{value}</Text>
}

/**
 * The extra pixel matches the border of the box below: with a spacing of 8, either text starts 9
 * pixels in.
 */
const Text = styled(Div)`
  min-width: 0;
  padding: 0 ${({ theme }) => theme.spacing.xs + 1}px;
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
  white-space: pre-wrap;
  overflow-wrap: anywhere;
`

/**
 * Here the value is the text to show, not the button's form value, so the native prop is taken
 * out.
 */
type ValueBoxProps = Omit<ComponentProps<typeof ButtonElement>, 'value'> & { value?: string }

/** A value that looks like a field, and leads to its editor. */
export function ConfigurationValueBox({ value, ...props }: ValueBoxProps) {
  return (
    <Box type="button" title={value} {...props}>
      {value}
    </Box>
  )
}

const Box = styled(ButtonElement).attrs(({ theme }) => ({
  ...fieldBoxStyles(theme),
  ...singleLineStyles,
  display: 'block',
  height: CONTROL_HEIGHT,
  p: `0 ${spacingPx(theme).xs}`,
  fontSize: theme.typography.fontSizeBase,
  textAlign: 'left',
  color: theme.palette.text.primary,
  bg: theme.palette.common.white,
  border: `1px solid ${theme.palette.grey[60]}`,
  cursor: 'pointer',
}))`
  &:hover {
    border-color: ${({ theme }) => theme.palette.grey[100]};
  }
  &:focus-visible {
    ${focusRing(-1)}
  }
`
