/*
 * Offers to save the source controller's settings as a file. The step reads its page of the copy
 * table, takes the controller's number from it and hands that to the dialog, which does the
 * reading and saving.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { useModal } from '@/runtime/modals/useModal'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { readCopyPage } from '@/unit/copy-settings/copyTable'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import { toInteger } from '@/unit/menus/listItem'
import { useRefrigCopy } from '../RefrigCopyProvider'
import { StepPage, type StepProps } from '../StepPage'
import { useStepRead } from '../useStepRead'
import { SaveFileDialog } from './SaveFileDialog'

export function FilesStep({ table }: StepProps) {
  const { t } = useTranslation()
  const { exit } = useRefrigCopy()
  const page = useStepRead(() => readCopyPage(table, CopyWizardStep.FILES), { text: 't3403' })
  // The number is in the second item of the page. If it is no number, `bpidx` is NaN and the
  // button stays disabled, so the dialog is not opened with it.
  const bpidx = toInteger(page.data?.items[1]?.bnum)
  // `exit` ends the whole wizard from within the dialog, while the dialog's own `onClose` returns
  // to this step.
  const [openDialog] = useModal(SaveFileDialog, { table, bpidx, onExit: exit })

  return (
    <StepPage testId="file-flow-content" title="t653" subTitle="t3448" helpText="t3449">
      <PollDisplay poll={page} failedText={t('t3403')}>
        {() => (
          <Button
            variant="secondary"
            width={150}
            testId="unit-config-saveFile-button"
            disabled={Number.isNaN(bpidx)}
            onClick={openDialog}
          >
            {t('t266')}
          </Button>
        )}
      </PollDisplay>
    </StepPage>
  )
}
