import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { raiseShield } from '@/design/foundation/modal/useDoubleClickShield'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useLogout } from '@/runtime/session/useLogout'
import { learningPortalUrl, productInfoUrl } from '@/runtime/settings/addresses'
import { isDesktopPackage } from '@/runtime/settings/settings'
import { untilWritesHaveGone } from '@/unit/site/storeCheck'
import { bindToLogin } from '@/unit/wire/loginNumber'
import { AppDropdown, AppDropdownDivider, AppDropdownItem, AppDropdownLabel } from './AppDropdown'

const WEB_PAGES = [
  { title: 't3830', url: productInfoUrl },
  { title: 't3831', url: learningPortalUrl },
]

export function UserMenu() {
  const { t } = useTranslation()
  const { user } = useAuth()
  const logOut = useLogout()

  async function endLogin() {
    const isSameLogin = bindToLogin()
    // The second half of a double click would press what lies below the menu.
    raiseShield()
    await untilWritesHaveGone()
    if (isSameLogin()) logOut()
  }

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
      <AppDropdownItem onClick={endLogin}>{t('t998')}</AppDropdownItem>
    </AppDropdown>
  )
}
