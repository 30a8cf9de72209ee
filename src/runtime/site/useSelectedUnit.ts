import { useEffect, useMemo, useState } from 'react'
import { removeSelectedUnit, setSelectedUnit } from '@/unit/site/storedUnits'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useUnit } from './UnitProvider'

/**
 * The unit of a screen's selector, at first `initial` or the login unit. The session knows it. One that
 * leaves the site stays selected: the next change would else go to another unit than the user's.
 */
export function useSelectedUnit(initial?: UnitRecord) {
  const { units } = useUnit()
  const find = (wanted?: UnitRecord) => units.find((unit) => unit.unit_addr === wanted?.unit_addr)
  const [chosen, choose] = useState(() => find(initial))
  // Without its URL, where another unit may answer by now.
  const absent = useMemo(() => chosen && { ...chosen, url: undefined }, [chosen])
  const unit = find(chosen) ?? absent ?? units[0]

  useEffect(() => {
    setSelectedUnit(unit)
    return removeSelectedUnit
  }, [unit])

  return [unit, choose] as const
}
