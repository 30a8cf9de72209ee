import { useTranslation } from 'react-i18next'
import { Link, useLocation } from 'react-router'
import { HeaderMenuItem } from '@/design/foundation/buttons/HeaderMenuItem'
import { ICON } from '@/design/foundation/icons/glyphs'
import { getHomeTarget } from '@/runtime/routing/preferredPath'
import { routes } from '@/runtime/routing/routes'
import { useApp } from '@/runtime/session/AppStateProvider'
import { useUnit } from '@/runtime/site/UnitProvider'

export function HomeButton() {
  const { t } = useTranslation()
  const { units } = useUnit()
  const [{ preferredUrl }] = useApp()
  const { pathname } = useLocation()
  return (
    <HeaderMenuItem
      as={Link}
      to={getHomeTarget(units, preferredUrl)}
      title={t('t4016')}
      active={pathname === routes.pages.home}
      iconOnly
      iconProps={{ glyph: ICON.HOME }}
      props={{ root: { testId: 'layout-home-headerNavItem' } }}
    />
  )
}
