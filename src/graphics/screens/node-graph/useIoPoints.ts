/*
 * Works out from data-point ids which units and which node types are concerned, and polls those
 * units for their lists of I/O points. The lists of the units that answered are joined into one
 * flat array.
 */
import { useMemo } from 'react'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { parseDataPointId } from '@/unit/devices/dataPointIds'
import type { IoPoint } from '@/unit/devices/dataPoints'
import { NodeType } from '@/unit/devices/enumerations'
import { readIoPoints } from '@/unit/graphics/values/pointLists'
import { askEveryUnit, throwIfSessionLost } from '@/unit/site/askEveryUnit'
import { isSameAddress } from '@/unit/site/unitRecord'

/** The units' lists of the kinds of I/O point among `ids`, for their addresses. Empty until they come. */
export function useIoPoints(ids: readonly string[]): IoPoint[] {
  const { user } = useAuth()
  const { units, getFirstValidUrl, getFirstValidUnitNetwork } = useUnit()
  // An id that parses to undefined passes this test too; the `?? []` below then keeps it out of
  // the node types.
  const points = ids.map(parseDataPointId).filter((it) => it?.nodetype !== NodeType.NODETYPE_GN)
  // Sorted and without duplicates, so that the same kinds in another order give an equal poll key.
  const nodeTypes = [...new Set(points.flatMap((point) => point?.nodetype ?? []))].sort()
  const hosts = units.filter(({ unit_addr }) =>
    points.some((point) => isSameAddress(point?.host, unit_addr)),
  )

  const { data } = usePoll(
    hosts.length > 0 && ['allParams', user, hosts, nodeTypes],
    async ([, user, hosts, nodeTypes]) => {
      const site = await askEveryUnit(hosts, (unit) =>
        readIoPoints([unit], user, getFirstValidUrl, getFirstValidUnitNetwork, nodeTypes),
      )
      throwIfSessionLost(site)
      return [...site.answers.values()].flat()
    },
    { keepsPreviousData: true },
  )
  // A bare `data ?? []` would be another array at each render while there is no data.
  return useMemo(() => data ?? [], [data])
}
