/*
 * Reads one page of a wizard's list in two steps: first the table's address, then the list at that
 * address. The second read waits for the first, and callers see both as one poll.
 */
import { type Poll, usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { readWizardList, readWizardTableAddress, type WizardList } from '@/unit/menus/wizardList'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useFreshRead } from './useFreshRead'

export type WizardListPoll = Omit<Poll<WizardList>, 'readAt'>

/** One page of a wizard's list. The table is looked up by its name, unless its address is given. */
export function useWizardTable(
  unit: UnitRecord,
  listIndex: string,
  tableName: string,
  tableAddress?: string,
  page?: string,
) {
  const { url } = useXmlUrl()
  const { user } = useAuth()

  const table = usePoll(
    user && !tableAddress && ['wizard table', url, unit, tableName, user],
    ([, ...key]) => readWizardTableAddress(...key),
    { skipsRetries: true, freshForMs: Number.POSITIVE_INFINITY },
  )
  // A given address wins and skips the lookup. Until there is one, the list's key is null and
  // nothing is read.
  const address = tableAddress || table.data
  const list = useFreshRead(
    user && address ? [url, unit, address, listIndex, user, page] : null,
    (key) => readWizardList(...key),
  )

  // Without an address the lookup's state is reported, so its error shows and refresh repeats the
  // lookup, not the list.
  const { error, isRefreshing, refresh } = address ? list : table
  const poll: WizardListPoll = {
    data: list.data,
    mutate: list.mutate,
    error,
    isRefreshing,
    refresh,
  }
  return { networkTableAddress: address, poll }
}
