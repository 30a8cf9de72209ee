import { usePoll } from '@/runtime/request-cache/usePoll'
import { PreferredUrl } from '@/unit/session/appState'
import { credentialsOf, type LoginUser } from '@/unit/session/user'
import { fetchPreferredHomeScreen } from '@/unit/site/homeScreen'

/** The unit's home-screen setting; the dashboard for as long as it is not known. */
export function usePreferredHomeScreen(url: string, user: LoginUser | null | undefined) {
  const { data, mutate } = usePoll(
    user ? (['fetchPreferredHomeScreen', url, credentialsOf(user)] as const) : null,
    ([, ...request]) => fetchPreferredHomeScreen(...request),
    { readsOnFocus: true },
  )
  return { iVal: data ?? PreferredUrl.Home, mutate }
}
