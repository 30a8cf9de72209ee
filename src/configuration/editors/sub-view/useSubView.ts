import { useState } from 'react'
import { useSWRConfig } from 'swr'
import { useDevicesByCombo } from '@/runtime/devices/useDevicesByCombo'
import { getCacheId } from '@/runtime/request-cache/cacheKey'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import type { ReadList } from '@/unit/menus/itemChanges'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { NAME_TOKENS } from '@/unit/menus/listRules'
import { withoutReadings } from '@/unit/menus/listTarget'
import { findAgain } from '@/unit/menus/menuDevice'
import { readConfigurationMenu } from '@/unit/menus/menuItem'
import {
  fetchSubViewList,
  findSubViewDevice,
  type SubViewKey,
  type SubViewTarget,
} from '@/unit/menus/subView'
import type { UnitRecord } from '@/unit/site/unitRecord'
import type { PlaceChoice } from '../../list/selectors'
import type { ReadListItems, SaveListItem } from '../../rows/rowTypes'
import { useConfigurationAuth } from '../../rows/useConfigurationAuth'
import { useSaveListItem } from '../../rows/useSaveListItem'
import { useConfiguration } from '../../state/ConfigurationProvider'

/** What the user has picked. What is left out is the first of its kind, or the row's own device. */
export interface SubViewChoice extends PlaceChoice {
  tabId?: string
}

type SubViewPage = Awaited<ReturnType<typeof fetchSubViewList>>

/** Reads the table behind a row, afresh: its tabs, then the tab's devices, then one page of rows. */
export function useSubView(
  row: ConfigurationItem,
  unit: UnitRecord,
  choice: SubViewChoice,
  intervalMs?: number,
) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { activeMenuItem, cachedDevices } = useConfiguration()
  const { mutate } = useSWRConfig()
  // As it was at the opening: a new value in the row must not begin another list under an edit.
  const [parent] = useState(row)

  const tabs = usePoll(['tabs of a sub-view', [url, unit, '', parent.lta, user]], ([, key]) =>
    readConfigurationMenu(key),
  )
  const tab = tabs.data?.find(({ id }) => id === choice.tabId) ?? tabs.data?.[0]
  const selector = useDevicesByCombo({ unit, combo: tab?.combo, stype: tab?.stype })
  const { devices } = selector
  const device =
    (choice.device && findAgain(devices, choice.device)) ??
    findSubViewDevice(parent, devices, activeMenuItem)

  // Read without its device, or with one from an old list, the table would be another device's.
  const isPending = tabs.isRefreshing || selector.isLoading || selector.isRefreshing
  const lacksTabs = Boolean(tabs.error) || tabs.data?.length === 0
  const isBlocked = lacksTabs || Boolean(selector.error)
  const target: SubViewTarget | undefined =
    !tab || isPending || isBlocked
      ? undefined
      : {
          unit,
          parent,
          menuId: tab.id,
          device: device && withoutReadings(device),
          group: choice.group ?? '0',
          subgroup: choice.subgroup ?? '0',
          page: choice.page ?? '0',
          tabCombo: tab.combo,
          configuretype: tab.configuretype || '0',
          useparent: choice.device ? '0' : '1',
        }

  const keyOf = (read: SubViewTarget): SubViewKey => [url, user, cachedDevices, read]
  const idOf = (read: SubViewTarget | undefined) => getCacheId(read && keyOf(read))
  const rows = usePoll(target && keyOf(target), fetchSubViewList, {
    intervalMs,
    keepsPreviousData: true,
  })
  const isOfTarget = idOf(rows.data?.target) === idOf(target)
  const hasFailed = isBlocked || Boolean(rows.error)
  // Under the warning of a failed read, another page's rows would pass for this one's.
  const page = hasFailed && !isOfTarget ? undefined : rows.data
  const list: ReadList | undefined = page && { ...page.target, items: page.items }

  const write = useSaveListItem(async ({ items: _, ...written }, patch) => {
    const id = idOf(written as SubViewTarget)
    const lay = (held?: SubViewPage) => held && { ...held, items: patch(held.items) }
    await mutate<SubViewPage>(id, lay, { revalidate: false })
    return (await mutate<SubViewPage>(id))?.items
  })
  const save: SaveListItem = async (item, change, written) => {
    const reply = await write(item, change, written)
    if (NAME_TOKENS.includes(item.token)) void selector.mutate().catch(() => {})
    return reply
  }

  const readRows: ReadListItems = async ({ items: _, ...read }) =>
    (await fetchSubViewList(keyOf(read as SubViewTarget))).items

  /** By a row that deletes what the table is of. Gone, it has no rows. */
  const remove = (item: ConfigurationItem, written: ReadList) =>
    write(item, {}, written, async () => (await readRows(written)).length === 0)

  return {
    tabs: tabs.data ?? [],
    ...{ tab, devices, device, page, list, hasFailed, save, remove, readRows },
    ...useConfigurationAuth(tab, user),
    /** The rows are those of a former choice or opening: they may be shown, but not written. */
    isStale: !isOfTarget || rows.isRefreshing,
    isRetrying: hasFailed && (isPending || rows.isRefreshing),
    retry: () => (lacksTabs ? tabs : selector.error ? selector : rows).refresh(),
    readAgain: () => void rows.mutate(),
  }
}
