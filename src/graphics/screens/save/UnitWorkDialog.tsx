import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { BusyDialog } from '@/runtime/modals/BusyDialog'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'

/** All texts are translated. */
export interface UnitWorkDialogProps {
  title: string
  description: string
  state: 'working' | 'done' | 'failed'
  text: string
  onDone: () => void
  testId?: string
}

/** Shows the step of a work on the unit's files. Until that has ended, nothing leads away from it. */
export function UnitWorkDialog({ state, text, onDone, ...frame }: UnitWorkDialogProps) {
  const { t } = useTranslation()
  const isWorking = state === 'working'
  useLeaveGuard(isWorking && 'hold')

  return (
    <BusyDialog
      {...frame}
      style={useNarrowDialog()}
      headerStyles={HEADER}
      actionButtons={[
        {
          children: t('t108'),
          variant: 'primary',
          disabled: isWorking,
          keepsFocus: true,
          onClick: onDone,
        },
      ]}
    >
      {state === 'failed' ? (
        <Alert type="error" message={text} styles={{ root: { mb: 0 } }} />
      ) : (
        <WorkProgress {...{ isWorking, text }} />
      )}
    </BusyDialog>
  )
}

export function WorkProgress({ isWorking, text }: { isWorking: boolean; text: string }) {
  const { palette } = useTheme()
  return (
    <Div role="status" {...CENTRED_COLUMN}>
      {isWorking ? (
        <Spinner size={SpinnerSize.small} />
      ) : (
        <Icon glyph={ICON.CHECK_CIRCLE} size={64} color={palette.success.main} />
      )}
      <Div mt="10px">{text}</Div>
    </Div>
  )
}

export function useNarrowDialog() {
  return useIsExtraSmall() ? undefined : { content: { width: 400 } }
}

const HEADER = {
  root: { padding: '16px' },
  header: { title: { fontSize: '16px', fontWeight: 'bold' }, description: { fontSize: '12px' } },
}

// One height for all steps, so that the button keeps its place.
const CENTRED_COLUMN = {
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  justifyContent: 'center',
  textAlign: 'center',
  minHeight: 110,
} as const
