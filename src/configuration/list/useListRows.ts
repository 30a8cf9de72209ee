import { useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { useSWRConfig } from 'swr'
import { isDeepEqual } from '@/lib/equality'
import { getCacheId } from '@/runtime/request-cache/cacheKey'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { resolveDeviceListCombo } from '@/unit/menus/deviceSettings'
import { ListRefreshInterval } from '@/unit/menus/enumerations'
import type { ReadList } from '@/unit/menus/itemChanges'
import { getListRefreshInterval, isEquipmentPath } from '@/unit/menus/listRules'
import { fetchAllPages } from '@/unit/menus/listSearch'
import {
  fetchTargetList,
  identifyList,
  type ListChoice,
  type ListTarget,
  type TargetKey,
  type TargetList,
  toListTarget,
  withoutReadings,
} from '@/unit/menus/listTarget'
import { isNewerGeneration } from '@/unit/site/generations'
import { useConfigurationMenu } from '../state/ConfigurationMenuProvider'
import { useConfigurationModals } from '../state/ConfigurationModalContext'
import { useConfiguration } from '../state/ConfigurationProvider'

type Patch = (items: ReadList['items']) => ReadList['items']

/** What to read for the choice; nothing until that is known. */
export function useListTarget(choice: ListChoice): ListTarget | undefined {
  const { pathname } = useLocation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { foodGroup } = useConfigurationMenu()
  const target = toListTarget(choice, pathname, foodGroup?.index)

  const device = isEquipmentPath(pathname) && choice.device && withoutReadings(choice.device)
  const { data: rowsCombo } = usePoll(
    device && [
      'combo of a device list',
      [url, choice.unit, device, user],
      choice.tab,
      target.combo,
    ],
    ([, statusKey, tab, fallback]) => resolveDeviceListCombo(statusKey, tab, fallback),
  )
  if (!device) return target
  return rowsCombo === undefined ? undefined : { ...target, rowsCombo }
}

export function useListInterval() {
  return getListRefreshInterval(useLocation().pathname, isNewerGeneration(useUnit().units))
}

/**
 * Polls one page. Until the unit has answered for `target`, `list` is still the former target's,
 * and stale. The poll stands still behind a row's dialog and during a search.
 */
export function useListPoll(target: ListTarget | undefined, onAnswer: (list: TargetList) => void) {
  const keyOf = useTargetKey()
  const { mutate } = useSWRConfig()
  const { searchMode } = useConfigurationMenu()
  const { openModals } = useConfigurationModals()
  const [runningReads, setRunningReads] = useState(0)
  // Rows that the cache has kept from an earlier visit may be hours old: only an answer counts.
  const [answeredId, setAnsweredId] = useState<string>()

  const id = target && identifyList(target)
  if (answeredId !== undefined && answeredId !== id) setAnsweredId(undefined)
  const wasAnswered = id !== undefined && id === answeredId
  const isPaused = wasAnswered && (searchMode || openModals.length > 0)
  const poll = usePoll(
    target && !isPaused && keyOf(target),
    (key): Promise<TargetList> => {
      setRunningReads((count) => count + 1)
      return fetchTargetList(key).finally(() => setRunningReads((count) => count - 1))
    },
    { intervalMs: useListInterval(), keepsPreviousData: true, onAnswer },
  )

  const isOfTarget = poll.data !== undefined && identifyList(poll.data) === id
  const isCurrent = isOfTarget && (wasAnswered || !(poll.isRefreshing || poll.error))
  useEffect(() => {
    if (isCurrent) setAnsweredId(id)
  }, [isCurrent, id])

  return {
    poll,
    // Under the warning of a failed poll, another list's rows would pass for this one's.
    list: poll.error && !isOfTarget ? undefined : poll.data,
    isStale: !isCurrent,
    isUpdating: runningReads > 0,
    readAgain: async (list: TargetList) => (await fetchTargetList(keyOf(list))).items,
    /** Shows the change at once, drops the reads under way, and gives what is then read. */
    async patchRows(list: TargetList, patch: Patch) {
      const id = getCacheId(keyOf(list))
      const lay = (held?: TargetList) => held && { ...held, items: patch(held.items) }
      await mutate<TargetList>(id, lay, { revalidate: false })
      return (await mutate<TargetList>(id))?.items
    },
  }
}

/** Reads all pages of `list`, afresh for each search; without a list, nothing. */
export function useAllPages(list: TargetList | undefined) {
  const keyOf = useTargetKey()
  const [isIncomplete, setIncomplete] = useState(false)
  const poll = usePoll(
    list && ['all pages', keyOf(list), Number(list.multipage)],
    ([, key, pageCount]) => fetchAllPages(key, pageCount),
    {
      intervalMs: isIncomplete ? ListRefreshInterval.DEFAULT : 0,
      onAnswer: (answer) => setIncomplete(answer.isIncomplete),
    },
  )
  const found = poll.isRefreshing ? undefined : poll.data

  return {
    poll,
    pages: found?.pages,
    hasFailed: Boolean(poll.error || found?.isIncomplete),
    /** Reads again only when the patch cannot tell what the row holds now. */
    patchRows(written: TargetList, patch: Patch) {
      const patchPage = (held: TargetList) =>
        identifyList(held) === identifyList(written) ? { ...held, items: patch(held.items) } : held
      void poll.mutate((held) => held && { ...held, pages: held.pages.map(patchPage) }, {
        revalidate: isDeepEqual(patch(written.items), written.items),
      })
    },
  }
}

function useTargetKey() {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { cachedDevices } = useConfiguration()
  return ({ items: _, multipage: __, ...target }: ListTarget & Partial<TargetList>): TargetKey => [
    url,
    user,
    cachedDevices,
    target,
  ]
}
