import { useTranslation } from 'react-i18next'
import { AnimatedCheckIcon } from '@/design/components/progress/AnimatedIcons'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { Div } from '@/design/foundation/styling/primitives'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import type { CopyProgressRow } from '@/unit/copy-settings/targets'
import { FailureAlert } from '../FailureAlert'
import { useButtonLocks } from '../RefrigCopyProvider'
import { StepPage, type StepProps } from '../StepPage'
import { type StepColumn, StepTable, toStepTableIds } from '../tables/StepTable'
import { DEVICE_COLUMNS } from './deviceColumns'
import { useCopyProgress } from './useCopyProgress'

const TEST_IDS = toStepTableIds('copy-flow-table')

export function CopyStep({ table }: StepProps) {
  const { t } = useTranslation()
  const copy = useCopyProgress(table)
  const { isCopyFinished, isFollowing, startOutcome } = copy
  useButtonLocks({ isBackLocked: copy.isUnderWay, isNextLocked: !isCopyFinished })

  const spinner = (testId: string) =>
    isFollowing && (
      <Div testId={testId}>
        <Spinner size={SpinnerSize.xSmall} />
      </Div>
    )
  const columns: StepColumn<CopyProgressRow>[] = [
    ...DEVICE_COLUMNS,
    {
      // How long the copy took: other languages have another word for the time of day.
      title: (
        <Div textTransform="none" title={t('t5000')} style={singleLineStyles}>
          {t('t5000')}
        </Div>
      ),
      width: [80, 160],
      draw: ({ isCopying, time }) =>
        isCopying ? (
          spinner('copy-flow-time-spinner-div')
        ) : (
          <Div testId="copy-flow-time-value-div">{time}</Div>
        ),
    },
    {
      title: 't42',
      draw({ isCopying, time, status }) {
        if (isCopying) return spinner('copy-flow-status-spinner-div')
        if (!time) return <Div testId="copy-flow-status-value-div">{status || t('t5231')}</Div>
        return (
          <Div testId="copy-flow-status-value-div" role="img" aria-label={t('t4817')} size={32}>
            <AnimatedCheckIcon show />
          </Div>
        )
      },
    },
  ]

  function drawFailure() {
    if (copy.isTaken) return <FailureAlert text="t5230" />
    if (isFollowing || isCopyFinished) return null
    if (copy.hasLostTrack) return <FailureAlert text="t3419" onRetry={copy.checkAgain} />
    if (startOutcome === 'refused') return <FailureAlert text="t4814" />
    return startOutcome === 'unanswered' && <FailureAlert text="t4815" onRetry={copy.checkAgain} />
  }

  return (
    <StepPage
      testId="copy-flow-page-div"
      warning="t3420"
      title="t3421"
      subTitle="t3422"
      helpText="t3423"
    >
      {drawFailure()}
      <StepTable
        testIds={TEST_IDS}
        poll={copy.poll}
        columns={columns}
        emptyText="t3424"
        failedText="t3418"
      />
    </StepPage>
  )
}
