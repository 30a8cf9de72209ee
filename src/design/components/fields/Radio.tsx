import type { ChangeEvent, ReactNode } from 'react'
import { Label, Span } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { type Palette, spacingPx } from '../../foundation/theme/theme'
import { createTransition } from '../../foundation/theme/transitions'
import { HiddenInput } from './HiddenInput'

export interface RadioProps {
  name?: string
  value: string
  label?: ReactNode
  isChecked?: boolean
  isDisabled?: boolean
  onChange?: (event: ChangeEvent<HTMLInputElement>) => void
  styles?: PartStyles<'root' | 'input'>
  testId?: string
}

const transition = createTransition('all', { duration: 'shorter' })

export function Radio(props: RadioProps) {
  const { isChecked = false, isDisabled = false, styles, testId = '' } = props
  const theme = useTheme()
  const { palette } = theme
  return (
    <Row
      testId={`radio-label-${testId}`}
      {...theme.typography.label}
      position="relative"
      display="flex"
      alignItems="center"
      width="100%"
      mr={spacingPx(theme).xs}
      color={palette.text[isDisabled ? 'disabled' : 'secondary']}
      cursor={isDisabled ? 'not-allowed' : 'pointer'}
      transition={transition}
      {...styles?.root}
    >
      {/* Hidden from screen readers, which would else meet each choice twice. */}
      <Span
        role="radio"
        aria-hidden
        testId={`radio-label-circle-${testId}`}
        flex="none"
        boxSizing="border-box"
        size={16}
        mr="8px"
        border={`${isChecked ? 4 : 1}px solid`}
        borderRadius="50%"
        transition={transition}
        {...circleColors(palette, isChecked, isDisabled)}
      />
      {props.label}
      <HiddenInput
        type="radio"
        testId={`radio-input-${testId}`}
        name={props.name}
        value={props.value}
        checked={isChecked}
        disabled={isDisabled}
        onChange={(event) => props.onChange?.(event)}
        {...styles?.input}
      />
    </Row>
  )
}

function circleColors(
  { action, primary, text, common }: Palette,
  isChecked: boolean,
  isDisabled: boolean,
) {
  if (!isDisabled)
    return { borderColor: isChecked ? primary.main : text.secondary, bg: common.white }
  return {
    borderColor: action.disabledBackground,
    bg: isChecked ? action.disabled : action.disabledBackground,
  }
}

const Row = styled(Label)`
  &:last-child {
    margin-right: 0;
  }
  &:has(:enabled):hover {
    filter: brightness(95%);
  }
  &:has(:enabled):active {
    filter: brightness(90%);
  }
  &:has(:focus-visible) {
    color: ${({ theme }) => theme.palette.text.primary};
    & > [role='radio'] {
      outline: 3px solid ${({ theme }) => theme.palette.action.activeBorder};
    }
  }
`
