import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { listLeaves, readParameterTree } from '@/unit/graphics/points/parameterTree'

/**
 * All points that the units offer, as a tree and as a flat list. The records of a local graphic name
 * no unit, so its editors offer the login unit's points alone.
 */
export function useParameterTree({ isLoginUnitOnly = false } = {}) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { units, getFirstValidUrl, getFirstValidUnitNetwork, getUnitLabelText } = useUnit()

  const treeUnits = (isLoginUnitOnly ? units.slice(0, 1) : units).map((unit) => ({
    id: unit.unit_addr,
    name: getUnitLabelText(unit),
    url: getFirstValidUrl(unit),
    network: getFirstValidUnitNetwork(unit),
  }))
  const key = user && units.length > 0 && (['parameter tree', treeUnits, user] as const)
  const { data, error } = usePoll(
    key,
    ([, treeUnits, user]) => readParameterTree(treeUnits, user),
    {
      // A unit that rejoins the site must not put an open editor back to loading.
      keepsPreviousData: true,
    },
  )

  const lists = useMemo(() => {
    const parameterTree = (data ?? []).map((unit) => ({
      ...unit,
      items: unit.items.map((group) => ({ ...group, name: t(group.name) })),
    }))
    return { parameterTree, parameters: listLeaves(parameterTree) }
  }, [data, t])

  return { ...lists, isLoading: Boolean(key) && !data && !error, error }
}
