import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { DelayedSpinner } from '@/design/components/page-state/DelayedSpinner'
import { Div } from '@/design/foundation/styling/primitives'
import { Tab } from '@/design/foundation/tabs/Tab'
import { Tabs } from '@/design/foundation/tabs/Tabs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { PromptSuspense } from '@/runtime/routing/PromptSuspense'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { FrameCard } from '../page-frame/FrameCard'
import { LoginForm, type PrefillRecord } from './LoginForm'

enum LoginTab {
  LOGIN_FORM = 'login-form',
  ADDRESS_BOOK = 'address-book',
  MORE = 'more',
}

const TITLES = {
  [LoginTab.LOGIN_FORM]: 't924',
  [LoginTab.ADDRESS_BOOK]: 't3457',
  [LoginTab.MORE]: 't3219',
}

const RecentSitesTab = lazyComponent(
  async () => (await import('../address-book/RecentSitesTab')).RecentSitesTab,
)
const LoginMoreTab = lazyComponent<object>(
  async () => (await import('./LoginMoreTab')).LoginMoreTab,
)

export function LoginTabs() {
  const { t } = useTranslation()
  const { md, xlg } = spacingPx(useTheme())
  const { setIp } = useXmlUrl()
  const [tab, setTab] = useState(LoginTab.LOGIN_FORM)
  const [prefilledData, setPrefilledData] = useState<PrefillRecord>()
  const [isAuthenticating, setIsAuthenticating] = useState(false)

  function chooseTab(chosen: LoginTab) {
    if (chosen === tab) return
    setIp('')
    setPrefilledData(undefined)
    setTab(chosen)
  }

  function switchToLoginForm(entry: PrefillRecord, removePassword = false) {
    setPrefilledData(removePassword ? { ...entry, password: undefined } : entry)
    setTab(LoginTab.LOGIN_FORM)
  }

  return (
    <FrameCard p={0} minHeight={[360, 360, 420]}>
      <Tabs
        value={tab}
        onChange={chooseTab}
        testId="loginPage-tabs"
        styles={{ root: { boxSizing: 'border-box', px: [0, 0, 2] } }}
      >
        {Object.values(LoginTab).map((value) => (
          <Tab
            key={value}
            value={value}
            tab={t(TITLES[value])}
            disabled={isAuthenticating}
            props={{ root: { testId: `login-page-${t(TITLES[value])}-tab` } }}
          />
        ))}
      </Tabs>
      <Div role="tabpanel" aria-label={t(TITLES[tab])} p={[md, md, xlg]}>
        <PromptSuspense fallback={<DelayedSpinner />}>
          {tab === LoginTab.LOGIN_FORM && (
            <LoginForm {...{ prefilledData, isAuthenticating, setIsAuthenticating }} />
          )}
          {tab === LoginTab.ADDRESS_BOOK && (
            <RecentSitesTab switchToLoginForm={switchToLoginForm} />
          )}
          {tab === LoginTab.MORE && <LoginMoreTab />}
        </PromptSuspense>
      </Div>
    </FrameCard>
  )
}
