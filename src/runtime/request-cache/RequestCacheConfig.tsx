import { type PropsWithChildren, useMemo } from 'react'
import { type Middleware, SWRConfig, type SWRConfiguration } from 'swr'
import { bindToLogin } from '@/unit/wire/loginNumber'
import { isSessionLost } from '@/unit/wire/xmlError'
import { useLostSessionLogout } from '../session/lostSession'
import { useShowXmlError } from './XmlErrorCacheProvider'

/** The rules of every cached read. An error that is not the unit's is left to the asking screen. */
export function RequestCacheConfig({ children }: PropsWithChildren) {
  const logOut = useLostSessionLogout()
  const showXmlError = useShowXmlError()

  const options = useMemo<SWRConfiguration>(
    () => ({
      use: [disownFormerLogins],
      revalidateIfStale: false,
      revalidateOnFocus: false,
      onError: (error) => (isSessionLost(error) ? logOut() : showXmlError(error)),
    }),
    [logOut, showXmlError],
  )
  return <SWRConfig value={options}>{children}</SWRConfig>
}

/** The cache reports a read whose screen is long gone: its refusal must not end the next login. */
const disownFormerLogins: Middleware = (useNext) =>
  function useDisownFormerLogins(key, fetcher, config) {
    async function read(...keys: unknown[]) {
      const isSameLogin = bindToLogin()
      try {
        return await fetcher?.(...keys)
      } catch (cause) {
        throw isSameLogin() ? cause : new Error('The login has ended', { cause })
      }
    }
    return useNext(key, fetcher && (read as typeof fetcher), config)
  }
