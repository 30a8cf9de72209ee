import { useTranslation } from 'react-i18next'
import { DelayedSpinner } from '@/design/components/page-state/DelayedSpinner'
import { AnimatedCheckIcon, AnimatedCrossIcon } from '@/design/components/progress/AnimatedIcons'
import { Div } from '@/design/foundation/styling/primitives'
import { MARK_SIZE } from './rowLayout'
import type { WriteStatus } from './useWriteStatus'

const MARKS = {
  writing: { label: 't4221', testId: 'configuration-writing', icon: <DelayedSpinner /> },
  succeeded: { label: 't4222', testId: 'configuration-sucess', icon: <AnimatedCheckIcon show /> },
  failed: { label: 't4223', testId: 'configuration-failure', icon: <AnimatedCrossIcon show /> },
}

/**
 * The spinner, tick or cross at the end of a row, which a screen reader tells as well. Draw it while it is
 * idle, too: some readers miss a mark that comes together with the element around it.
 */
export function StatusMark({ status }: { status: WriteStatus }) {
  return <div role="status">{status !== 'idle' && <Mark key={status} {...MARKS[status]} />}</div>
}

function Mark({ label, testId, icon }: (typeof MARKS)[keyof typeof MARKS]) {
  const { t } = useTranslation()
  return (
    <Div
      role="img"
      aria-label={t(label)}
      testId={testId}
      position="relative"
      display="flex"
      alignItems="center"
      justifyContent="center"
      size={MARK_SIZE}
      lineHeight={0}
    >
      {icon}
    </Div>
  )
}
