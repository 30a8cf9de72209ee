/*
 * Puts the last failure of a login into words: either the units could not be loaded or the login
 * itself was turned down. It reads both errors from their providers and shows nothing while there
 * is none.
 */
import { useTranslation } from 'react-i18next'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { AuthOutcome } from '@/unit/session/login'
import { isXmlError, translateXmlErrorCode } from '@/unit/wire/xmlError'
import { OutcomeAlert } from './formParts'
import { TARGET_LEVEL_NAME } from './useLogin'

/** Says why the last login failed. An expired password has its own dialog. */
export function LoginErrorAlert() {
  const { t } = useTranslation()
  const { loginError } = useAuth()
  const { loadError } = useUnit()

  function describe() {
    // A load error goes first and hides a login error. If it is not an XML error it has no text of
    // its own to show, so the general message for an unreachable unit stands in.
    if (loadError) {
      const reason = isXmlError(loadError)
        ? loadError.displayError(translateXmlErrorCode(t))
        : t(AuthOutcome.UNREACHABLE)
      return `${t('t4014')} ${reason}`
    }
    if (!loginError || loginError === AuthOutcome.PASSWORD_EXPIRED) return undefined
    return t(loginError, { targetLevel: TARGET_LEVEL_NAME })
  }

  const message = describe()
  return message && <OutcomeAlert type="error" testId="loginError" message={message} />
}
