import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useUnitPolls } from '@/runtime/site/useUnitPolls'
import { listLeaves, readUnitBranch } from '@/unit/graphics/points/parameterTree'

export type PointTree = ReturnType<typeof useParameterTree>

const PATIENCE_MS = 20_000

/**
 * All points that the units offer, as a tree and as a flat list. Each unit's come when it answers, so
 * an editor waits for none; it has to draw `pollers`. The records of a local graphic name no unit, so
 * its editors offer the login unit's points alone.
 */
export function useParameterTree({ isLoginUnitOnly = false } = {}) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { units, getFirstValidUrl, getFirstValidUnitNetwork, getUnitLabelText } = useUnit()
  const hosts = isLoginUnitOnly ? [units[0]?.unit_addr] : undefined

  const { answers, unreadUnits, isWaiting, isRefreshing, pollers, refresh } = useUnitPolls(
    user && ['parameter tree', user],
    ([, user, unit]) => {
      const reach = { url: getFirstValidUrl(unit), network: getFirstValidUnitNetwork(unit) }
      return readUnitBranch({ id: unit.unit_addr, name: getUnitLabelText(unit), ...reach }, user)
    },
    { patienceMs: PATIENCE_MS, hosts },
  )

  const lists = useMemo(() => {
    const parameterTree = [...answers.values()].map((unit) => ({
      ...unit,
      items: unit.items.map((group) => ({ ...group, name: t(group.name) })),
    }))
    return { parameterTree, parameters: listLeaves(parameterTree) }
  }, [answers, t])
  const partlyRead = lists.parameterTree.filter((it) => it.isIncomplete).map(({ name }) => name)

  return {
    ...lists,
    ...{ pollers, refresh },
    isLoading: isWaiting || isRefreshing,
    unreadUnits: [...new Set([...unreadUnits, ...partlyRead])],
  }
}
