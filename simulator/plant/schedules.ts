// Times of the week, on the store's wall clock.
import type { CaseRecord, Period, ScheduleRecord } from '../records'

export const EVERY_DAY = 'SMTWRFA'
export const DEFROST_MINUTES = 25

const DAY = 24 * 60
const WEEK = 7 * DAY
/** Minutes count from 1 January 1970, a Thursday. */
const FIRST_SUNDAY = 3 * DAY

/** A daily defrost at each of these times. */
export function defrostsAt(...starts: string[]): Period[] {
  return starts.map((on) => ({ on, off: clockOf(minuteOf(on) + DEFROST_MINUTES) }))
}

/** "01:30" gives 90. */
export function minuteOf(clock: string) {
  const [hour = 0, minute = 0] = clock.split(':').map(Number)
  return hour * 60 + minute
}

export function clockOf(minute: number) {
  return new Date(minute * 60_000).toISOString().slice(11, 16)
}

export function wallMinute(time: number) {
  return time / 60_000 - new Date(time).getTimezoneOffset()
}

/** In minutes from Sunday midnight, rising. */
export function defrostStartsOf(record: CaseRecord, schedules: ScheduleRecord[]) {
  const shared = schedules.find(({ usage }) => usage === 'Defrost')?.periods
  return (shared ?? defrostsAt(...(record.ownDefrosts ?? [])))
    .flatMap(({ on, days = EVERY_DAY }) =>
      [...EVERY_DAY].flatMap((letter, day) =>
        days.includes(letter) ? [day * DAY + minuteOf(on)] : [],
      ),
    )
    .sort((one, other) => one - other)
}

/** Minutes since the latest of these weekly starts; nothing where there is none. */
export function minutesSince(starts: number[], time: number) {
  const last = starts.at(-1)
  if (last === undefined) return undefined
  const now = (wallMinute(time) - FIRST_SUNDAY) % WEEK
  return now - (starts.findLast((start) => start <= now) ?? last - WEEK)
}
