import { useCallback, useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { bindToLogin } from '@/unit/wire/loginNumber'
import { isSessionLost } from '@/unit/wire/xmlError'
import { describeFailure, useNotices } from '../hooks/useNotices'
import { useLostSessionLogout } from './lostSession'

export interface UserCommandOptions<Arguments extends unknown[], Result> {
  onSuccess?: (result: Result, ...args: Arguments) => void
  /** After the notice. Not for a lost session that ends the login. */
  onFailure?: (error: unknown, ...args: Arguments) => void
  /**
   * The notice's text, as a message key or finished; where it gives none, the usual reason. `false`
   * for a screen that shows `error` itself.
   */
  failureNotice?: false | ((error: unknown) => string | undefined)
  /** For such a screen: the notice's text when the user has left it before the failure came. */
  noticeAfterLeaving?: string
  /** A lost session is a failure like any other, and the user stays logged in. */
  declinesLogout?: boolean
  /** For one hook that serves many things, such as the rows of a list: no call is dropped. */
  allowsOverlap?: boolean
}

export interface UserCommand<Arguments extends unknown[]> {
  /** Tells whether it succeeded; never fails. Stays the same function. */
  run: (...args: Arguments) => Promise<boolean>
  isRunning: boolean
  /** Why the last run failed; gone when the next one starts. */
  error: unknown
}

/**
 * An operation on a unit that the user starts. A call during a run is dropped, so a double click
 * or an effect in strict mode runs it once. The outcome is told also when the screen has been left,
 * but not to a later login.
 */
export function useUserCommand<Arguments extends unknown[], Result>(
  operation: (...args: Arguments) => Promise<Result>,
  options: NoInfer<UserCommandOptions<Arguments, Result>> = {},
): UserCommand<Arguments> {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const logOut = useLostSessionLogout()
  const [isRunning, setRunning] = useState(false)
  const [error, setError] = useState<unknown>()
  const runs = useRef(0)
  const hasLeft = useRef(false)
  useLayoutEffect(() => {
    hasLeft.current = false
    return () => {
      hasLeft.current = true
    }
  }, [])

  function fail(error: unknown, args: Arguments) {
    const { failureNotice, noticeAfterLeaving, declinesLogout, onFailure } = options
    setError(error)
    if (isSessionLost(error) && !declinesLogout) return logOut()
    if (failureNotice !== false) showError(failureNotice?.(error) ?? describeFailure(error, t))
    else if (noticeAfterLeaving && hasLeft.current) showError(noticeAfterLeaving)
    onFailure?.(error, ...args)
  }

  const latest = useRef({ operation, options, fail })
  useLayoutEffect(() => {
    latest.current = { operation, options, fail }
  })

  const run = useCallback(async (...args: Arguments) => {
    if (runs.current > 0 && !latest.current.options.allowsOverlap) return false
    const isSameLogin = bindToLogin()
    runs.current += 1
    setRunning(true)
    setError(undefined)

    let result: Result
    try {
      result = await latest.current.operation(...args)
    } catch (error) {
      end()
      if (isSameLogin()) latest.current.fail(error, args)
      return false
    }
    end()
    if (!isSameLogin()) return false
    latest.current.options.onSuccess?.(result, ...args)
    return true

    // Before the callbacks, which may start the next run.
    function end() {
      runs.current -= 1
      setRunning(runs.current > 0)
    }
  }, [])

  return { run, isRunning, error }
}
