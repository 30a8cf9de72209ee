/*
 * Finds the devices behind data points by polling the site. One hook follows a single point at a
 * short interval; the other resolves all points of a view in one go and repeats that only while
 * the result has gaps. Both take address, user and units from `useDeviceSite` and put them in the
 * poll's key, so another login or site is another question.
 */
import { useMemo, useState } from 'react'
import { useSteady } from '@/runtime/hooks/useSteady'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { PointPlace } from '@/unit/graphics/nodes/liveNodes'
import {
  resolveDataPointDevice,
  resolveDataPointDevices,
} from '@/unit/graphics/values/pointDevices'
import { isNewerGeneration } from '@/unit/site/generations'
import { getDeviceCounts } from '@/unit/site/unitRecord'

const DEVICE_INTERVAL_MS = { newer: 2500, older: 5000 }
const GAP_INTERVAL_MS = 30_000

/** The device of the point that a details panel shows, kept fresh. */
export function useDataPointDevice(id: string | undefined, skipSessionUpdate = false) {
  const site = useDeviceSite()
  return usePoll(
    id && site.units.length > 0 ? ['point device', id, site, skipSessionUpdate] : null,
    ([, id, site, skipSessionUpdate]) => resolveDataPointDevice(id, site, skipSessionUpdate),
    {
      intervalMs: DEVICE_INTERVAL_MS[isNewerGeneration(site.units) ? 'newer' : 'older'],
    },
  )
}

/** The devices of a view's points: found once for a login, and again only while a unit was away. */
export function useViewPointDevices(pointIds: readonly string[]): PointPlace[] {
  const site = useDeviceSite()
  const ids = useSteady(pointIds)
  const [hasGaps, setHasGaps] = useState(false)
  // The device counts are in the key though the fetcher ignores them: a changed count asks anew,
  // in spite of the endless freshness.
  const { data } = usePoll(
    ids.length > 0 &&
      site.units.length > 0 && ['view devices', ids, site, site.units.map(getDeviceCounts)],
    ([, ids, site], skipSessionUpdate) =>
      resolveDataPointDevices(ids, site, {
        skipSessionUpdate,
        immediate: isNewerGeneration(site.units),
      }),
    { freshForMs: Number.POSITIVE_INFINITY, intervalMs: hasGaps ? GAP_INTERVAL_MS : undefined },
  )
  // Set during render, which React allows as long as it settles: the condition is false again once
  // the state agrees with the data. Missing data counts as no gaps.
  if (hasGaps !== Boolean(data?.hasGaps)) setHasGaps(!hasGaps)
  // Devices are matched to ids by position, so the resolver's order has to be that of `ids`. Until
  // data arrives, each point is listed with an undefined device.
  return useMemo(() => ids.map((id, index) => ({ id, device: data?.devices[index] })), [ids, data])
}

function useDeviceSite() {
  return { url: useXmlUrl().url, user: useAuth().user, units: useUnit().units }
}
