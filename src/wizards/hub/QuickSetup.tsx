import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { useBusyDialog } from '@/runtime/modals/BusyDialog'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { routes } from '@/runtime/routing/routes'
import { useUnit } from '@/runtime/site/UnitProvider'
import { isNewerGeneration, isUnitGeneration, unitOrSite } from '@/unit/site/generations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { QuickSetupLayout, type TileSection } from './QuickSetupLayout'

const LayoutWizard = lazyComponent(
  async () => (await import('../layout/LayoutWizard')).LayoutWizard,
)
const CopySettingsWizard = lazyComponent(
  async () => (await import('../copy/CopySettingsWizard')).CopySettingsWizard,
)

const SYSTEM_SETUP = `${routes.pages.configuration}/20091-2/20085`

/** The way into the wizards. Which it offers follows the site's first unit, whichever one is chosen. */
export function QuickSetup({ unit }: { unit: UnitRecord }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const host = useUnit().units.slice(0, 1)
  const hasWizards = useFeatureFlag('LayoutConfiguration')
  // The page behind a wizard is drawn anew when the site is read again; an hour's work must outlast that.
  const [openLayout] = useBusyDialog(LayoutWizard)
  const [openCopy] = useBusyDialog(CopySettingsWizard)

  const disabled = !isNewerGeneration(host)
  const wizardTiles = (isHvac: boolean) => [
    {
      title: t('t501'),
      icon: isHvac ? ICON.HVAC_LAYOUT : ICON.REFRIG_LAYOUT,
      onClick: () => openLayout({ unit, isHvac }),
      disabled,
    },
    {
      title: t('t486'),
      icon: isHvac ? ICON.HVAC_COPY : ICON.REFRIG_COPY,
      onClick: () => openCopy({ unit, isHvac }),
      disabled,
    },
  ]

  const openTab = (tab: number) => () => void navigate(`${SYSTEM_SETUP}-${tab}`)
  const usersTab = isUnitGeneration(unitOrSite(unit, host), ['G08']) ? 2 : 1
  const sections: TileSection[] = [
    {
      heading: t('t502'),
      tiles: [
        { title: t('t372'), icon: ICON.USER, onClick: openTab(0) },
        { title: t('t504'), icon: ICON.USERS, onClick: openTab(usersTab) },
      ],
    },
  ]
  if (hasWizards) {
    sections.push(
      { heading: t('t150'), tiles: wizardTiles(false) },
      { heading: t('t87'), tiles: wizardTiles(true) },
    )
  }
  return <QuickSetupLayout sections={sections} />
}
