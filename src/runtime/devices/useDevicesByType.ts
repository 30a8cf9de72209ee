import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { flattenItems } from '@/lib/trees'
import { fetchDevicesByType, GET_DEVICES_BY_TYPE } from '@/unit/devices/deviceLists'
import type { DeviceNode, DeviceRecord } from '@/unit/devices/deviceRecord'
import { groupDevicesByType, removeInvalidGroupItems } from '@/unit/devices/deviceTrees'
import type { DeviceTypeName } from '@/unit/devices/deviceTypes'
import { type PollOptions, usePoll } from '../request-cache/usePoll'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'
import { useUnit } from '../site/UnitProvider'

/**
 * The devices of one kind on all units, as a tree (`groupedDevices`) and as its nodes in display
 * order (`devicesByType`). Both keep their identity while the polls bring the same data.
 */
export function useDevicesByType(
  deviceType: DeviceTypeName | null | undefined,
  options?: PollOptions<DeviceRecord[]>,
) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units } = useUnit()

  const key =
    deviceType && units.length > 0 && ([GET_DEVICES_BY_TYPE, url, deviceType, user, units] as const)
  const poll = usePoll(
    key,
    ([, ...read], isBackground) => fetchDevicesByType([...read, isBackground]),
    options,
  )
  const { data, error } = poll

  const groupedDevices = useMemo(() => {
    const tree = deviceType && data ? groupDevicesByType(deviceType, data) : []
    return deviceType === 'misc' ? presentMiscGroups(tree, t) : tree
  }, [deviceType, data, t])

  const devicesByType = useMemo<DeviceNode[]>(
    () => flattenItems(groupedDevices).map(({ items: _, ...node }) => node),
    [groupedDevices],
  )

  return {
    devicesByType,
    groupedDevices,
    isLoadingGroupedDevices: Boolean(key) && !data && !error,
    error,
    refetchDevices: poll.refresh,
    poll,
  }
}

function presentMiscGroups(groups: DeviceNode[], translate: (key: string) => string): DeviceNode[] {
  return removeInvalidGroupItems(groups)
    .filter((group) => group.items?.length)
    .map((group) => (group.nameKey ? { ...group, name: translate(group.nameKey) } : group))
}
