import { AlarmState, readAlarmRefsByKind } from '@/unit/alarms/alarms'
import { toSiteRefs } from '@/unit/alarms/siteAlarms'
import type { AlarmRefs } from '@/unit/alarms/siteRefs'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { useUnitAlarmRefs } from './useUnitAlarmRefs'

/**
 * The site's references as they are now that a dialog opens: nothing while they are read, and
 * never those that a unit gave to an earlier dialog.
 */
export function useCurrentAlarmRefs(purpose: 'acknowledge' | 'export') {
  const { pollers, answers, unreadUnits, isWaiting, isRefreshing } = useUnitAlarmRefs(
    purpose,
    (url, user) =>
      readAlarmRefsByKind(url, Object.values(AlarmState), user, purpose === 'acknowledge'),
  )
  const current = [...answers].filter(([unit]) => !unreadUnits.includes(getUnitLabelText(unit)))
  const join = (state: AlarmState) =>
    current.flatMap(([unit, refs]) => toSiteRefs(unit, refs[state]))
  const refs: AlarmRefs = {
    active: join(AlarmState.ACTIVE),
    acked: join(AlarmState.ACKED),
    cleared: join(AlarmState.CLEARED),
  }
  return { pollers, unreadUnits, refs: isWaiting || isRefreshing ? undefined : refs }
}
