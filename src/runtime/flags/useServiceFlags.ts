import { useEffect, useRef, useState } from 'react'
import { isDeepEqual } from '@/lib/equality'
import type { FlagMap } from './flagClient'
import type { FlagServiceAccess } from './flagService'
import type { SegmentationValues } from './segmentation'

const FIRST_ANSWER_LIMIT_MS = 1500

/** `undefined` while the first answer is awaited; "local" when the flags file's values apply. */
type ServiceFlags = FlagMap | 'local' | undefined

/**
 * The flag service's values. New attributes need a new connection, and the present one stays in
 * charge until that has answered: a moment without flags would tear down the open page.
 */
export function useServiceFlags(access?: FlagServiceAccess, values?: SegmentationValues) {
  const [flags, setFlags] = useState<ServiceFlags>()
  const closeInCharge = useRef<() => void>(undefined)
  const closeAwaited = useRef<() => void>(undefined)

  useEffect(() => {
    if (!access) return
    let closeConnection: (() => void) | undefined
    let isClosed = false
    const close = () => {
      isClosed = true
      closeConnection?.()
    }
    const isInCharge = () => closeInCharge.current === close

    function onFlags(next: FlagMap) {
      if (!isInCharge()) closeInCharge.current?.()
      closeInCharge.current = close
      setFlags((present) => (isDeepEqual(present, next) ? present : next))
    }
    function onFailed() {
      if (closeInCharge.current && !isInCharge()) return
      console.warn('Using locally defined features')
      setFlags('local')
    }

    closeAwaited.current = close
    import('./flagService')
      .then(({ connectFlagService }) => {
        if (!isClosed) closeConnection = connectFlagService(access, values, { onFlags, onFailed })
      })
      .catch(onFailed)
    return () => {
      if (!isInCharge()) close()
    }
  }, [access, values])

  const isFirstAnswerAwaited = access !== undefined && flags === undefined
  useEffect(() => {
    if (!isFirstAnswerAwaited) return
    const timer = setTimeout(() => {
      console.warn(`FeatureHub not ready within ${FIRST_ANSWER_LIMIT_MS}, using local context`)
      closeAwaited.current?.()
      setFlags('local')
    }, FIRST_ANSWER_LIMIT_MS)
    return () => clearTimeout(timer)
  }, [isFirstAnswerAwaited])

  useEffect(() => {
    if (!access) return
    return () => {
      console.warn('FeatureHub: Context unmounting. Terminating connection!')
      closeInCharge.current?.()
    }
  }, [access])

  return access ? flags : 'local'
}
