/*
 * Lays out the settings of one device in two columns, or in one on a narrow screen. The outer
 * component sets up the configuration providers and hands them the write flag; inside them, the
 * device's unit is looked up by host and its tabs are polled. The tabs are then dealt out to the
 * columns, which share the group and sub-group held by the parent.
 */
import { useTranslation } from 'react-i18next'
import { ContentError } from '@/design/components/page-state/ContentError'
import { useScreenSize } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { breakpointWidths } from '@/design/foundation/theme/theme'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { findUnitByHost } from '@/unit/devices/deviceAddress'
import { buildDeviceKey } from '@/unit/devices/deviceIds'
import { fetchDeviceStatusTabs } from '@/unit/menus/deviceStatus'
import { withoutReadings } from '@/unit/menus/listTarget'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { ConfigurationAuthProvider } from '../state/ConfigurationAuthProvider'
import { ConfigurationMenuProvider } from '../state/ConfigurationMenuProvider'
import { ConfigurationProvider } from '../state/ConfigurationProvider'
import { type DeviceColumnProps, DeviceConfigurationTabs } from './DeviceConfigurationTabs'

interface DeviceConfigurationViewProps extends DeviceColumnProps {
  units: readonly UnitRecord[]
}

/** The settings of one device. It fills its parent, which must have a height. */
export function DeviceConfigurationView(props: DeviceConfigurationViewProps) {
  const writeAccess = useFeatureFlag('DeviceConfigurationWrite')
  return (
    <ConfigurationProvider>
      <ConfigurationMenuProvider>
        <ConfigurationAuthProvider access={{ writeAccess }}>
          <Div position="relative" display="flex" height="100%">
            <DeviceConfigurationColumns {...props} />
          </Div>
        </ConfigurationAuthProvider>
      </ConfigurationMenuProvider>
    </ConfigurationProvider>
  )
}

/** On a wide screen the first tab, the status, stays in sight beside the others. */
function DeviceConfigurationColumns({ units, ...shared }: DeviceConfigurationViewProps) {
  const { xmlBackendUrl, device, user } = shared
  const { t } = useTranslation()
  const theme = useTheme()
  const isNarrow = useScreenSize({ md: breakpointWidths(theme).md }).screenIsAtMost('md')

  const unit = findUnitByHost(units, device)
  // Readings are left out of the key, so a new measured value does not count as another device.
  // The answer carries the key of the device it was read for, since tabs of the previous device
  // may be kept meanwhile.
  const { data, error, refresh } = usePoll(
    unit && [xmlBackendUrl, unit, withoutReadings(device), user],
    async (key) => ({ deviceKey: buildDeviceKey(key[2]), tabs: await fetchDeviceStatusTabs(key) }),
    { keepsPreviousData: true },
  )
  // Comes before the test for data, so a failed read shows the error even if earlier tabs are at
  // hand.
  if (error) return <ContentError title={t('t17')} message={t('t66')} onRetryClick={refresh} />
  if (!unit || !data) return null

  const { tabs, deviceKey } = data
  // After a change from node 7 to node 8 the old tabs stay on screen, marked stale until the new
  // ones arrive.
  const column = { ...shared, unit, areTabsStale: deviceKey !== buildDeviceKey(device) }
  // Status, Settings and Service become [Status] and [Settings, Service]. The first column keeps
  // its position in either layout, so its state outlives a change of width.
  return (
    <>
      <DeviceConfigurationTabs {...column} tabs={isNarrow ? tabs : tabs.slice(0, 1)} />
      {!isNarrow && tabs.length > 1 && (
        <>
          <Div flex="none" width="1px" bg={theme.palette.divider} />
          <DeviceConfigurationTabs {...column} tabs={tabs.slice(1)} />
        </>
      )}
    </>
  )
}
