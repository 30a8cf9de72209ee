import { useMemo } from 'react'
import { isSameAddress } from '@/unit/site/unitRecord'
import { LoadState } from '@/unit/site/unitsState'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'
import { getSetting, isAzureStorage, isEmbedded, isXmlStorage } from '../settings/settings'
import { useUnit } from '../site/UnitProvider'
import { useAzureStorage, useXmlStorage } from './useOpenedStorage'

const AZURE_CONFIG = {
  ACCOUNT: getSetting('AZURE_ACCOUNT') ?? '',
  SAS_TOKEN: getSetting('AZURE_TOKEN') ?? '',
  CONTAINER_NAME: 'scada-container',
}

const hasStorage = !isEmbedded && (isAzureStorage || isXmlStorage)
/** As the desktop package is shipped. */
const lacksAccount = isAzureStorage && !AZURE_CONFIG.ACCOUNT

/** Opens the site's storage of graphic views, once for a login. The embedded build has none. */
export function useScadaStorage() {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, loadState, loadError } = useUnit()

  // Unit 0 names the site's storage, whichever unit the user has logged in to.
  const firstUnit = units.find(({ unit_addr }) => isSameAddress(unit_addr, '0'))
  const key = hasStorage && !lacksAccount ? firstUnit?.macAddr : undefined
  const inCloud = useAzureStorage(isAzureStorage ? key : undefined, { ...AZURE_CONFIG, user })
  const onUnit = useXmlStorage(isXmlStorage ? key : undefined, { user, url })
  const { storage = null, error, retry } = isAzureStorage ? inCloud : onUnit

  const areUnitsLoaded = loadState === LoadState.DONE
  const cannotOpen = hasStorage && user && areUnitsLoaded && !loadError && !key
  const noKeyError = useMemo(() => (cannotOpen ? new Error('t3803') : null), [cannotOpen])
  const storageConnectionError = error ?? noKeyError
  const isAwaited = hasStorage && (!areUnitsLoaded || !storage)

  return {
    storage,
    isLoading: isAwaited && !storageConnectionError && !loadError,
    storageConnectionError,
    retry,
  }
}
