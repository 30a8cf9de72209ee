/*
 * Puts two questions about an upload to the user: one names a file, the other comes with its own
 * button texts for after the transfer. Both go through LoginUnitQuestion, which shows the unit
 * concerned above the text and passes onOk on as the dialog's onConfirm.
 */
import { useTranslation } from 'react-i18next'
import { Div, P } from '@/design/foundation/styling/primitives'
import { QuestionDialog, type QuestionDialogProps } from '@/runtime/modals/QuestionDialog'
import { useUnit } from '@/runtime/site/UnitProvider'
import { getUnitLabelText } from '@/unit/site/unitRecord'

interface QuestionProps {
  isOpen: boolean
  onOk: () => void
  onClose: () => void
}

interface QuestionTexts extends Pick<QuestionDialogProps, 'title' | 'no' | 'yes'> {
  text: string
}

/** `fileName` has its extension. */
export function UploadExistingEdfModal({
  fileName,
  ...props
}: QuestionProps & { fileName?: string }) {
  const { t } = useTranslation()
  return (
    <LoginUnitQuestion
      {...props}
      title={t('t3283', { what: 'EDF' })}
      text={t('t3282', { file: fileName })}
    />
  )
}

export function UploadResetUnitModal(props: QuestionProps) {
  const { t } = useTranslation()
  return (
    <LoginUnitQuestion
      {...props}
      title="EDF is uploaded"
      text={t('t3279')}
      no={{ children: t('t3281') }}
      yes={{ children: t('t3280') }}
    />
  )
}

function LoginUnitQuestion({ onOk, text, ...question }: QuestionProps & QuestionTexts) {
  // The first unit of the list. When the list is empty this is undefined, and the question appears
  // without the bold line.
  const [loginUnit] = useUnit().units
  return (
    <QuestionDialog {...question} onConfirm={onOk}>
      {loginUnit && <Div fontWeight="bold">{getUnitLabelText(loginUnit)}</Div>}
      <P m={0}>{text}</P>
    </QuestionDialog>
  )
}
