import { useApp } from '@/runtime/session/AppStateProvider'
import { isDesktopPackage } from '@/runtime/settings/settings'
import {
  type AddressBookEntry,
  backupAddressBookToCookie,
  recordSiteAccess,
  type Site,
} from '@/unit/address-book/entries'
import { setCredentialsCookie } from '@/unit/address-book/handOver'

/** Unless it is to be removed, the entry's password is in clear, and the form logs in with it. */
export type SwitchToLoginForm = (entry: AddressBookEntry, removePassword?: boolean) => void

/** Like `switchToLoginForm`, but also for a site that uses the other scheme. */
export function useLogInToSite(switchToLoginForm: SwitchToLoginForm): SwitchToLoginForm {
  const [{ protocol }, dispatch] = useApp()

  return (entry, removePassword) => {
    if (entry.protocol.value !== protocol) {
      // A browser page reaches units only under its own scheme.
      if (!isDesktopPackage) return openSiteInNewTab(entry)
      dispatch({ type: 'SET_PROTOCOL', payload: entry.protocol.value })
    }
    switchToLoginForm(entry, removePassword)
  }
}

function openSiteInNewTab({ protocol, ipAddress, user }: Site) {
  recordSiteAccess({ protocol, ipAddress, user })
  backupAddressBookToCookie()
  setCredentialsCookie({ ipAddress, user })

  const address = new URL(location.href)
  address.protocol = protocol.value
  window.open(address, '_blank', 'noopener')
}
