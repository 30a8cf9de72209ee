import { useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import useSWR from 'swr'
import { flattenItems } from '@/lib/trees'
import { fetchDevicesByType, GET_DEVICES_BY_TYPE } from '@/unit/devices/deviceLists'
import type { DeviceNode, DeviceRecord } from '@/unit/devices/deviceRecord'
import { groupDevicesByType, removeInvalidGroupItems } from '@/unit/devices/deviceTrees'
import type { DeviceTypeName } from '@/unit/devices/deviceTypes'
import type { RequestOptions } from '../request-cache/requestOptions'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'
import { useUnit } from '../site/UnitProvider'

/**
 * The devices of one kind on all units, as a tree (`groupedDevices`) and as its nodes in display
 * order (`devicesByType`). Both keep their identity while the polls bring the same data.
 */
export function useDevicesByType(
  deviceType: DeviceTypeName | null | undefined,
  options?: RequestOptions<DeviceRecord[]>,
) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units } = useUnit()
  const read = useMemo<DeviceRead | null>(
    () => (deviceType && units.length > 0 ? [url, deviceType, user, units] : null),
    [url, deviceType, user, units],
  )

  const { data, error, isLoading, mutate } = useSWR<DeviceRecord[], Error, CacheKey | null>(
    read && [GET_DEVICES_BY_TYPE, ...read],
    ([, ...deviceRead]) => fetchDevicesByType(deviceRead),
    options,
  )

  const groupedDevices = useMemo(() => {
    const tree = deviceType && data ? groupDevicesByType(deviceType, data) : []
    return deviceType === 'misc' ? presentMiscGroups(tree, t) : tree
  }, [deviceType, data, t])

  const devicesByType = useMemo<DeviceNode[]>(
    () => flattenItems(groupedDevices).map(({ items: _, ...node }) => node),
    [groupedDevices],
  )

  /** A read that the user asked for, so it counts as activity. It fails when the read does. */
  const refetchDevices = useCallback(async () => {
    if (read) await mutate(fetchDevicesByType(read), { revalidate: false })
  }, [read, mutate])

  return {
    devicesByType,
    groupedDevices,
    isLoadingGroupedDevices: isLoading,
    error,
    refetchDevices,
    mutate,
  }
}

type DeviceRead = Parameters<typeof fetchDevicesByType>[0]
type CacheKey = readonly [typeof GET_DEVICES_BY_TYPE, ...DeviceRead]

function presentMiscGroups(groups: DeviceNode[], translate: (key: string) => string): DeviceNode[] {
  return removeInvalidGroupItems(groups)
    .filter((group) => group.items?.length)
    .map((group) => (group.nameKey ? { ...group, name: translate(group.nameKey) } : group))
}
