import { type PropsWithChildren, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { SWRConfig, type SWRConfiguration } from 'swr'
import { notification } from '@/design/foundation/notifications/notification'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { logoutUser } from '@/unit/session/logout'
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
      use: [skipSessionUpdateMiddleware],
      revalidateIfStale: false,
      revalidateOnFocus: false,
      shouldRetryOnError: true,
      // Shorter than the fastest poll, which would otherwise skip every second turn.
      dedupingInterval: 500,
      onError(error) {
        if (!isSessionLost(error)) return showXmlError(error)
        scadaDispatch({ type: 'SET_SCADA_STORAGE', payload: INITIAL_SCADA_STORAGE })
        logoutUser(authDispatch)
        // All open polls learn it at once; the key makes one notice of them.
        notification.error({ key: 'session-lost', message: t('t2100'), duration: 5, theme })
      },
    }),
    [t, theme, authDispatch, scadaDispatch, showXmlError],
  )
  return <SWRConfig value={options}>{children}</SWRConfig>
}
