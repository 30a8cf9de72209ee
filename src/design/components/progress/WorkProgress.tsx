import { Spinner } from '../../foundation/feedback/Spinner'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { Div } from '../../foundation/styling/primitives'
import { SpinnerSize } from '../../foundation/theme/spinnerSize'
import { useTheme } from '../../foundation/theme/ThemeProvider'

interface WorkProgressProps {
  isWorking?: boolean
  hasFailed?: boolean
  text: string
  testId?: string
}

/** The body of a dialog that waits for a work: its sign, and what it does or how it has ended. */
export function WorkProgress({ isWorking, hasFailed, text, testId }: WorkProgressProps) {
  const { palette } = useTheme()
  return (
    <Div role="status" testId={testId} {...CENTRED_COLUMN}>
      {isWorking ? (
        <Spinner size={SpinnerSize.small} />
      ) : (
        <Icon
          glyph={hasFailed ? ICON.ERROR_CIRCLE : ICON.CHECK_CIRCLE}
          size={64}
          color={palette[hasFailed ? 'error' : 'success'].main}
        />
      )}
      <Div mt="10px">{text}</Div>
    </Div>
  )
}

// One height for all steps, so that the button keeps its place.
const CENTRED_COLUMN = {
  display: 'flex',
  flexDirection: 'column',
  flex: 1,
  alignItems: 'center',
  justifyContent: 'center',
  textAlign: 'center',
  minHeight: 110,
} as const
