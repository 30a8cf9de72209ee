/*
 * Carries out what an accepted write means outside the changed row: the preferred start page,
 * device names shown elsewhere, the user's login, the history archive and the page of an edited
 * point. The hook gathers the contexts and reads it needs and returns one async function, to be
 * called with the item, the change, the list and the unit's reply once the write is through. Its
 * steps check their own conditions, so one save may trigger several. On an equipment page it ends
 * by following a moved point or marking the equipment as modified.
 */
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { useDevicesByCombo } from '@/runtime/devices/useDevicesByCombo'
import { useUnitDevices } from '@/runtime/devices/useDevicesByType'
import { useEquipment } from '@/runtime/equipment/EquipmentProvider'
import { useNotices } from '@/runtime/hooks/useNotices'
import { routes } from '@/runtime/routing/routes'
import { useApp } from '@/runtime/session/AppStateProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { buildDeviceKey, buildEquipmentId } from '@/unit/devices/deviceIds'
import { isbdPtSelected } from '@/unit/menus/enumerations'
import { downloadHistoryArchive } from '@/unit/menus/historyArchive'
import { isCurrentUserPasswordItem, maskPassword } from '@/unit/menus/itemAccess'
import type { ItemChange } from '@/unit/menus/itemChanges'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import {
  isDeviceNameItem,
  isEquipmentPath,
  isHomeScreenItem,
  NAME_TOKENS,
} from '@/unit/menus/listRules'
import type { ListChoice, TargetList } from '@/unit/menus/listTarget'
import type { WriteReply } from '@/unit/menus/listWrite'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { splitMenuId } from '@/unit/menus/menuItem'
import { NetworkNodeType } from '@/unit/menus/networkPoints'
import { findMiscPointAddress, getPointAddress } from '@/unit/menus/pointAddresses'
import { BD_PT_TOKEN } from '@/unit/menus/specialItems'
import { PreferredUrl } from '@/unit/session/appState'
import { isLoginUnit } from '@/unit/site/storedUnits'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'

/**
 * The new password is passed as typed, not masked, and is empty when the change had no ival.
 */
export type OnPasswordUpdated = (isCurrentUser: boolean, newPassword: string) => void

/** Gives what follows an accepted write beyond its own row. That fails only for the archive. */
export function useAfterSave(
  { unit, tab, device }: ListChoice,
  onPasswordUpdated?: OnPasswordUpdated,
) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const [, appDispatch] = useApp()
  const { dispatch: equipmentDispatch } = useEquipment()
  const isOnDevicePage = isEquipmentPath(useLocation().pathname)
  const followPoint = useFollowPoint()
  const { showWarning } = useNotices()

  // This read and the next are held for their refresh; their data is not used here, and the first
  // read of the tree is skipped.
  const tree = useUnitDevices(device?.deviceType, unit, { skipsFirstRead: true }).poll
  // An equipment page passes no unit, as opposed to the pages whose bar offers a device select.
  const selector = useDevicesByCombo({
    unit: isOnDevicePage ? undefined : unit,
    combo: tab?.combo,
    stype: tab?.stype,
  })
  const archive = useUserCommand(downloadHistoryArchive, {
    failureNotice: () => 't3808',
    allowsOverlap: true,
  })

  return async (
    item: ConfigurationItem,
    change: ItemChange,
    list: TargetList,
    reply: WriteReply,
  ) => {
    if (isHomeScreenItem(list.menuId, item, list.items)) {
      // Goes by the value in the reply, not the one that was sent. A value that matches no known
      // screen falls back to Home.
      const payload = Object.values(PreferredUrl).find((screen) => screen === reply.ival)
      appDispatch({ type: 'SET_PREFERRED_URL', payload: payload ?? PreferredUrl.Home })
    }
    // Neither refresh is awaited, so a slow device list does not hold up the save.
    if (NAME_TOKENS.includes(item.token)) void tree.refresh()
    if (isDeviceNameItem(list.menuId, item)) void selector.refresh()

    if (isCurrentUserPasswordItem(item, list.items, maskPassword(change.ival), user)) {
      // The callback is told only when the unit is one that the login belongs to; for another unit
      // a warning naming it is shown instead.
      if (isLoginUnit(list.unit)) onPasswordUpdated?.(true, change.ival ?? '')
      else showWarning(t('t4691', { unit: getUnitLabelText(list.unit) }))
    }
    if (splitMenuId(list.menuId).tableAddress === ConfigurationMenuId.HISTORY_ARCHIVE) {
      const unitUrl = getUnitUrl(url, list.unit)
      const isSaved = await archive.run([reply.archive_files, user, unitUrl, list.unit, t])
      // Throwing makes the save reject, and the steps below are skipped, although the unit has
      // accepted the write.
      if (!isSaved) throw new Error(t('t3808'))
    }

    if (!isOnDevicePage) return
    if (item.token === BD_PT_TOKEN) {
      await followPoint(item, list)
      // The user has been sent to the list by then, so the equipment is not marked as modified.
      if (item.iotype === NetworkNodeType.NODE_TYPE_CALC) return
    }
    equipmentDispatch({ type: 'SET_VALUE_MODIFIED', payload: true })
  }
}

/** A point's page has the point's address in its path, and so is gone once that was changed. */
function useFollowPoint() {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const navigate = useNavigate()
  const { pathname, search } = useLocation()
  // Holds the path on screen now, while pathname in the function below stays that of the render in
  // which the save began. The cleanup empties it, so after unmounting the two no longer match and
  // no navigation happens.
  const shownPath = useRef<string>(undefined)
  useEffect(() => {
    shownPath.current = pathname
    return () => {
      shownPath.current = undefined
    }
  }, [pathname])

  return async (item: ConfigurationItem, { unit, device }: TargetList) => {
    if (!device?.deviceType) return
    const { listPath, showSettings } = routes.pages.equipment
    const query = new URLSearchParams(search)
    const go = (path: string, replace: boolean) =>
      // Whoever has moved on meanwhile is not fetched back.
      shownPath.current === pathname && navigate(`${path}?${query}`, { replace })

    // Leads to the list of the device's type. The entry is added and not replaced, so Back returns
    // to the point.
    if (item.iotype === NetworkNodeType.NODE_TYPE_CALC) {
      query.set('device_type', device.deviceType)
      return go(listPath, false)
    }
    // The address found by the lookup comes first; the one derived from the item is used only when
    // that gives null or undefined.
    const address = (await findMiscPointAddress(url, unit, user, device)) ?? getPointAddress(item)
    // The new address is spread last, so it overrides the old address parts of the device while
    // the rest of the record is kept.
    const equipmentId = buildEquipmentId(
      buildDeviceKey({ ...device, ...address }),
      device.deviceType,
    )
    query.set(isbdPtSelected, 'true')
    // Replaces the history entry, since Back would otherwise lead to the path with the former
    // address.
    return go(showSettings(equipmentId), true)
  }
}
