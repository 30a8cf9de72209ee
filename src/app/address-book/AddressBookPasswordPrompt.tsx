import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { PasswordInput } from '@/design/components/fields/PasswordInput'
import { Modal } from '@/design/foundation/modal/Modal'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { SMALL_DIALOG } from './dialogLook'

interface AddressBookPasswordPromptProps extends ModalProps {
  promptMessage: string
  promptButtonLabel: string
  /** It is for this function to close the prompt. */
  onResolve: (password: string) => void
}

const FIELD_NAME = 'address-book-password'

/** A whole sentence: too long for the size of a title. */
const QUESTION_STYLES = {
  root: { padding: '12px 16px', textAlign: 'left' },
  header: { title: { fontSize: '1.125rem' } },
} as const

export function AddressBookPasswordPrompt({
  promptMessage,
  promptButtonLabel,
  onResolve,
  ...modal
}: AddressBookPasswordPromptProps) {
  const { t } = useTranslation()
  const formId = useId()
  const [password, setPassword] = useState('')

  return (
    <Modal
      {...modal}
      {...SMALL_DIALOG}
      testId="password-prompt-modal"
      // High enough to clear a phone's keyboard, low enough to clear a notice.
      style={{ content: { ...SMALL_DIALOG.style.content, alignSelf: 'start', marginTop: '21vh' } }}
      header={
        <Modal.Header title={t(promptMessage)} showCloseButton={false} styles={QUESTION_STYLES} />
      }
      actionButtons={[
        {
          children: t('t45'),
          variant: 'secondary',
          testId: 'passwordPrompt-cancel-button',
          onClick: modal.onClose,
        },
        {
          children: t(promptButtonLabel),
          variant: 'primary',
          testId: 'passwordPrompt-save-button',
          type: 'submit',
          form: formId,
          disabled: !password,
        },
      ]}
    >
      <form
        id={formId}
        data-testid="address-book-password-form"
        onSubmit={(event) => {
          event.preventDefault()
          onResolve(password)
        }}
      >
        <PasswordInput
          id={FIELD_NAME}
          name={FIELD_NAME}
          // Or Firefox would fill in the login that it remembers for this page.
          autoComplete="new-password"
          testId="address-book-passwordInput"
          label={`${t('t72')} ${t('t3513')}`}
          autoFocus
          value={password}
          onChange={(event) => setPassword(event.target.value)}
        />
      </form>
    </Modal>
  )
}
