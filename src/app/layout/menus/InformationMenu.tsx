import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Span } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { routes } from '@/runtime/routing/routes'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { getAppVersionText } from '@/runtime/settings/appVersion'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useUnitNetworkWarnings } from '@/runtime/site/useUnitNetworkWarnings'
import { AppDropdown, AppDropdownDivider, AppDropdownItem } from './AppDropdown'
import { findSiteWarning } from './siteWarning'

export function InformationMenu() {
  const { t } = useTranslation()
  const theme = useTheme()
  const { palette, typography } = theme
  const navigate = useNavigate()
  const site = useUnit()
  const warnings = useUnitNetworkWarnings(site.units, site.unitInfo, useXmlUrl().ip, useAuth().user)
  const { hasWarning, tooltipKey } = findSiteWarning(site, warnings)

  return (
    <AppDropdown
      title={t('t165')}
      iconOnly
      iconProps={{ glyph: ICON.INFO_CIRCLE }}
      badgeIcon={hasWarning ? ICON.WARNING_FILLED : undefined}
    >
      <AppDropdownItem
        testId="siteInfoNav"
        title={tooltipKey && t(tooltipKey)}
        onClick={() => navigate(routes.pages.info.site)}
      >
        {hasWarning && (
          <Span position="absolute" left={spacingPx(theme).md} display="flex">
            <Icon glyph={ICON.WARNING_FILLED} size={18} color={palette.warning.main} />
          </Span>
        )}
        {t('t3125')}
      </AppDropdownItem>
      <AppDropdownDivider />
      <AppDropdownItem onClick={() => navigate(routes.pages.info.unit)}>
        {t('t3113')}
      </AppDropdownItem>
      <AppDropdownDivider />
      <AppDropdownItem onClick={() => navigate(routes.pages.information.home)}>
        {t('t3082')}
        <Span
          testId="app-version-text"
          display="block"
          fontSize={typography.fontSizeXSmall}
          fontWeight={typography.fontWeightRegular}
        >
          {t('t311')} {getAppVersionText(true)}
        </Span>
      </AppDropdownItem>
    </AppDropdown>
  )
}
