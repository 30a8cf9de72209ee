import { useTranslation } from 'react-i18next'
import { CircularProgressCheck } from '@/design/components/progress/CircularProgressCheck'
import { ProgressBar } from '@/design/components/progress/ProgressBar'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div, P } from '@/design/foundation/styling/primitives'
import { Heading5 } from '@/design/foundation/text/Headings'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { UpdateType } from '@/unit/updates/updateTypes'
import { useSoftwareUpdate } from '../state/SoftwareUpdateProvider'
import { choosesEdfFiles } from '../state/steps'
import { useStepButtons } from '../state/useStepButtons'
import { useLatestSoftwareFile } from '../versions/latestFiles'

/** Fetches the newest package of the wizard's kind from its server. */
export function LatestSoftwareDownloadStep() {
  const { t } = useTranslation()
  const theme = useTheme()
  const { xs, md } = spacingPx(theme)
  const { updateType, nextStep, setStep, reset } = useSoftwareUpdate()
  const { fileName, version, progress, value, error } = useLatestSoftwareFile()
  const hasFileChoice = choosesEdfFiles(updateType)

  const goOn = { variant: 'primary', disabled: !value, onClick: () => setStep(nextStep) } as const
  useStepButtons(
    hasFileChoice
      ? [
          { children: t('t45'), variant: 'secondary', onClick: reset },
          { ...goOn, children: t('t118') },
        ]
      : [{ ...goOn, children: t('t2263') }],
  )

  if (value) {
    return (
      <>
        <Div role="status" my="auto" py={md} textAlign="center">
          <CircularProgressCheck isDone />
          <P mt={md} mb={xs} fontWeight={theme.typography.fontWeightBold} wordWrap="break-word">
            {t('t3066', { fileName: version })}
          </P>
          <P m={0}>{t(hasFileChoice ? 't3019' : 't3067')}</P>
        </Div>
        <Alert type="warning" message={t('t3040')} styles={{ root: { flex: 'none', mb: 0 } }} />
      </>
    )
  }

  const isEd3 = updateType === UpdateType.ED3
  return (
    <Div my="auto" role={error ? 'alert' : undefined}>
      <Heading5
        testId={`softwareUpdate${isEd3 ? 'EDFDownload' : 'DownloadFile'}-header`}
        mb={md}
        textAlign="center"
      >
        {t('t3025')}
      </Heading5>
      <ProgressBar
        progress={error ? 100 : progress}
        failure={Boolean(error)}
        text={error ? t('t3020') : t('t3018', { fileName: fileName ?? '' })}
        styles={{ text: { mt: xs, textAlign: 'center', wordWrap: 'break-word' } }}
      />
    </Div>
  )
}
