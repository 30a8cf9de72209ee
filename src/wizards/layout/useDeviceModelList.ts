import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { fetchDeviceModelList } from '@/unit/layout/commands'
import type { DeviceModelClass } from '@/unit/layout/enumerations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useFailureNotice } from '../window/useFailureNotice'

/** A unit's models change only with its device files, so going back and forth reads them once. */
const FRESH_FOR_MS = 10 * 60_000

export function useDeviceModelList(
  modelClass: DeviceModelClass,
  unit: UnitRecord,
  failureText = 't3364',
  noticeTestId?: string,
) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const poll = usePoll(
    user && ['device models', url, user, modelClass, unit],
    ([, ...key]) => fetchDeviceModelList(key),
    { skipsRetries: true, freshForMs: FRESH_FOR_MS },
  )
  // A failure that is left from an earlier visit is being tried again.
  useFailureNotice(!poll.isRefreshing && poll.error, failureText, { testId: noticeTestId })
  return { deviceModelList: poll.data, poll }
}
