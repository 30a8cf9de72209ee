/**
 * Composes CSS transition values from named durations and easings, with one comma-separated part
 * for each property and the same timing in all of them.
 */
const easings = {
  easeInOut: 'cubic-bezier(0.4, 0, 0.2, 1)',
  easeOut: 'cubic-bezier(0.0, 0, 0.2, 1)',
  easeIn: 'cubic-bezier(0.4, 0, 1, 1)',
  sharp: 'cubic-bezier(0.4, 0, 0.6, 1)',
}

/** In milliseconds. */
export const durations = {
  shortest: 150,
  shorter: 200,
  short: 250,
  standard: 300,
  complex: 375,
  enteringScreen: 225,
  leavingScreen: 195,
}

interface TransitionOptions {
  duration?: keyof typeof durations
  easing?: keyof typeof easings
  /**
   * A number counts as milliseconds; a text is used as it stands and must carry its own unit.
   */
  delay?: number | string
}

export function createTransition(
  properties: string | string[] = 'all',
  { duration = 'standard', easing = 'easeInOut', delay = 0 }: TransitionOptions = {},
) {
  // A name missing from the tables falls back to the standard duration or easeInOut. Without
  // arguments the result is "all 300ms cubic-bezier(0.4, 0, 0.2, 1) 0ms".
  const timing = [
    `${durations[duration] ?? durations.standard}ms`,
    easings[easing] ?? easings.easeInOut,
    typeof delay === 'number' ? `${delay}ms` : delay,
  ].join(' ')
  return [properties]
    .flat()
    .map((property) => `${property} ${timing}`)
    .join(',')
}
