import { useMemo } from 'react'
import { softwareRequirements, splitByCompatibility } from '@/unit/site/generations'
import type { UnitRecord } from '@/unit/site/unitRecord'

export function useSoftwareCompatibility(units: readonly UnitRecord[]) {
  return useMemo(() => ({ ...splitByCompatibility(units), softwareRequirements }), [units])
}
