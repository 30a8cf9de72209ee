import { useLocation } from 'react-router'
import { PageKey } from '@/unit/menus/enumerations'
import { fetchPollingSuspension } from '@/unit/site/pollingSuspension'
import { useIsAnyModalOpen } from '../modals/ModalProvider'
import { usePoll } from '../request-cache/usePoll'
import { useAuth } from '../session/AuthProvider'
import { useIsInstallationVersionAtLeast41 } from '../session/useIsInstallationVersionAtLeast41'
import { useXmlUrl } from '../session/useXmlUrl'

/** Whether the unit at `url` has stopped polling its devices, so that its values may be old. */
export function usePollingSuspended(url: string, skipSessionUpdate: boolean, enabled: boolean) {
  const { user } = useAuth()
  const { pathname } = useLocation()
  const isInDatabaseDialog = useIsAnyModalOpen() && pathname === PageKey.DATABASE

  const { data } = usePoll(
    user && enabled && !isInDatabaseDialog
      ? (['polling status', url, user, skipSessionUpdate] as const)
      : null,
    ([, url, user, skipSessionUpdate]) => fetchPollingSuspension(url, user, skipSessionUpdate),
    { intervalMs: 15_000 },
  )
  return Boolean(Number(data?.enabled))
}

/** The watch that every page shares. */
export function useIsLoginUnitPollingSuspended() {
  return usePollingSuspended(useXmlUrl().url, true, useIsInstallationVersionAtLeast41())
}
