import { useEffect, useEffectEvent } from 'react'
import { type NoticeOptions, useNotices } from '@/runtime/hooks/useNotices'
import { isSessionLost } from '@/unit/wire/xmlError'

export const ERROR_NOTICE = { title: 't17', seconds: 3 }

/** Tells once that a read has begun to fail. A lost session has its own notice. */
export function useFailureNotice(error: unknown, text: string, options?: NoticeOptions) {
  const { showError } = useNotices()
  const hasFailed = Boolean(error) && !isSessionLost(error)
  const show = useEffectEvent(() => showError(text, { ...ERROR_NOTICE, ...options }))
  useEffect(() => {
    if (hasFailed) show()
  }, [hasFailed])
}
