/** A number from 0 up to 1 that only depends on the two arguments. */
export function chance(seed: number, step: number) {
  let mixed = Math.imul(seed, 0x9e3779b1) ^ Math.imul(step, 0x85ebca6b)
  mixed = Math.imul(mixed ^ (mixed >>> 16), 0x7feb352d)
  mixed = Math.imul(mixed ^ (mixed >>> 15), 0x846ca68b)
  return ((mixed ^ (mixed >>> 16)) >>> 0) / 2 ** 32
}

/** Wanders smoothly between -1 and 1, taking a new direction at each whole position. */
export function wander(seed: number, position: number) {
  const step = Math.floor(position)
  const blend = (1 - Math.cos((position - step) * Math.PI)) / 2
  return 2 * (chance(seed, step) * (1 - blend) + chance(seed, step + 1) * blend) - 1
}
