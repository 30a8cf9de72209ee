/*
 * Two hooks that act only through effects. One copies the result of `useScadaStorage` into the
 * shared SCADA state and clears it when nobody is logged in; the other passes the site's name on
 * to the address book.
 */
import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { useSCADA } from '@/runtime/graphics-storage/SCADAProvider'
import { useScadaStorage } from '@/runtime/graphics-storage/useScadaStorage'
import { routes } from '@/runtime/routing/routes'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { nameUnnamedSite } from '@/unit/address-book/entries'
import { getSiteName } from '@/unit/site/unitRecord'

export function usePublishScadaStorage() {
  const { storage, isLoading, storageConnectionError, retry } = useScadaStorage()
  const { scadaDispatch } = useSCADA()
  const isOnLogin = useLocation().pathname === routes.pages.login
  const isLoggedIn = useAuth().user !== null

  // However the login has ended: the storage holds its password.
  useEffect(() => {
    if (isLoggedIn) return
    const payload = { instance: null, storageConnectionError: null, retry: undefined }
    scadaDispatch({ type: 'SET_SCADA_STORAGE', payload })
  }, [isLoggedIn, scadaDispatch])

  useEffect(() => {
    // On logout both effects run, and this return keeps the second from putting the old storage
    // back after the first has cleared it. On the login page the published state stays as it is.
    if (isOnLogin || !isLoggedIn) return
    const payload = { instance: storage, isLoading, storageConnectionError, retry }
    scadaDispatch({ type: 'SET_SCADA_STORAGE', payload })
  }, [isOnLogin, isLoggedIn, storage, isLoading, storageConnectionError, retry, scadaDispatch])
}

/** Gives the site's entry in the address book the store's name, unless it has one. */
export function useNameSite() {
  const { user } = useAuth()
  const { ip } = useXmlUrl()
  const siteName = getSiteName(useUnit().units)

  useEffect(() => {
    // Empty text counts as missing: nothing is written until address, user name, password and site
    // name are all known.
    if (ip && user?.user && user.password && siteName) {
      nameUnnamedSite({ ipAddress: ip, user: user.user }, siteName)
    }
  }, [ip, user, siteName])
}
