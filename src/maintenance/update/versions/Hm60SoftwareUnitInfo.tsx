import { useTranslation } from 'react-i18next'
import { getVersionMinor } from '@/lib/versions'
import { fileDownloadServerUrl } from '@/runtime/settings/settings'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { compareSoftwareVersions } from '@/unit/updates/compareVersions'
import { getUpdateTypeSettings, UpdateType } from '@/unit/updates/updateTypes'
import { useLatestEdfFile } from './latestFiles'
import { VersionPanelFrame, type VersionPanelProps } from './VersionPanelFrame'

interface Hm60SoftwareUnitInfoProps extends VersionPanelProps {
  unit: UnitRecord
  /** Counts for `ED3` only. */
  showEdfLatestVersion?: boolean
}

/** No server offers this generation's software: an update is due below this version. */
const LAST_MINOR_VERSION = '095'

const TEST_IDS = {
  heading: 'software-unit-info-hm60',
  block: 'software-current-info-hm60',
  lines: 'software-version-content-hm60',
}

/** The version panel of a G08 unit. */
export function Hm60SoftwareUnitInfo(props: Hm60SoftwareUnitInfoProps) {
  const { unit, updateType, showEdfLatestVersion = false } = props
  const { t } = useTranslation()
  const showsLatest = showEdfLatestVersion && updateType === UpdateType.ED3
  const { filesFolder } = getUpdateTypeSettings(UpdateType.ED3, { fileDownloadServerUrl })
  const { latestFileVersion, pending } = useLatestEdfFile(showsLatest, filesFolder)

  return (
    <VersionPanelFrame
      {...props}
      word={updateType === UpdateType.ED3 ? 'Edf' : undefined}
      comparison={compareSoftwareVersions(getVersionMinor(unit.software ?? ''), LAST_MINOR_VERSION)}
      current={{ value: unit.software }}
      latest={showsLatest && { value: latestFileVersion ?? t('t3044'), isLoading: pending }}
      testIds={TEST_IDS}
    />
  )
}
