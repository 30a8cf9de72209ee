import { Alert } from '@/design/foundation/feedback/Alert'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { Div, Form } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'

/** A form whose children stand one below the other. A closed alert leaves no gap. */
export const FormColumn = styled(Form)`
  display: flex;
  flex-direction: column;
  gap: ${({ theme }) => theme.spacing.md}px;
  & > :empty {
    display: none;
  }
`

interface OutcomeAlertProps {
  type: 'error' | 'success'
  message: string
  testId: string
}

export function OutcomeAlert({ type, message, testId }: OutcomeAlertProps) {
  return (
    <Div testId={testId}>
      <Alert
        {...{ type, message }}
        testId={`${type}-Alert`}
        closable
        styles={{ root: { mb: 0 } }}
      />
    </Div>
  )
}

/** Stands before the text of a busy button. */
export function ButtonSpinner() {
  const { palette } = useTheme()
  return (
    <Spinner
      size={SpinnerSize.small}
      color={palette.primary.main}
      styles={{ root: { mr: 2 }, circle: { width: 18, height: 18 } }}
    />
  )
}
