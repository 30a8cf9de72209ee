/*
 * Gathers the session's address and user with the given unit, in the order that the layout
 * commands expect.
 */
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import type { LayoutTarget } from '@/unit/layout/commands'
import type { UnitRecord } from '@/unit/site/unitRecord'

export function useLayoutTarget(unit: UnitRecord): LayoutTarget {
  return [useXmlUrl().url, useAuth().user, unit]
}
