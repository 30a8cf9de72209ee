import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div, P } from '@/design/foundation/styling/primitives'
import { useUnit } from '@/runtime/site/UnitProvider'
import { getUnitLabelText } from '@/unit/site/unitRecord'

interface QuestionProps {
  isOpen: boolean
  onOk: () => void
  onClose: () => void
}

/** `fileName` has its extension. */
export function UploadExistingEdfModal({
  fileName,
  ...props
}: QuestionProps & { fileName?: string }) {
  const { t } = useTranslation()
  return (
    <Question
      {...props}
      title={t('t3283', { what: 'EDF' })}
      text={t('t3282', { file: fileName })}
      no={t('t45')}
      yes={t('t44')}
    />
  )
}

export function UploadResetUnitModal(props: QuestionProps) {
  const { t } = useTranslation()
  return (
    <Question
      {...props}
      title="EDF is uploaded"
      text={t('t3279')}
      no={t('t3281')}
      yes={t('t3280')}
    />
  )
}

function Question(props: QuestionProps & Record<'title' | 'text' | 'no' | 'yes', string>) {
  const { isOpen, onOk, onClose, title, text, no, yes } = props
  const [loginUnit] = useUnit().units
  return (
    <Modal
      {...{ isOpen, onClose }}
      style={{ content: { margin: 16 } }}
      header={<Modal.Header title={title} />}
      actionButtons={[
        { variant: 'secondary', children: no, onClick: onClose },
        { variant: 'primary', children: yes, onClick: onOk },
      ]}
    >
      {loginUnit && <Div fontWeight="bold">{getUnitLabelText(loginUnit)}</Div>}
      <P m={0}>{text}</P>
    </Modal>
  )
}
