const MINUTE_MS = 60_000
/** A unit tells its clock in whole seconds, and its answer has been under way. */
const UNCERTAINTY_MS = 5000

/**
 * How far a unit's clock is ahead of the computer's, from a measured difference, which wavers by a
 * second or more. Units log on the full minute: near a whole number of minutes it is taken for that,
 * or the same sample would fall into one minute today and into the one before tomorrow.
 */
export function toClockOffset(measured: number) {
  const minutes = Math.round(measured / MINUTE_MS) * MINUTE_MS
  if (Math.abs(measured - minutes) <= UNCERTAINTY_MS) return minutes
  return Math.floor(measured / 1000) * 1000
}

export function toWholeMinute(time: number) {
  return Math.floor(time / MINUTE_MS) * MINUTE_MS
}
