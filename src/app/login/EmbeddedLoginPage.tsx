/*
 * Shows the splash first, unless it was dismissed for good, and then the login form for the host
 * that served the page.
 */
import { useState } from 'react'
import { FrameCard } from '../page-frame/FrameCard'
import { EmbeddedSplash } from './EmbeddedSplash'
import { LoginForm } from './LoginForm'
import { LoginFrame } from './LoginFrame'
import { readSplashPreference } from './splashPreference'

/**
 * Kept outside the component because LoginForm fills its fields again whenever this object
 * changes: a new one per render would wipe the typed user name and password.
 */
const OWN_UNIT = { ipAddress: location.host }

/** The login page that a unit serves itself. */
export function EmbeddedLoginPage() {
  const [showsSplash, setShowsSplash] = useState(
    () => readSplashPreference(location.host, 'showAgain') !== true,
  )
  const [isAuthenticating, setIsAuthenticating] = useState(false)

  return showsSplash ? (
    <LoginFrame>
      <EmbeddedSplash onLogin={() => setShowsSplash(false)} />
    </LoginFrame>
  ) : (
    <LoginFrame versionTestId="appVersion-embed">
      <FrameCard>
        <LoginForm prefilledData={OWN_UNIT} {...{ isAuthenticating, setIsAuthenticating }} />
      </FrameCard>
    </LoginFrame>
  )
}
