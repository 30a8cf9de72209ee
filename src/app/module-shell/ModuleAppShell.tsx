import { type PropsWithChildren, useEffect, useState } from 'react'
import { AppLayout } from '@/design/components/app-layout/AppLayout'
import { BrandLogo } from '@/design/components/app-layout/BrandLogo'
import { Header } from '@/design/components/app-layout/Header'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { CommandBarContainer } from '@/design/foundation/buttons/CommandBar'
import { HeaderMenuItem } from '@/design/foundation/buttons/HeaderMenuItem'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { getLanguageCodeFromUnitCode } from '@/lib/languages'
import { sessionStore } from '@/lib/stores'
import { useLanguage } from '@/runtime/messages/useLanguage'
import { XmlErrorCacheProvider } from '@/runtime/request-cache/XmlErrorCacheProvider'
import { AppStateProvider } from '@/runtime/session/AppStateProvider'
import { AuthProvider } from '@/runtime/session/AuthProvider'
import { readUserFromSession } from '@/unit/session/user'
import { probeUnitMetadata } from '@/unit/wire/metadata'
import { SessionKey } from '@/unit/wire/sessionEntries'
import { buildCommandUrl, splitUrl } from '@/unit/wire/urls'

// Pages of the unit's older interface.
const START_PAGE = '/index.html'
const DASHBOARD = '/#/app/dashboard'

/**
 * The frame of a screen that runs as a page of its own, opened from the unit's older interface.
 * That has logged the user in already, and left the session in the per-session store.
 */
export function ModuleAppShell({ name, children }: PropsWithChildren<{ name: string }>) {
  const user = readUserFromSession()
  const address = getUnitXmlUrlHost()

  const hasTexts = useLanguage(getLanguageCodeFromUnitCode(user?.language))

  useEffect(() => {
    if (!user) location.assign(START_PAGE)
  })

  return (
    <XmlErrorCacheProvider>
      <AppStateProvider presetState={{ xmlBackendIp: address }}>
        <AuthProvider user={user}>
          <AppLayout header={<ModuleHeader name={name} />}>
            <Div position="relative" height="100%">
              {address ? (
                <AfterProbe address={address}>{user && hasTexts && children}</AfterProbe>
              ) : (
                <ContentEmpty
                  title="Required key not found"
                  message={`No ${SessionKey.UNIT_XML_URL} in browser session storage.`}
                />
              )}
            </Div>
          </AppLayout>
        </AuthProvider>
      </AppStateProvider>
    </XmlErrorCacheProvider>
  )
}

function getUnitXmlUrlHost() {
  return splitUrl(sessionStore.get(SessionKey.UNIT_XML_URL) ?? '').host
}

function ModuleHeader({ name }: { name: string }) {
  const logOut = {
    title: 'Log out',
    id: 'logoutButton',
    iconOnly: true,
    iconProps: { glyph: ICON.DOOR_EXIT },
    onClick() {
      sessionStore.clear()
      location.assign(START_PAGE)
    },
  }
  return (
    <Header
      testId="qyb-module-header"
      logo={<BrandLogo props={{ root: { testId: 'qyb-module-headerBrandLogo' } }} />}
      topMenuItems={[logOut]}
      bottomNavBar={
        <CommandBarContainer testId="qyb-module-headerBottomNavbar">
          <HeaderMenuItem
            bottom
            isToggle
            href={DASHBOARD}
            title="Menu"
            iconProps={{ glyph: ICON.MENU }}
            testId="moduleApp-menu-headerNavItem"
          />
          <HeaderMenuItem bottom active testId="moduleApp-menuName-headerNavItem">
            {name}
          </HeaderMenuItem>
        </CommandBarContainer>
      }
    />
  )
}

/** The unit's metadata decides how the module's commands are authenticated. */
function AfterProbe({ address, children }: PropsWithChildren<{ address: string }>) {
  const [probeDone, setProbeDone] = useState(false)
  useEffect(() => {
    void probeUnitMetadata(buildCommandUrl(location.protocol, address)).then(() =>
      setProbeDone(true),
    )
  }, [address])
  return probeDone ? children : <SpinnerOverlay />
}
