import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { flattenItems } from '@/lib/trees'
import { fetchDevicesByType, GET_DEVICES_BY_TYPE } from '@/unit/devices/deviceLists'
import type { DeviceNode, DeviceRecord } from '@/unit/devices/deviceRecord'
import { groupDevicesByType, removeInvalidGroupItems } from '@/unit/devices/deviceTrees'
import type { DeviceTypeName } from '@/unit/devices/deviceTypes'
import { getDeviceCounts, type UnitRecord } from '@/unit/site/unitRecord'
import { useKept } from '../hooks/useKept'
import { type PollOptions, usePoll } from '../request-cache/usePoll'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'
import { type UnitPollOptions, useUnitPolls } from '../site/useUnitPolls'

type Kind = DeviceTypeName | null | undefined

/** For a screen that is opened from the live list: what that has just read is not read again. */
export const TRUSTS_LIVE_LIST = { freshForMs: 6000 }

/**
 * The devices of one kind on all units, as a tree (`groupedDevices`) and as its nodes in display
 * order (`devicesByType`). Both keep their identity while the polls bring the same data. Each unit
 * is read by itself, so that one that is away takes no other's devices with it: draw `pollers`.
 */
export function useDevicesByType(deviceType: Kind, options: UnitPollOptions = {}) {
  const polls = useUnitPolls<ListKey, DeviceRecord[]>(useListKey(deviceType), readList, options)
  const { pollers, answers, unreadUnits, isWaiting, isFailing, isRefreshing, refresh } = polls

  const records = useMemo(() => [...answers.values()].flat(), [answers])
  const groupedDevices = useTree(deviceType, records)
  const devicesByType = useMemo<DeviceNode[]>(
    () => flattenItems(groupedDevices).map(({ items: _, ...node }) => node),
    [groupedDevices],
  )
  const isLoading = Boolean(deviceType) && isWaiting && devicesByType.length === 0

  return {
    pollers,
    devicesByType,
    groupedDevices,
    isLoadingGroupedDevices: isLoading,
    unreadUnits,
    /** Absent while a unit's first answer is outstanding: the list is not whole yet. */
    readAt: isWaiting ? undefined : polls.readAt,
    refetchDevices: refresh,
    /** For `PollDisplay`. */
    poll: { data: isLoading ? undefined : devicesByType, error: isFailing, isRefreshing, refresh },
  }
}

/**
 * One unit's share of `useDevicesByType`, from the same entry of the cache. The tree stays while the
 * unit is read again.
 */
export function useUnitDevices(
  deviceType: Kind,
  unit: UnitRecord | undefined,
  options?: PollOptions<DeviceRecord[]>,
) {
  const key = useListKey(deviceType)
  const poll = usePoll(
    key && unit && ([...key, unit, getDeviceCounts(unit)] as const),
    readList,
    options,
  )
  const devices = useKept(poll.data, `${unit?.unit_addr} ${deviceType}`)
  return { groupedDevices: useTree(deviceType, devices), poll }
}

function useListKey(deviceType: Kind) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  return deviceType && ([GET_DEVICES_BY_TYPE, url, deviceType, user] as const)
}

type ListKey = NonNullable<ReturnType<typeof useListKey>>

function readList(
  [, url, deviceType, user, unit]: readonly [...ListKey, UnitRecord, ...unknown[]],
  isBackground: boolean,
) {
  return fetchDevicesByType([url, deviceType, user, [unit], isBackground])
}

function useTree(deviceType: Kind, records: DeviceRecord[] | undefined) {
  const { t } = useTranslation()
  return useMemo(() => {
    const tree = deviceType && records ? groupDevicesByType(deviceType, records) : []
    return deviceType === 'misc' ? presentMiscGroups(tree, t) : tree
  }, [deviceType, records, t])
}

function presentMiscGroups(groups: DeviceNode[], translate: (key: string) => string): DeviceNode[] {
  return removeInvalidGroupItems(groups)
    .filter((group) => group.items?.length)
    .map((group) => (group.nameKey ? { ...group, name: translate(group.nameKey) } : group))
}
