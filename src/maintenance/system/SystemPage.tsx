import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { SelectedUnitFrame } from '@/runtime/page/SelectedUnitFrame'
import { FlaggedRouteSwitch } from '@/runtime/routing/FlaggedRouteSwitch'
import { routes } from '@/runtime/routing/routes'
import { useAuth } from '@/runtime/session/AuthProvider'
import { archiveUrl } from '@/runtime/settings/settings'
import { ConfigurationUnitSelect } from '@/runtime/site/ConfigurationUnitSelect'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useSelectedUnit } from '@/runtime/site/useSelectedUnit'
import { hasAuthBit, SYSTEM_ACCESS_BIT } from '@/unit/session/accessLevel'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { DatabaseManagement } from '../database/DatabaseManagement'
import { ListAndPane } from '../ListAndPane'
import { SoftwareManagement } from './SoftwareManagement'

const { softwareManagement, database } = routes.pages.system

const DESKTOP_TOOL_LINK = `${archiveUrl}/downloads/desktop/VeltronaSystemManager.exe`

export function SystemPage() {
  const { t } = useTranslation()
  const { selectedUnit: lastChosen, dispatch } = useUnit()
  const [unit, showUnit] = useSelectedUnit(lastChosen)
  const hasDatabaseTiles = useFeatureFlag('SystemExportDB')
  const userSystemAccess = hasAuthBit(useAuth().user?.authtype, SYSTEM_ACCESS_BIT)
  const section = { unit, userSystemAccess, link: DESKTOP_TOOL_LINK }

  function selectUnit(chosen: UnitRecord) {
    showUnit(chosen)
    dispatch({ type: 'SELECTED_UNIT', payload: chosen })
  }

  return (
    <SelectedUnitFrame unit={unit}>
      <ListAndPane
        label={t('t2261')}
        listTestId="system-splitView-list"
        commandBarTestId="systemSplitView-commandBar"
        aboveList={<ConfigurationUnitSelect selectedUnit={unit} onUnitSelection={selectUnit} />}
        entries={[
          { to: softwareManagement, label: t('t3004'), glyph: ICON.UPDATE },
          { to: database, label: t('t2266'), glyph: ICON.DB },
        ]}
      >
        {unit && (
          <FlaggedRouteSwitch
            routes={[
              { path: softwareManagement, component: SoftwareManagement, props: section },
              {
                path: database,
                component: DatabaseManagement,
                props: { ...section, disabled: !hasDatabaseTiles },
              },
            ]}
          />
        )}
      </ListAndPane>
    </SelectedUnitFrame>
  )
}
