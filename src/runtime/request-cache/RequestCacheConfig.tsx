import { type PropsWithChildren, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { type Middleware, SWRConfig, type SWRConfiguration } from 'swr'
import { notification } from '@/design/foundation/notifications/notification'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { logoutUser } from '@/unit/session/logout'
import { bindToLogin } from '@/unit/wire/loginNumber'
import { isSessionLost } from '@/unit/wire/xmlError'
import { INITIAL_SCADA_STORAGE, useSCADA } from '../graphics-storage/SCADAProvider'
import { useAuthDispatch } from '../session/AuthProvider'
import { skipSessionUpdateMiddleware } from './requestOptions'
import { useShowXmlError } from './XmlErrorCacheProvider'

/** The rules of every cached read. An error that is not the unit's is left to the asking screen. */
export function RequestCacheConfig({ children }: PropsWithChildren) {
  const { t } = useTranslation()
  const theme = useTheme()
  const authDispatch = useAuthDispatch()
  const { scadaDispatch } = useSCADA()
  const showXmlError = useShowXmlError()

  const options = useMemo<SWRConfiguration>(
    () => ({
      use: [skipSessionUpdateMiddleware, disownFormerLogins],
      revalidateIfStale: false,
      revalidateOnFocus: false,
      shouldRetryOnError: true,
      // Shorter than the fastest poll, which would otherwise skip every second turn.
      dedupingInterval: 500,
      onError(error) {
        if (!isSessionLost(error)) return showXmlError(error)
        scadaDispatch({ type: 'SET_SCADA_STORAGE', payload: INITIAL_SCADA_STORAGE })
        logoutUser(authDispatch)
        // A login page that is still waiting for the site to load would wait for ever.
        authDispatch({ type: 'LOGIN_USER_ERROR', payload: 't2100' })
        // Several polls can learn it at once; the key makes one notice of them.
        notification.error({ key: 'session-lost', message: t('t2100'), duration: 5, theme })
      },
    }),
    [t, theme, authDispatch, scadaDispatch, showXmlError],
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
