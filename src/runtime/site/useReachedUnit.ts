import { useMemo } from 'react'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useUnit } from './UnitProvider'

/**
 * For whatever holds on to a unit, such as an open dialog: units can get each other's address
 * meanwhile. Gives the held record with the URL at which the site knows the unit now, and without
 * one while it does not.
 */
export function useReachedUnit(held: UnitRecord): UnitRecord {
  const url = useUnit().getFirstValidUrl(held)
  return useMemo(() => (url === held.url ? held : { ...held, url }), [held, url])
}
