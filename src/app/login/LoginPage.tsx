import { useEffect } from 'react'
import { useApp } from '@/runtime/session/AppStateProvider'
import { backupAddressBookToCookie } from '@/unit/address-book/entries'
import { restoreAddressBookFromCookie } from '@/unit/address-book/handOver'
import { LoginFrame } from './LoginFrame'
import { LoginTabs } from './LoginTabs'
import { ProxyLaunch } from './ProxyLaunch'
import { useProxyFromUrl } from './useProxyFromUrl'

export function LoginPage() {
  const proxy = useProxyFromUrl()
  // The form would keep the address behind a former proxy, which is about to be switched off.
  const isProxyOff = !useApp()[0].proxy?.proxyAddress

  useEffect(() => {
    restoreAddressBookFromCookie()
    // Deferred, so that the copy holds the site that has just been visited.
    return () => void setTimeout(backupAddressBookToCookie)
  }, [])

  return (
    <LoginFrame versionTestId="appVersion">
      {proxy.proxyAddress ? <ProxyLaunch proxy={proxy} /> : isProxyOff && <LoginTabs />}
    </LoginFrame>
  )
}
