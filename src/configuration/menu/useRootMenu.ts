/*
 * Polls for the entries of the root menu while the shared tree has none, and files the filtered
 * answer there. The caller gets no entries, only the state of the read and a way to repeat it.
 */
import { useLayoutEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { readConfigurationMenu } from '@/unit/menus/menuItem'
import { filterHiddenMenuItems, getMenuItems } from '@/unit/menus/menuTree'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useConfiguration } from '../state/ConfigurationProvider'
import { useMenuTree } from '../state/MenuTreeProvider'

/** Reads the root menu into the tree, once for each visit, from the first unit that gives it. */
export function useRootMenu(unit: UnitRecord, hiddenMenuItems: readonly string[]) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { rootMenuId, cachedDevices: visit } = useConfiguration()
  const { tree, learnMenu } = useMenuTree()
  const isKnown = getMenuItems(tree, rootMenuId).length > 0

  // The name and `visit` only tell keys apart; the rest are the arguments of
  // `readConfigurationMenu`, in order.
  const { data, error, isRefreshing, refresh } = usePoll(
    !isKnown && ['root menu', visit, url, unit, '', rootMenuId, user],
    async ([, , ...key]) => {
      const entries = await readConfigurationMenu(key)
      // Without this error an empty menu would count as neither known nor failed, and the spinner
      // would stay.
      if (entries.length === 0) throw new Error('The menu has no entries')
      return entries
    },
  )

  // `hiddenMenuItems` needs a stable identity, or this runs after each render.
  useLayoutEffect(() => {
    if (data) learnMenu(rootMenuId, { tabs: filterHiddenMenuItems(data, hiddenMenuItems, t) })
  }, [data, learnMenu, rootMenuId, hiddenMenuItems, t])

  // During a retry the old error is held back.
  return { isKnown, hasFailed: Boolean(error) && !isRefreshing, retry: refresh }
}
