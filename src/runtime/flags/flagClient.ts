import builtInFlags from './feature-flags.json'

export type FlagName = keyof typeof builtInFlags
export type FlagMap = Partial<Record<FlagName, boolean>>

export const FLAG_NAMES = Object.keys(builtInFlags) as FlagName[]

/** The flags of one source at one moment. When a value changes, a new client takes its place. */
export interface FlagClient {
  id: 'local' | 'remote'
  holds(name: FlagName): boolean
  /** A flag that the source does not hold reads as off. */
  isEnabled(name: FlagName): boolean
}

export function createFlagClient(id: FlagClient['id'], flags: FlagMap): FlagClient {
  return { id, holds: (name) => name in flags, isEnabled: (name) => flags[name] === true }
}

export function createLocalFeatureRepository(flags: FlagMap) {
  return createFlagClient('local', flags)
}
