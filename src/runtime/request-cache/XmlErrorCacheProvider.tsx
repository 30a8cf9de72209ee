import { type ReactNode, useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { SWRConfig } from 'swr'
import { notification } from '@/design/foundation/notifications/notification'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { isXmlError, translateXmlErrorCode } from '@/unit/wire/xmlError'

/** Reports every cached read that a unit refuses. Other failures are left to the screen that asked. */
export function XmlErrorCacheProvider({ children }: { children?: ReactNode }) {
  const onError = useShowXmlError()
  const config = useMemo(() => ({ onError }), [onError])
  return <SWRConfig value={config}>{children}</SWRConfig>
}

/** Gives a call that shows an `XmlError` as a notice, and ignores any other failure. */
export function useShowXmlError(): (error: unknown) => void {
  const { t } = useTranslation()
  const theme = useTheme()
  return useCallback(
    (error) => {
      if (!isXmlError(error)) return
      const description = error.displayError(translateXmlErrorCode(t))
      // The polls of a page are all refused at once; the key makes one notice of them.
      notification.error({ key: description, message: t('t900'), description, duration: 5, theme })
    },
    [t, theme],
  )
}
