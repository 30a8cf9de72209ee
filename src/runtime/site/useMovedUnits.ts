import { useEffect, useEffectEvent, useRef } from 'react'
import { hasUnitMoved } from '@/unit/site/absentUnits'
import { classifyUnitNetworks } from '@/unit/site/networks'
import { readUnits } from '@/unit/site/unitRecord'
import { usePoll } from '../request-cache/usePoll'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'
import { useUnit } from './UnitProvider'

/**
 * While a unit is away, reads the site again once the login unit has another address for it.
 * `failedHosts` are those of the loaded units that do not answer. Who answers in the end may be
 * another unit, which has got the address meanwhile.
 */
export function useMovedUnits(failedHosts: readonly string[]) {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, unreadNetworks, unitInfo, isRereading, dispatch } = useUnit()
  const away = [
    ...failedHosts.filter((host) => host !== units[0]?.unit_addr),
    ...unreadNetworks.map(({ addr }) => addr),
  ]
  usePoll(
    user && away.length > 0 && ['unit addresses', url, user],
    ([, url, user], isBackground) => readUnits(url, user, undefined, isBackground),
    {
      intervalMs: 20_000,
      pollsWhenHidden: true,
      onAnswer(loginUnit) {
        const table = classifyUnitNetworks(url, loginUnit)
        if (!isRereading && hasUnitMoved(away, unitInfo, table)) dispatch({ type: 'RECONNECT' })
      },
    },
  )

  const formerlyFailed = useRef(failedHosts)
  const askWhoIsBack = useEffectEvent((host: string) => {
    const returned = units.find(({ unit_addr }) => unit_addr === host)
    if (!user || !returned?.url) return
    const answer = readUnits(returned.url, user, undefined, true)
    answer.then((unit) => dispatch({ type: 'UNITS_POLLED', payload: [unit] })).catch(() => {})
  })
  useEffect(() => {
    const returned = formerlyFailed.current.filter((host) => !failedHosts.includes(host))
    formerlyFailed.current = failedHosts
    for (const host of returned) askWhoIsBack(host)
  }, [failedHosts])
}
