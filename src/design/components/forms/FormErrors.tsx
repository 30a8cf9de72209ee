/*
 * Draws form errors in two ways that share one styled line: a message handed in with a flag, or
 * the error that the form library keeps for a named field. The line has the alert role, so screen
 * readers announce it when it appears.
 */
import { type FieldErrors, get, useFormContext } from 'react-hook-form'
import { GridContainer, Row } from '../../foundation/layout/Grid'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { spacingPx } from '../../foundation/theme/theme'

/**
 * Each line break starts a new row, so "One\nTwo" gives two. With the flag set and no message, one
 * empty row is drawn.
 */
export function FormErrorMessage({ error, message = '' }: { error?: boolean; message?: string }) {
  if (!error) return null
  return (
    <ErrorLine>
      <GridContainer testId="form-errorMessage-container">
        {message.split(/\r?\n/).map((line, index) => (
          <Row key={index}>{line}</Row>
        ))}
      </GridContainer>
    </ErrorLine>
  )
}

/** Without `errors`, those of the form around it. */
export function FormFieldError({ name, errors }: { name: string; errors?: FieldErrors }) {
  const form = useFormContext()
  // `get` follows a path, so a nested name such as "address.city" finds its error too.
  const error: { message?: string } | undefined = get(errors ?? form?.formState.errors, name)
  return error ? <ErrorLine>{error.message}</ErrorLine> : null
}

const ErrorLine = styled(Div).attrs(({ theme }) => ({
  role: 'alert',
  display: 'flex',
  alignItems: 'center',
  mt: spacingPx(theme).xxs,
  fontSize: theme.typography.pxToRem(10),
  letterSpacing: theme.typography.label.letterSpacing,
  lineHeight: 1,
  color: theme.palette.error.main,
}))``
