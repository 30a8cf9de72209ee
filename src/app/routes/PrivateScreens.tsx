import { type PropsWithChildren, useCallback, useState } from 'react'
import { DndProvider } from 'react-dnd'
import { HTML5Backend } from 'react-dnd-html5-backend'
import { useTranslation } from 'react-i18next'
import { type Params, useLocation, useNavigate, useParams } from 'react-router'
import { CodeOnItsWay } from '@/design/components/page-state/DelayedSpinner'
import { useFeatureFlag, useFeatureHub } from '@/runtime/flags/featureHub'
import { ModalOutlet } from '@/runtime/modals/ModalProvider'
import { PageContentContainer } from '@/runtime/page/PageContentContainer'
import { SuspensionAlert } from '@/runtime/page/SuspensionAlert'
import { GuardedSwitch } from '@/runtime/routing/GuardedSwitch'
import { LeaveBlocker } from '@/runtime/routing/LeaveBlocker'
import { PromptSuspense } from '@/runtime/routing/PromptSuspense'
import { routes } from '@/runtime/routing/routes'
import { Redirect } from '@/runtime/routing/useRedirect'
import { isExperimental, scadaStorageKind } from '@/runtime/settings/settings'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useIsLoginUnitPollingSuspended } from '@/runtime/site/usePollingSuspended'
import { isDefaultUnitIp } from '@/unit/site/networkWarnings'
import { MainLayout } from '../layout/MainLayout'
import { PRIVATE_ROUTES } from './privateRoutes'
import { isAllowed, type PrivateRouteEntry, type Situation } from './routeEntry'
import { SCREENS } from './screens'

/**
 * All that only a logged-in user needs. Drag and drop is provided here, around pages and dialogs
 * alike, so that the login page does not wait for its code.
 */
export function PrivateScreens() {
  const situation = useSituation()
  return (
    <DndProvider backend={HTML5Backend}>
      <ModalOutlet />
      <LeaveBlocker />
      <GuardedSwitch
        routes={PRIVATE_ROUTES.map((route) => ({
          path: route.path,
          exact: route.exact,
          guard: () => isAllowed(route, situation),
          // No key: one layout serves all routes, or the alarm sound and its mute would start anew.
          element: <ScreenInLayout route={route} situation={situation} />,
        }))}
      />
    </DndProvider>
  )
}

function useSituation(): Situation {
  const { client } = useFeatureHub()
  const { units } = useUnit()
  const { pathname, search } = useLocation()
  return {
    pathname,
    search,
    units,
    client,
    screenFlags: {
      Equipment: useFeatureFlag('Equipment'),
      SCADAView: useFeatureFlag('SCADAView'),
      SCADAViewWright: useFeatureFlag('SCADAViewWright'),
      RemoteSMView: useFeatureFlag('RemoteSMView'),
    },
    isExperimental,
    scadaStorageKind,
    isOnAccessPoint: isDefaultUnitIp(location.host),
  }
}

function ScreenInLayout({ route, situation }: { route: PrivateRouteEntry; situation: Situation }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const params = useParams()
  const [alarmCount, setAlarmCount] = useState(0)
  const getAlarmData = useCallback((alarms?: unknown[]) => setAlarmCount(alarms?.length ?? 0), [])

  const getTabs = (pathname: string, params: Params) =>
    route.tabs?.({ ...situation, pathname, params, alarmCount, t }) ?? []
  const backTarget = route.backTarget?.({ ...situation, params })

  const Screen = SCREENS[route.screen]
  // The key empties the content area while a screen's code loads.
  const screen = (
    <PromptSuspense key={route.screen} fallback={<CodeOnItsWay />}>
      <Screen getAlarmData={getAlarmData} />
    </PromptSuspense>
  )
  const page = route.warnsOfSuspension ? <SuspensionWarning>{screen}</SuspensionWarning> : screen

  return (
    <MainLayout
      onGetActiveMenuItem={getTabs}
      onBackButtonClick={backTarget ? () => navigate(backTarget) : undefined}
    >
      {route.isRedirect?.(situation) ? <Redirect to={routes.pages.home} /> : page}
    </MainLayout>
  )
}

/** The container stays when the warning goes, or the page would be created anew and lose its input. */
function SuspensionWarning({ children }: PropsWithChildren) {
  return (
    <>
      {useIsLoginUnitPollingSuspended() && <SuspensionAlert />}
      <PageContentContainer>{children}</PageContentContainer>
    </>
  )
}
