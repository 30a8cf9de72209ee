import { useEffect, useState } from 'react'
import { removeSelectedUnit, setSelectedUnit } from '@/unit/site/storedUnits'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useUnit } from './UnitProvider'

/** The unit of a screen's selector, at first `initial` or the login unit. The session knows it. */
export function useSelectedUnit(initial?: UnitRecord) {
  const { units } = useUnit()
  const [chosen, choose] = useState(initial)
  const unit = units.find(({ unit_addr }) => unit_addr === chosen?.unit_addr) ?? units[0]

  useEffect(() => {
    setSelectedUnit(unit)
    return removeSelectedUnit
  }, [unit])

  return [unit, choose] as const
}
