/*
 * Collects address, user name and password, starts the login and shows how it fares. The login's
 * result does not come back from the call: failures arrive as loginError or loadError from the
 * providers, and the form derives its busy state, its alerts and the password dialog from them.
 * Values can also come from a handed-over cookie or from prefilledData, whose effect runs later
 * and so wins. Errors must be cleared before a new attempt, or its failure would go unnoticed.
 */
import {
  type SubmitEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { PasswordInput } from '@/design/components/fields/PasswordInput'
import { Button } from '@/design/foundation/buttons/Button'
import { TextInput } from '@/design/foundation/inputs/TextInput'
import { Div } from '@/design/foundation/styling/primitives'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { LazyDialog } from '@/runtime/routing/LazyPart'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { useApp } from '@/runtime/session/AppStateProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { eulaUrl } from '@/runtime/settings/addresses'
import { isDesktopPackage, isEmbedded } from '@/runtime/settings/settings'
import { useUnit } from '@/runtime/site/UnitProvider'
import { takeCredentialsCookie } from '@/unit/address-book/handOver'
import { toUnitAddress } from '@/unit/session/address'
import { AuthOutcome } from '@/unit/session/login'
import { AddressSelect } from './AddressSelect'
import { ConnectionWarning } from './ConnectionWarning'
import { ButtonSpinner, FormColumn, OutcomeAlert } from './formParts'
import { LoginErrorAlert } from './LoginErrorAlert'
import { findLoginErrorKind, LoginErrorKind } from './loginErrorKind'
import { ProtocolToggle } from './ProtocolToggle'
import { wasSchemeRefused } from './pageScheme'
import { useLogin } from './useLogin'

export interface PrefillRecord {
  ipAddress: string
  user?: string
  /** With a password the form logs in by itself. */
  password?: string
}

interface LoginFormProps {
  prefilledData?: PrefillRecord
  isAuthenticating: boolean
  setIsAuthenticating(isAuthenticating: boolean): void
}

/**
 * Loaded when an expired password first calls for it. The import is unwrapped because the dialog
 * is a named export.
 */
const PasswordChangeDialog = lazyComponent(
  async () => (await import('./PasswordChangeDialog')).PasswordChangeDialog,
)

export function LoginForm({
  prefilledData,
  isAuthenticating,
  setIsAuthenticating,
}: LoginFormProps) {
  const { t } = useTranslation()
  const { loginError, dispatch: auth } = useAuth()
  const { loadError, dispatch: units } = useUnit()
  const [{ protocol }] = useApp()
  const { ip, setIp } = useXmlUrl()
  const login = useLogin()
  const [user, setUser] = useState('')
  const [password, setPassword] = useState('')
  // Passed as a function, so the answer is taken once, when the form mounts; afterwards choosing
  // an address or submitting resets it.
  const [isSchemeRefused, setSchemeRefused] = useState(wasSchemeRefused)
  const [isPasswordChanged, setPasswordChanged] = useState(false)
  const userField = useRef<HTMLInputElement>(null)
  const passwordField = useRef<HTMLInputElement>(null)
  const loginButton = useRef<HTMLButtonElement>(null)

  const hasFailed = Boolean(loginError || loadError)
  // A failure ends the busy state in the very render that brings it, before the effect below
  // lowers isAuthenticating. The fields are thus enabled again by the time that effect focuses one
  // of them.
  const isBusy = isAuthenticating && !hasFailed
  const errorKind = findLoginErrorKind({ address: ip, protocol, loginError, isSchemeRefused })

  function clearErrors() {
    // Each error is dispatched away only if present, so a form without errors causes no needless
    // updates, and units are not cleared without a load error.
    if (loginError) auth({ type: 'CLEAR_LOGIN_ERROR' })
    if (loadError) units({ type: 'CLEAR_UNITS' })
  }

  function chooseAddress(address: string) {
    clearErrors()
    setSchemeRefused(false)
    setIp(address)
  }

  function submit(event: SubmitEvent) {
    event.preventDefault()
    // Has to precede the login: were hasFailed still true from the last attempt, isBusy would stay
    // false and a second failure would not rerun the effect that lowers isAuthenticating.
    clearErrors()
    setSchemeRefused(false)
    setPasswordChanged(false)
    setIsAuthenticating(true)
    void login({ user, password, ip })
  }

  function closePasswordDialog(isChanged: boolean) {
    // Clearing the error is also what closes the dialog, which is shown while loginError says the
    // password has expired. After a change the old password is emptied and has to be typed anew;
    // after a cancel it stays.
    clearErrors()
    setPasswordChanged(isChanged)
    if (isChanged) setPassword('')
    passwordField.current?.focus()
  }

  function fill(record: PrefillRecord) {
    // Overwrites all three fields: a record with just an address empties the user name and the
    // password.
    setIp(toUnitAddress(record.ipAddress))
    setUser(record.user ?? '')
    setPassword(record.password ?? '')
  }

  usePageAddress()

  // An effect event sees the current errors without making them dependencies, so this runs on
  // mount and not again whenever an error changes. Handed-over values are filled in but not
  // submitted.
  const start = useEffectEvent(() => {
    clearErrors()
    const handedOver = takeCredentialsCookie()
    if (handedOver) fill(handedOver)
  })
  // Before the first paint, which would show why the former login ended.
  useLayoutEffect(() => start(), [])

  const prefill = useEffectEvent(fill)
  useEffect(() => {
    if (!prefilledData) return
    prefill(prefilledData)
    // The page that a unit serves gets its address but neither the automatic login nor the focus.
    if (isEmbedded) return
    // Once the values are drawn. A button that a warning has disabled ignores the press.
    const timer = setTimeout(() =>
      prefilledData.password ? loginButton.current?.click() : passwordField.current?.focus(),
    )
    // A new record or an unmount cancels the waiting press, so it cannot submit values that have
    // since been replaced.
    return () => clearTimeout(timer)
  }, [prefilledData])

  // A login that succeeds stays busy until the routes take the page away.
  useEffect(() => {
    // Runs when hasFailed changes, not for each error: a login error followed by a load error is
    // one failure here.
    if (!hasFailed) return
    setIsAuthenticating(false)
    // The fields lost the focus when they were disabled, or are new after a lost session.
    const firstEmpty = userField.current?.value ? passwordField : userField
    // With a user name such as "Ann" in place the password gets the focus, even if it is filled
    // too; otherwise the user name does.
    firstEmpty.current?.focus()
  }, [hasFailed, setIsAuthenticating])

  // The login button stays disabled without an address and under the CORS warning; the other two
  // warnings still allow an attempt. The dialog gets the user name and password as they stand in
  // the fields.
  return (
    <>
      <FormColumn testId="login-form" onSubmit={submit}>
        <LoginErrorAlert />
        {isPasswordChanged && (
          <OutcomeAlert type="success" testId="changePasswordSuccess" message={t('t3178')} />
        )}
        {!isEmbedded && <ProtocolToggle disabled={isAuthenticating} />}
        {!isEmbedded && <AddressSelect address={ip} disabled={isBusy} onChoose={chooseAddress} />}
        {errorKind && <ConnectionWarning kind={errorKind} address={ip} />}
        <TextInput
          name="user"
          id="login-user"
          testId="loginForm-user-input"
          label={t('t923')}
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
          elRef={userField}
          disabled={isBusy}
          value={user}
          onChange={(event) => setUser(event.target.value)}
        />
        <PasswordInput
          name="password"
          testId="loginForm-passwordInput"
          label={t('t72')}
          autoComplete="current-password"
          elRef={passwordField}
          disabled={isBusy}
          value={password}
          onChange={(event) => setPassword(event.target.value)}
        />
        {!isEmbedded && <EulaNotice />}
        <Button
          id="loginButton"
          testId="loginButton"
          type="submit"
          variant="primary"
          block
          elRef={loginButton}
          disabled={isBusy || !ip || errorKind === LoginErrorKind.CORS}
        >
          {isBusy && <ButtonSpinner />}
          {t('t924')}
        </Button>
      </FormColumn>
      {loginError === AuthOutcome.PASSWORD_EXPIRED && (
        <LazyDialog>
          <PasswordChangeDialog user={user} password={password} onClose={closePasswordDialog} />
        </LazyDialog>
      )}
    </>
  )
}

function EulaNotice() {
  const { t } = useTranslation()
  return (
    <Div>
      <Div testId="loginPage-eulaNotice-text">{t('t3511')}</Div>
      <OutsideLink testId="login-form-eula-terms" href={eulaUrl}>
        {t('t3584')}
      </OutsideLink>
    </Div>
  )
}

/** A browser page talks to units under its own scheme, and the login path keeps no query. */
function usePageAddress() {
  const [, dispatch] = useApp()
  const { search } = useLocation()
  const navigate = useNavigate()

  // The value keeps its colon, as in "https:". The desktop package is left out, so there the
  // protocol in the app state stays in force.
  useEffect(() => {
    if (!isDesktopPackage) dispatch({ type: 'SET_PROTOCOL', payload: location.protocol })
  }, [dispatch])

  // Replaces the history entry, so that Back does not return to the address with the query. The
  // path stays, and the empty query then ends the effect.
  useEffect(() => {
    if (search) void navigate({ search: '' }, { replace: true })
  }, [search, navigate])
}
