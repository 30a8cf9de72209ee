import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { ERROR_NOTICE } from '../window/useFailureNotice'
import { useWizardSignal } from '../window/useWizardSignal'

/** What a failed read says: a message key, and the test id of its notice. */
export interface ReadFailure {
  text: string
  testId?: string
}

/** Runs `start` when the step opens: once, also in strict mode. */
export function useOnOpen(start: () => Promise<boolean>) {
  const hasStarted = useRef(false)
  const startOnce = useEffectEvent(() => {
    if (!hasStarted.current) void start()
    hasStarted.current = true
  })
  useEffect(() => startOnce(), [])
}

/** Tells of a failed read, unless its step has been left. */
export function useShowReadFailure() {
  const { showError } = useNotices()
  const getSignal = useWizardSignal()
  return ({ text, testId }: ReadFailure) => {
    if (!getSignal().aborted) showError(text, { ...ERROR_NOTICE, testId })
  }
}

/**
 * A read for `PollDisplay` that goes round the request cache: the same list stands for another
 * controller in the next run. After a failure it holds nothing, so no old value can be written back.
 */
export function useStepRead<Data>(read: () => Promise<Data>, failure: ReadFailure) {
  const showFailure = useShowReadFailure()
  const [data, setData] = useState<Data>()
  const turns = useRef(0)

  const { run, error } = useUserCommand(
    async () => {
      const turn = ++turns.current
      const answer = await read()
      if (turn === turns.current) setData(answer)
    },
    {
      allowsOverlap: true,
      failureNotice: false,
      onFailure() {
        setData(undefined)
        showFailure(failure)
      },
    },
  )
  useOnOpen(run)

  return {
    data,
    error,
    isRefreshing: false,
    refresh: async () => void (await run()),
    /** For an accepted write. A read that was sent before it is out of date. */
    patch(change: (data: Data) => Data) {
      turns.current += 1
      setData((held) => held && change(held))
    },
  }
}
