import { type PropsWithChildren, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { type Params, useLocation, useParams } from 'react-router'
import { AppLayout } from '@/design/components/app-layout/AppLayout'
import { BrandLogo } from '@/design/components/app-layout/BrandLogo'
import { Header } from '@/design/components/app-layout/Header'
import { SideMenu } from '@/design/components/app-layout/SideMenu'
import { ContentError } from '@/design/components/page-state/ContentError'
import { ErrorBoundary } from '@/design/components/page-state/ErrorBoundary'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { sessionStore } from '@/lib/stores'
import { useAlarm } from '@/runtime/alarms/AlarmProvider'
import { EquipmentProvider } from '@/runtime/equipment/EquipmentProvider'
import { useFeatureHub } from '@/runtime/flags/featureHub'
import { useLanguageSync } from '@/runtime/messages/useLanguageSync'
import { LazyPart } from '@/runtime/routing/LazyPart'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useSoftwareCompatibility } from '@/runtime/site/useSoftwareCompatibility'
import { AlarmSoundPoll } from './alarm-sound/AlarmSoundPoll'
import { useAlarmSound } from './alarm-sound/useAlarmSound'
import { HomeButton } from './HomeButton'
import { TopMenu } from './menus/TopMenu'
import { useSideMenuGroups } from './menus/useSideMenuGroups'
import { filterByFlag, type NavMenuItem } from './navMenuItem'
import { SiteName } from './SiteName'
import { SoftwareWarning } from './SoftwareWarning'
import { useSecurityModeClickCheck } from './useSecurityModeClickCheck'

const EquipmentTreeSelect = lazyComponent<object>(
  async () => (await import('./equipment-select/EquipmentTreeSelect')).EquipmentTreeSelect,
)

export interface MainLayoutProps extends PropsWithChildren {
  /** Builds the tabs of the lower bar. */
  onGetActiveMenuItem?: (path: string, params: Params) => NavMenuItem[]
  /** Without it there is no back button. */
  onBackButtonClick?: (path: string, params: Params) => void
}

/** The frame of every screen behind the login. */
export function MainLayout(props: MainLayoutProps) {
  useSecurityModeClickCheck()
  const hasTexts = useLanguageSync(useAuth().user?.fullLanguage)
  const { incompatibleUnits, nonRecommendedUnits } = useSoftwareCompatibility(useUnit().units)
  const [isIncompatible, setIncompatible] = useState(false)
  if (incompatibleUnits.length > 0 && !isIncompatible) setIncompatible(true)
  if (!hasTexts) return null

  return (
    <Div display="flex" flexDirection="column" height="100%">
      <SoftwareWarning units={nonRecommendedUnits} />
      <Div position="relative" flex="1 1 0" minHeight={0}>
        {isIncompatible ? <IncompatibleSite /> : <PageFrame {...props} />}
      </Div>
    </Div>
  )
}

function PageFrame({ onGetActiveMenuItem, onBackButtonClick, children }: MainLayoutProps) {
  const { client } = useFeatureHub()
  const { pathname } = useLocation()
  const params = useParams()
  const sound = useAlarmSound()
  const groups = useSideMenuGroups()
  const isSmallScreen = useIsSmallScreen()
  const isEquipmentItemPath = pathname.includes('equipment/')
  // The device selector takes the room of all but the bell and the button that ends its sound.
  const hideTopMenu = isSmallScreen && isEquipmentItemPath
  const allTabs = onGetActiveMenuItem?.(pathname, params) ?? []
  const tabs = filterByFlag(allTabs, client)
  const isNamed = tabs.some(({ active }) => active)
  const hiddenName = !isNamed && (allTabs.find(({ active }) => active) ?? allTabs[0])?.title

  const header = (
    <Header
      testId="appLayout-header"
      logo={!isSmallScreen && <BrandLogo props={LOGO_PROPS} />}
      onRenderTopMenu={() => (
        <>
          <HomeButton />
          {!hideTopMenu && <SiteName />}
          {isEquipmentItemPath && (
            <LazyPart isTriedAgain>
              <EquipmentTreeSelect />
            </LazyPart>
          )}
          <TopMenu sound={sound} isAlarmsOnly={hideTopMenu} />
        </>
      )}
      bottomMenuItems={tabs.map(({ icon, ...tab }) => tab)}
      showBackButton={Boolean(onBackButtonClick)}
      onBackButtonClick={() => onBackButtonClick?.(pathname, params)}
    />
  )
  return (
    // On every path: wrapping only some would create the header anew on the way to them.
    <EquipmentProvider>
      <AlarmSoundPoll sound={sound} />
      <AppLayout header={header} sideMenu={<SideMenu testId="side-menu" groups={groups} />}>
        <Div position="relative" height="100%">
          {hiddenName && <HiddenHeading>{hiddenName}</HiddenHeading>}
          <ErrorBoundary resetKey={pathname}>{children}</ErrorBoundary>
        </Div>
      </AppLayout>
    </EquipmentProvider>
  )
}

/** Names the page to a screen reader where no tab that is shown does. */
const HiddenHeading = styled('h1')`
  position: absolute;
  width: 1px;
  height: 1px;
  margin: 0;
  overflow: hidden;
  clip-path: inset(50%);
`

const LOGO_PROPS = { root: { testId: 'appLayout-headerBrandLogo' } }

/** Ends the session: the reload that the page offers leads to the login. */
function IncompatibleSite() {
  const { t } = useTranslation()
  const { setShouldRequest } = useAlarm()
  useEffect(() => {
    sessionStore.clear()
    // A poll without its token would be told that the session is lost, and take this page away.
    setShouldRequest(false)
    return () => setShouldRequest(true)
  }, [setShouldRequest])
  return (
    <ContentError
      isPage
      title={t('t2202')}
      message={t('t893')}
      onRetryClick={() => location.reload()}
    />
  )
}
