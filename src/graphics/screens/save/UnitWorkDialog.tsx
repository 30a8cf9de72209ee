/*
 * Shows progress while work is going on, and afterwards either its finished state or an error with
 * the same `text`. The caller drives it through `state`; the dialog itself only blocks leaving and
 * keeps its button disabled until the work ends.
 */
import { useTranslation } from 'react-i18next'
import { WorkProgress } from '@/design/components/progress/WorkProgress'
import { Alert } from '@/design/foundation/feedback/Alert'
import { BusyDialog } from '@/runtime/modals/BusyDialog'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'

/** All texts are translated. */
export interface UnitWorkDialogProps {
  title: string
  description: string
  state: 'working' | 'done' | 'failed'
  text: string
  /**
   * Called by the button after a failure as well as after success.
   */
  onDone: () => void
  testId?: string
}

/** Shows the step of a work on the unit's files. Until that has ended, nothing leads away from it. */
export function UnitWorkDialog({ state, text, onDone, ...frame }: UnitWorkDialogProps) {
  const { t } = useTranslation()
  const isWorking = state === 'working'
  // Both `done` and `failed` give `false` here, so a failure does not keep the user on the page.
  useLeaveGuard(isWorking && 'hold')

  return (
    <BusyDialog
      {...frame}
      style={NARROW_DIALOG}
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

/**
 * Standing below the component is fine, as it is read at rendering, after the module has loaded.
 */
export const NARROW_DIALOG = { content: { width: 400 } }

const HEADER = {
  root: { padding: '16px' },
  header: { title: { fontSize: '16px', fontWeight: 'bold' }, description: { fontSize: '12px' } },
}
