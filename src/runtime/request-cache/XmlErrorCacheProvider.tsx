import { type ReactNode, useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { SWRConfig } from 'swr'
import { isXmlError } from '@/unit/wire/xmlError'
import { describeFailure, useNotices } from '../hooks/useNotices'

/** Reports every cached read that a unit refuses. Other failures are left to the screen that asked. */
export function XmlErrorCacheProvider({ children }: { children?: ReactNode }) {
  const onError = useShowXmlError()
  const config = useMemo(() => ({ onError }), [onError])
  return <SWRConfig value={config}>{children}</SWRConfig>
}

/** Gives a call that shows an `XmlError` as a notice, and ignores any other failure. */
export function useShowXmlError(): (error: unknown) => void {
  const { t } = useTranslation()
  const { showError } = useNotices()
  return useCallback(
    (error) => {
      if (isXmlError(error)) showError(describeFailure(error, t))
    },
    [t, showError],
  )
}
