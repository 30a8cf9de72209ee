/** Access masks of 24 bits, as decimal texts. */
export const AccessLevel = {
  STOREMANAGER: '446208',
  TECHNICIAN: '4194303',
  SUPERVISOR: '4194303',
} as const
export type AccessLevel = (typeof AccessLevel)[keyof typeof AccessLevel]

export const FULL_ACCESS_MASK = '16777215'

/** The right to see and update a unit's software. */
export const SYSTEM_ACCESS_BIT = 0

/**
 * Passes a user whose rights all lie WITHIN the required mask; that direction is meant. A mask
 * above the supervisor's is held against the full mask, whatever was required.
 */
export function hasAccessLevel(userMask: string | undefined, requiredMask: string): boolean {
  const user = Number.parseInt(userMask ?? '', 10)
  const required = Number(user > Number(AccessLevel.SUPERVISOR) ? FULL_ACCESS_MASK : requiredMask)
  // The first test keeps out what is no number, and what `|` would cut down to 32 bits.
  return user <= required && (user | required) === required
}

export function hasAuthBit(mask: string | number | undefined, bit: number): boolean {
  return (Number(mask) & (1 << bit)) > 0
}
