import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useLogout } from '@/runtime/session/useLogout'
import { learningPortalUrl, productInfoUrl } from '@/runtime/settings/addresses'
import { isDesktopPackage } from '@/runtime/settings/settings'
import { AppDropdown, AppDropdownDivider, AppDropdownItem, AppDropdownLabel } from './AppDropdown'

const WEB_PAGES = [
  { title: 't3830', url: productInfoUrl },
  { title: 't3831', url: learningPortalUrl },
]

export function UserMenu() {
  const { t } = useTranslation()
  const { user } = useAuth()
  const logOut = useLogout()
  return (
    <AppDropdown
      title={t('t3829')}
      iconOnly
      iconProps={{ glyph: ICON.USER }}
      menuTestId="userInfo-top-menubar"
    >
      <AppDropdownLabel testId="userinfo-username">{user?.user}</AppDropdownLabel>
      {WEB_PAGES.map(({ title, url }) => (
        <AppDropdownItem
          key={title}
          disabled={isDesktopPackage}
          onClick={() => window.open(url, '_blank', 'noopener,noreferrer')}
        >
          {t(title)}
        </AppDropdownItem>
      ))}
      <AppDropdownDivider />
      <AppDropdownItem onClick={logOut}>{t('t998')}</AppDropdownItem>
    </AppDropdown>
  )
}
