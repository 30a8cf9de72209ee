import { useState } from 'react'
import { useDevicesByCombo } from '@/runtime/devices/useDevicesByCombo'
import { hasComboList } from '@/unit/devices/comboLists'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { ComboCode } from '@/unit/devices/enumerations'
import { chooseDevice, forgetsDevice, isSameDevice } from '@/unit/menus/menuDevice'
import type { ConfigurationMenuItem } from '@/unit/menus/menuItem'
import type { UnitRecord } from '@/unit/site/unitRecord'

export interface MenuDevice {
  device?: DeviceRecord
  /** The devices are not known: nothing may be read for one yet. */
  isPending?: boolean
}

/**
 * The device of one level of the menus. It stays from tab to tab; a tab with another kind of device
 * has its own, and one without a selector goes on with the last, or with that of the level above.
 */
export function useMenuDevice(
  unit: UnitRecord,
  menuId: string,
  tab: ConfigurationMenuItem | undefined,
  above: MenuDevice,
) {
  const { combo, stype } = tab ?? {}
  const { devices, isLoading, error, isRefreshing, refresh } = useDevicesByCombo({
    unit,
    combo,
    stype,
  })
  const hasSelector = hasComboList(combo, stype)

  const [held, setHeld] = useState({ menuId, chosen: [] as DeviceRecord[] })
  const forgets = forgetsDevice(menuId)
  const chosen = forgets && held.menuId !== menuId ? [] : held.chosen
  const candidates = above.device && !forgets ? [...chosen, above.device] : chosen
  const device = hasSelector
    ? chooseDevice(menuId, devices, candidates)
    : // The sensitivity levels are no devices of the unit: only their own menu knows them.
      candidates.find((candidate) => candidate.combo !== ComboCode.COMBO_SENS)

  function setDevice(next: DeviceRecord | undefined) {
    const others = chosen.filter((one) => !isSameDevice(one, next))
    setHeld({ menuId, chosen: next ? [next, ...others] : others })
  }

  // The first device, shown without a click, is the user's choice for the next tab as well.
  if (hasSelector && device && !isSameDevice(device, chosen[0])) setDevice(device)
  else if (held.menuId !== menuId) setHeld({ menuId, chosen })

  // Asked for no device, a unit answers for one of its own choice, and would be written blindly.
  const isUnread = Boolean(error) && !device
  const isPending = hasSelector
    ? isLoading || isUnread
    : !device && !forgets && Boolean(above.isPending)
  return { device, setDevice, isPending, hasFailed: isUnread && !isRefreshing, retry: refresh }
}
