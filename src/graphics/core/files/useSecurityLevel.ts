/*
 * Polls the security level of the first unit in the site's list, which counts as the login unit.
 */
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { readSecurityLevel } from '@/unit/graphics/files/securityLevel'

/** The login unit's security level; nothing until it is known. */
export function useSecurityLevel(): string | undefined {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const [loginUnit] = useUnit().units
  // The leading label is dropped before the read; what follows has to keep the order of
  // `readSecurityLevel`'s parameters.
  const { data } = usePoll(
    user && loginUnit && ['security level', url, loginUnit, user],
    ([, ...read]) => readSecurityLevel(...read),
    { skipsRetries: true },
  )
  return data ?? undefined
}
