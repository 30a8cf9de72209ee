/*
 * Builds the Time list of a unit. A newly set time is kept as an offset per unit and added when
 * the list is next built, while the unit's own clock stays untouched.
 */
import { UnitTimeFormat } from '@/unit/site/preferences'
import { displayOf } from '../../../display'
import { plantTime } from '../../../plant/signals'
import { perUnit, unitClock } from '../../../state'
import { Access, dateTime, duration, label, time } from '../rows'
import { addMenus, type Subject } from '../tables'

/** Seconds. Only this list goes by the clock as it was set, so that no session ends over it. */
const clockOf = perUnit(() => ({ aheadBy: 0 }))

addMenus({ 20091: { 1: { label: 'Time', rows: timeRows } } })

function timeRows({ unit }: Subject) {
  const now = unitClock(unit, plantTime(unit))
  // `getTimezoneOffset` counts minutes and is negative east of UTC: at UTC+1 it is -60, which adds
  // 3600 seconds and gives local wall time.
  const wallClock = Math.floor(now / 1000) - new Date(now).getTimezoneOffset() * 60
  const clock = clockOf(unit)
  return [
    dateTime('Set date and time', wallClock + clock.aheadBy, {
      is24Hour: displayOf(unit).timeformat !== UnitTimeFormat.meridiem,
      // Measured from the clock without the earlier offset, so setting the time twice does not add
      // up.
      onWrite: (seconds) => Object.assign(clock, { aheadBy: seconds - wallClock }),
    }),
    duration('Time zone offset (UTC/GMT -500=New York)', 100, { min: -1200, max: 1400 }),
    label('Operating Hours'),
    time('Opening time', 600, { ind: 1, authtype: Access.OPERATE }),
    time('Closing time', 2200, { ind: 1, authtype: Access.OPERATE, is24Hour: true }),
  ]
}
