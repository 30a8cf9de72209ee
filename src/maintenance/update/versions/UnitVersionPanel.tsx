import { isG08Unit } from '@/runtime/site/siteEntries'
import { getUpdateTypeSettings, UpdateType } from '@/unit/updates/updateTypes'
import { Hm60SoftwareUnitInfo } from './Hm60SoftwareUnitInfo'
import { SystemSoftwareUnitInfo, type SystemSoftwareUnitInfoProps } from './SystemSoftwareUnitInfo'

type UnitVersionPanelProps = Omit<
  SystemSoftwareUnitInfoProps,
  'displayCurrentVersion' | 'showUnitInfo' | 'showUpdateNotificationText'
>

/** A unit's label and versions as every step of the wizard shows them, whatever its generation. */
export function UnitVersionPanel({
  displayLatestVersion = false,
  ...props
}: UnitVersionPanelProps) {
  const { unit, updateType } = props
  return isG08Unit(unit) ? (
    <Hm60SoftwareUnitInfo
      unit={{ ...unit, software: props.overrideCurrentValue ?? unit.software }}
      updateType={updateType}
      showUnitInfo
      showEdfLatestVersion
      displayCurrentVersion={updateType !== UpdateType.ED3}
    />
  ) : (
    <SystemSoftwareUnitInfo
      {...props}
      displayLatestVersion={displayLatestVersion}
      displayCurrentVersion={!getUpdateTypeSettings(updateType).isDBUpdateFlow}
    />
  )
}
