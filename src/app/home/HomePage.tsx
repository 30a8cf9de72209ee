import { useTranslation } from 'react-i18next'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div } from '@/design/foundation/styling/primitives'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { SiteGuard } from '@/runtime/page/SiteGuard'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { PromptSuspense } from '@/runtime/routing/PromptSuspense'
import { getDeviceTypesPresent } from '@/unit/devices/deviceTypes'
import { FixedDashboardLayout } from './FixedDashboardLayout'
import { useSiteUnits } from './useSiteUnits'

const FlexibleDashboard = lazyComponent(
  async () => (await import('./FlexibleDashboard')).FlexibleDashboard,
)

/** The site at a glance: its active alarms, and a tile for each kind of equipment that it has. */
export function HomePage() {
  const { t } = useTranslation()
  const { units, unreadUnitLabels } = useSiteUnits()
  const deviceTypes = useFeatureFlag('Equipment') ? getDeviceTypesPresent(units) : []
  const Layout = useFeatureFlag('FlexibleDashboard') ? FlexibleDashboard : FixedDashboardLayout

  return (
    <Div display="flex" flexDirection="column" height="100%">
      {unreadUnitLabels.length > 0 && (
        <Alert
          type="warning"
          testId="homePage-unreadUnits"
          message={t('t4101', { units: unreadUnitLabels.join(', ') })}
          styles={{ root: { flex: 'none', mb: 0 } }}
        />
      )}
      {/* A maximised tile fills this box, however far the tiles beneath it are scrolled. */}
      <Div position="relative" flex="1 1 0" minHeight={0}>
        <SiteGuard isFullPage={false}>
          <PromptSuspense fallback={<SpinnerOverlay />}>
            <Layout deviceTypes={deviceTypes} />
          </PromptSuspense>
        </SiteGuard>
      </Div>
    </Div>
  )
}
