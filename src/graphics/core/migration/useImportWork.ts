import type { TFunction } from 'i18next'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { withTimeout } from '@/lib/withTimeout'
import { describeFailure } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import {
  DamagedFileError,
  isUnansweredRead,
  type MigrationSite,
} from '@/unit/graphics/migration/legacyViews'
import { UnreadPointsError } from '@/unit/graphics/points/matchPoints'
import { hasRefusedUser } from '@/unit/site/absentUnits'
import { getUnitLabelText, toUnitRecord } from '@/unit/site/unitRecord'
import { splitUrl } from '@/unit/wire/urls'
import { isUserRefused, isXmlError } from '@/unit/wire/xmlError'

export const PARSE_TIME_LIMIT_MS = 180_000
export const SYNC_TIME_LIMIT_MS = 800_000

interface Work<Result> {
  /** The key of the text that `isLoading` gives meanwhile. */
  loadingText?: string
  timeLimitMs: number
  /** The signal tells that nobody waits for the result any more. */
  operation: (site: MigrationSite, signal: AbortSignal) => Promise<Result>
  /** Not for a result that comes after the time limit. */
  onDone: (result: Result) => void
}

/** Runs the long steps of an import, one at a time. `error` has its message in the user's words. */
export function useImportWork() {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const site = useUnit()
  const { getFirstValidUrl: urlOf, getFirstValidUnitNetwork: unitNetworkOf } = site
  // With those that are not loaded: a plan with their points has to wait for them, too.
  const units = [...site.units, ...site.unreadNetworks.map(toUnitRecord)]
  const [loadingText, setLoadingText] = useState<string>()
  const [error, setError] = useState<Error | null>(null)
  const command = useUserCommand((step: () => Promise<void>) => step(), {
    failureNotice: false,
    onFailure(cause) {
      const { protocol } = splitUrl(url)
      const refusing = site.failedNetworks.filter((failed) => hasRefusedUser(failed, protocol))
      const hosts = refusing.map(({ network }) => network.addr)
      setError(toImportError(cause, t, hosts))
    },
  })

  const latest = useRef<AbortController>(undefined)
  useEffect(() => () => latest.current?.abort(), [])

  /** Never fails. */
  function run<Result>({ loadingText, timeLimitMs, operation, onDone }: Work<Result>) {
    return command.run(async () => {
      const controller = new AbortController()
      latest.current = controller
      setLoadingText(loadingText)
      try {
        const running = operation({ units, user, urlOf, unitNetworkOf }, controller.signal)
        onDone(await withTimeout(running, timeLimitMs, 't3101'))
      } finally {
        controller.abort()
        setLoadingText(undefined)
      }
    })
  }

  return { run, error, isLoading: loadingText ? t(loadingText) : null }
}

/** The refusing hosts are those that the user had no access to from the start. */
export function toImportError(
  cause: unknown,
  t: TFunction,
  refusingHosts: readonly string[] = [],
): Error {
  if (cause instanceof DamagedFileError) {
    return new Error(t('t4830', { filename: cause.filename }), { cause })
  }
  if (cause instanceof UnreadPointsError) {
    const hasNoAccess = isUserRefused(cause) || refusingHosts.includes(cause.unit.unit_addr)
    const reason = hasNoAccess
      ? t('t4692')
      : describeFailure(isXmlError(cause.cause) ? cause.cause : cause, t)
    return new Error(`${getUnitLabelText(cause.unit)}: ${reason}`, { cause })
  }
  return new Error(isUnansweredRead(cause) ? t('t3198') : describeFailure(cause, t), { cause })
}
