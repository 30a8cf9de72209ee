import { useEffect } from 'react'
import { backupAddressBookToCookie } from '@/unit/address-book/entries'
import { restoreAddressBookFromCookie } from '@/unit/address-book/handOver'
import { LoginFrame } from './LoginFrame'
import { LoginTabs } from './LoginTabs'
import { ProxyLaunch } from './ProxyLaunch'
import { useProxyFromUrl } from './useProxyFromUrl'

export function LoginPage() {
  const proxy = useProxyFromUrl()

  useEffect(() => {
    restoreAddressBookFromCookie()
    // Deferred, so that the copy holds the site that has just been visited.
    return () => void setTimeout(backupAddressBookToCookie)
  }, [])

  return (
    <LoginFrame versionTestId="appVersion">
      {proxy.proxyAddress ? <ProxyLaunch proxy={proxy} /> : <LoginTabs />}
    </LoginFrame>
  )
}
