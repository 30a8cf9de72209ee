import { type ChangeEvent, type SubmitEvent, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { PasswordInput } from '@/design/components/fields/PasswordInput'
import { Modal } from '@/design/foundation/modal/Modal'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { AuthOutcome, changePassword } from '@/unit/session/login'
import { findBrokenPasswordRule } from '@/unit/session/passwordRules'
import { canLogInWith } from '@/unit/wire/credentials'
import { removeChangeToken } from '@/unit/wire/tokens'
import { ButtonSpinner, FormColumn } from './formParts'

interface PasswordChangeDialogProps {
  user: string
  /** The one that has expired. */
  password: string
  onClose(isChanged: boolean): void
}

export function PasswordChangeDialog({ user, password, onClose }: PasswordChangeDialogProps) {
  const { t } = useTranslation()
  const { strongPassword, dispatch } = useAuth()
  const { url } = useXmlUrl()
  const formId = useId()
  const firstField = useRef<HTMLInputElement>(null)
  const [values, setValues] = useState({ newPassword: '', confirmPassword: '' })
  const [isBusy, setBusy] = useState(false)
  /** A message key, or the unit's own message. */
  const [problem, setProblem] = useState<string>()

  async function submit(event: SubmitEvent) {
    event.preventDefault()
    const brokenRule = canLogInWith(url, values.newPassword)
      ? findBrokenPasswordRule({ ...values, password }, strongPassword)
      : 't5345'
    setProblem(brokenRule)
    if (brokenRule) return

    setBusy(true)
    const outcome = await changePassword(dispatch, user, password, values.newPassword, url)
    setBusy(false)
    if (outcome === AuthOutcome.PASSWORD_CHANGED) onClose(true)
    else setProblem(outcome)
  }

  function cancel() {
    removeChangeToken()
    onClose(false)
  }

  const field = (name: keyof typeof values) => ({
    name,
    value: values[name],
    autoComplete: 'new-password',
    disabled: isBusy,
    onFocus: () => setProblem(undefined),
    onChange: (event: ChangeEvent<HTMLInputElement>) =>
      setValues({ ...values, [name]: event.target.value }),
  })

  return (
    <Modal
      isOpen
      testId="password-reset-modal"
      style={{ content: { width: 420, margin: 8 } }}
      onClose={cancel}
      onAfterOpen={() => firstField.current?.focus()}
      header={
        <Modal.Header
          testId="password-reset-modal-header"
          title={t('t3180')}
          description={t('t3171')}
        />
      }
      styles={{ actionsContainer: { pt: 0, pb: 3 } }}
      actionButtons={[
        {
          children: t('t45'),
          variant: 'secondary',
          testId: 'login-passwordReset-button',
          onClick: cancel,
        },
        {
          children: (
            <>
              {isBusy && <ButtonSpinner />}
              {t('t266')}
            </>
          ),
          variant: 'primary',
          type: 'submit',
          form: formId,
          id: 'modalSubmit',
          testId: 'login-modalSubmit-button',
          disabled: isBusy,
        },
      ]}
    >
      <FormColumn id={formId} testId="password-reset-form" onSubmit={submit}>
        <PasswordInput
          {...field('newPassword')}
          testId="loginForm-new-passwordInput"
          label={t('t3172')}
          elRef={firstField}
          error={problem ? {} : undefined}
        />
        <PasswordInput
          {...field('confirmPassword')}
          testId="loginForm-confirm-passwordInput"
          label={t('t3173')}
          error={problem ? { errorMessage: t(problem) } : undefined}
        />
      </FormColumn>
    </Modal>
  )
}
