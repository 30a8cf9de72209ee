import { useEffect } from 'react'
import { ErrorBoundary } from '@/design/components/page-state/ErrorBoundary'
import { loadAllGlyphs } from '@/design/foundation/icons/glyphSet'
import { useFeatureHub } from '@/runtime/flags/featureHub'
import { ModalOutlet } from '@/runtime/modals/ModalProvider'
import { GuardedSwitch } from '@/runtime/routing/GuardedSwitch'
import { LazyPart } from '@/runtime/routing/LazyPart'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { PromptSuspense } from '@/runtime/routing/PromptSuspense'
import { routes } from '@/runtime/routing/routes'
import { useAuth } from '@/runtime/session/AuthProvider'
import { LOGIN_QUERY_SUFFIX } from '@/runtime/settings/constants'
import { isEmbedded, websiteName } from '@/runtime/settings/settings'
import { AppLoadingScreen } from './AppLoadingScreen'
import { GlobalPageStyle } from './GlobalPageStyle'
import { PrivateRoute } from './PrivateRoute'
import { useHomeScreenAfterLogin } from './useHomeScreenAfterLogin'
import { useNameSite, usePublishScadaStorage } from './useSiteDuties'

const Login = lazyComponent(async () =>
  isEmbedded
    ? (await import('../login/EmbeddedLoginPage')).EmbeddedLoginPage
    : (await import('../login/LoginPage')).LoginPage,
)
const SecurityCompliancePage = lazyComponent(
  async () =>
    (await import('../security-compliance/SecurityCompliancePage')).SecurityCompliancePage,
)
const EmbeddedRedirect = lazyComponent(
  async () => (await import('./EmbeddedRedirect')).EmbeddedRedirect,
)
const FlagSegmentation = lazyComponent(
  async () => (await import('@/runtime/flags/FlagSegmentation')).FlagSegmentation,
)
const PrivateScreens = lazyComponent(loadPrivateScreens)

const ROUTES = [
  {
    path: routes.pages.notFound,
    guard: () => isEmbedded && location.search.includes(LOGIN_QUERY_SUFFIX),
    element: <EmbeddedRedirect />,
  },
  {
    path: routes.pages.login,
    element: (
      <>
        <ModalOutlet />
        <Login />
      </>
    ),
  },
  // Without dialogs: one that a screen has left open would begin its work anew.
  { path: routes.pages.securityCompliance, element: <SecurityCompliancePage /> },
  {
    path: routes.pages.notFound,
    element: (
      <PrivateRoute>
        <PrivateScreens />
      </PrivateRoute>
    ),
  },
]

export function AppRoutes() {
  const { hasFlagService } = useFeatureHub()
  const { user } = useAuth()
  useHomeScreenAfterLogin()
  usePublishScadaStorage()
  useNameSite()

  useEffect(() => {
    document.title = websiteName
  }, [])

  // Fetched while the site's units load. A failure shows once the screens are needed.
  useEffect(() => {
    if (user) loadPrivateScreens().catch(() => {})
  }, [user])

  return (
    <>
      <GlobalPageStyle />
      <ErrorBoundary>
        <PromptSuspense fallback={<AppLoadingScreen />}>
          <GuardedSwitch routes={ROUTES} />
        </PromptSuspense>
        <LazyPart>{hasFlagService && <FlagSegmentation />}</LazyPart>
      </ErrorBoundary>
    </>
  )
}

async function loadPrivateScreens() {
  const [{ PrivateScreens }] = await Promise.all([import('./PrivateScreens'), loadAllGlyphs()])
  return PrivateScreens
}
