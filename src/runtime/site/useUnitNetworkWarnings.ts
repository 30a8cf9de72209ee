import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { hasAuthBit, SYSTEM_ACCESS_BIT } from '@/unit/session/accessLevel'
import type { LoginUser } from '@/unit/session/user'
import { isNewerGeneration } from '@/unit/site/generations'
import type { UnitNetworkInfo } from '@/unit/site/networks'
import { findNetworkWarnings, type NetworkWarnings } from '@/unit/site/networkWarnings'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getUpdateTypeSettings, UpdateType } from '@/unit/updates/updateTypes'
import { updateServerUrl } from '../settings/settings'
import { useUnit } from './UnitProvider'

export function useUnitNetworkWarnings(
  units: readonly UnitRecord[],
  unitInfo: UnitNetworkInfo | undefined,
  loginAddress: string,
  user: LoginUser | null,
): NetworkWarnings & { latestOSVersionAvailable: boolean } {
  const { getFirstValidUrl } = useUnit()
  const [latestOSVersionAvailable, setLatestOSVersionAvailable] = useState(false)
  const warnings = useMemo(
    () => findNetworkWarnings(units, unitInfo, loginAddress),
    [units, unitInfo, loginAddress],
  )

  const checkForNewerSoftware = useEffectEvent(async () => {
    const { latestFileUrl } = getUpdateTypeSettings(UpdateType.SPK, { updateServerUrl })
    if (!latestFileUrl || !user || !hasAuthBit(user.authtype, SYSTEM_ACCESS_BIT)) return false
    if (!isNewerGeneration(units) || warnings.privateIpInExternalUnit) return false
    try {
      // Loaded on demand: it brings the CSV reader, which the layout has no other use for.
      const { isLatestSoftwareAvailable } = await import('@/unit/updates/latestSoftware')
      return await isLatestSoftwareAvailable(units, latestFileUrl, getFirstValidUrl, user)
    } catch {
      // Many stores have no way out to the update server; that is no news for the user.
      return false
    }
  })

  const unitCount = units.length
  useEffect(() => {
    if (unitCount === 0) return
    let isWanted = true
    void checkForNewerSoftware().then((isAvailable) => {
      if (isWanted) setLatestOSVersionAvailable(isAvailable)
    })
    return () => {
      isWanted = false
    }
  }, [unitCount])

  return useMemo(
    () => ({ ...warnings, latestOSVersionAvailable }),
    [warnings, latestOSVersionAvailable],
  )
}
