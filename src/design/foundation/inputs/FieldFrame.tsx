/*
 * The frame lays out what surrounds an input: a floating label, the two addons and an error line,
 * inside a container that also switches off the look of a box for read-only fields. It holds no
 * state. The field component decides whether the label floats and passes its input as `children`,
 * while `inputId` ties the label to that input.
 */
import type { ReactNode } from 'react'
import { css } from 'styled-components'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles, StyleProps } from '../styling/styleProps'
import { titleCutParts } from '../text/titleCutText'
import { FloatingLabel } from './FloatingLabel'
import type { FieldError, FieldLayout } from './fieldLook'

export interface FieldProps extends FieldLayout {
  readOnly?: boolean
  error?: FieldError
  styles?: PartStyles<'root'> & { [Part in 'label' | 'input']?: FieldPartStyles }
}

/** In a field `size` names its height, so it is no style property there. */
export type FieldPartStyles = Omit<StyleProps, 'size'>

interface FieldFrameProps extends FieldProps {
  inputId: string
  shouldFloat: boolean
  disabled?: boolean
  children: ReactNode
}

/** The label, the addons and the error line around an `InputBox`. */
export function FieldFrame(props: FieldFrameProps) {
  const { label, startInputAddon, endInputAddon, error, styles } = props
  // Label and input must stay siblings in this order: the label's rule for autofilled text looks
  // for an input that comes after it.
  return (
    <ReadOnlyContainer readOnly={props.readOnly} onMouseOver={titleCutParts} {...styles?.root}>
      {label && (
        <FloatingLabel
          htmlFor={props.inputId}
          shouldFloat={props.shouldFloat}
          size={props.size}
          disabled={props.disabled}
          startInputAddon={startInputAddon}
          endInputAddon={endInputAddon}
          {...styles?.label}
        >
          {label}
        </FloatingLabel>
      )}
      {startInputAddon}
      {props.children}
      {error && <FormErrorText>{error.errorMessage}</FormErrorText>}
      {endInputAddon}
    </ReadOnlyContainer>
  )
}

/**
 * With pointer events off, the mouse meets the container instead of the input or its label. The
 * keyboard can still reach the input. `input:focus` is listed so that focus does not bring the
 * border or shadow back.
 */
const flattened = css`
  input,
  input:focus {
    border: none;
    background: transparent;
    box-shadow: none;
    cursor: inherit;
  }
  input,
  label {
    pointer-events: none;
  }
`

/**
 * The rules hang on the container, so they reach an input or label at whatever depth the children
 * put it.
 */
export const ReadOnlyContainer = styled(Div).attrs<{ readOnly?: boolean }>(() => ({
  position: 'relative',
}))`
  ${({ readOnly }) => readOnly && flattened}
`

export const FormErrorText = styled(Div).attrs(({ theme }) => ({
  role: 'alert',
  color: theme.palette.error.main,
  fontFamily: theme.typography.fontFamily,
  fontSize: theme.typography.fontSizeBase,
}))``
