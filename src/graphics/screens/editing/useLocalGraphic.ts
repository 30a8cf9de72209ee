import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useLostSessionLogout } from '@/runtime/session/lostSession'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { type LocalGraphic, openLocalGraphic } from '@/unit/graphics/files/localGraphic'
import { isNewerGeneration } from '@/unit/site/generations'
import { LoadState } from '@/unit/site/unitsState'
import { isSessionLost } from '@/unit/wire/xmlError'

/**
 * Reads a local graphic for an editor, once for each mounting: give the editor `graphId` as its key.
 * Not through the request cache, since a save changes what it gets.
 */
export function useLocalGraphic(graphId: string) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, loadState, getFirstValidUrl, getFirstValidUnitNetwork } = useUnit()
  const logOut = useLostSessionLogout()
  const [outcome, setOutcome] = useState<{ graphic?: LocalGraphic }>()

  const read = useEffectEvent(async (isWanted: () => boolean) => {
    const [loginUnit] = units
    if (!user || !loginUnit) return undefined
    const reach = { urlOf: getFirstValidUrl, unitNetworkOf: getFirstValidUnitNetwork }
    const isHM60A = isNewerGeneration(units)
    try {
      return await openLocalGraphic({ graphId, url, user, loginUnit, isHM60A, t, ...reach })
    } catch (error) {
      if (isWanted() && isSessionLost(error)) logOut()
      return undefined
    }
  })

  const isDue = loadState === LoadState.DONE && !outcome
  useEffect(() => {
    if (!isDue) return
    let isWanted = true
    // Not at once: in development React runs an effect twice.
    queueMicrotask(async () => {
      const graphic = isWanted ? await read(() => isWanted) : undefined
      if (isWanted) setOutcome({ graphic })
    })
    return () => {
      isWanted = false
    }
  }, [isDue])

  return {
    graphic: outcome?.graphic,
    isLoading: !outcome,
    isError: Boolean(outcome && !outcome.graphic),
  }
}
