import { ConfigurationBody } from '@/configuration/page/ConfigurationBody'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { routes } from '@/runtime/routing/routes'
import { useSelectedUnit } from '@/runtime/site/useSelectedUnit'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'

/** Each unit's own menus of alarm status and service. */
export function StatusAlarmsView() {
  const [unit, selectUnit] = useSelectedUnit()
  return (
    <ConfigurationBody
      route={routes.pages.alarms.listStatusPath}
      rootMenuId={ConfigurationMenuId.STATUS_ALARMS}
      writeAccess={useFeatureFlag('AlarmManagementWrite')}
      unit={unit}
      onUnitSelection={selectUnit}
    />
  )
}
