/*
 * Gathers the live state that the side menu depends on, has the tiles built from it and then drops
 * those whose feature flag is off. The hooks are called inside the argument itself, so they must
 * stay unconditional there.
 */
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import type { SideMenuGroup } from '@/design/components/app-layout/SideMenu'
import { useFeatureFlag, useFeatureHub } from '@/runtime/flags/featureHub'
import { useAuth } from '@/runtime/session/AuthProvider'
import { isExperimental, scadaStorageKind } from '@/runtime/settings/settings'
import { useUnit } from '@/runtime/site/UnitProvider'
import { isDefaultUnitIp } from '@/unit/site/networkWarnings'
import { filterByFlag } from '../navMenuItem'
import { buildSideMenuGroups } from './sideMenu'

export function useSideMenuGroups(): SideMenuGroup[] {
  const { client } = useFeatureHub()
  const groups = buildSideMenuGroups({
    pathname: useLocation().pathname,
    units: useUnit().units,
    user: useAuth().user,
    screenFlags: {
      DeviceConfigurationWrite: useFeatureFlag('DeviceConfigurationWrite'),
      AlarmManagementWrite: useFeatureFlag('AlarmManagementWrite'),
      SCADAEdit: useFeatureFlag('SCADAEdit'),
      SystemConfigurationWrite: useFeatureFlag('SystemConfigurationWrite'),
      DeviceIntegration: useFeatureFlag('DeviceIntegration'),
    },
    isExperimental,
    scadaStorageKind,
    isOnAccessPoint: isDefaultUnitIp(location.host),
    t: useTranslation().t,
  })
  // This reads the flags from the client, not from screenFlags: an override can change a tile's
  // banner or its disabled state, but cannot bring back a tile whose own flag is off.
  return groups.map(({ items }) => ({ items: filterByFlag(items, client) }))
}
