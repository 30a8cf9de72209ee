// The wizards' share of a unit's record.
import type { ListedRole } from '../../plant/modelLists'
import type { Unit } from '../../state'

export interface WizardsRecord {
  layoutLimits?: Partial<typeof LIMITS>
  durations?: Partial<typeof DURATIONS>
  /** On the bus, but in no scan before the next rescan has ended. */
  undiscovered?: UndiscoveredRecord[]
  /** Each configuration that begins while this is set stops at 40 %. */
  configurationFails?: { error2: number; error_msg: string }
  /** Address, model and IP address of each: "5 GW-A 192.168.1.20". Default: three. */
  gateways?: string[]
  withholdsGateways?: boolean
  /** Its network lines tell the wizard to leave the gateways out. */
  skipsGateways?: boolean
  pollingSuspendedFor45Minutes?: boolean
  /** Controllers that take no copy, by name, with the status that they end in. */
  copyFailures?: Record<string, string>
  /** Cuts the copy wizard's lists of targets into pages. Default: one page. */
  targetsOnAPage?: number
}

export type UndiscoveredRecord =
  | { role: ListedRole; node: number; ordernum?: string }
  | { role: 'gateway'; node: number; ip: string }

const LIMITS = {
  max_naddr: 250,
  max_name: 20,
  max_octl: 300,
  max_rk: 12,
  max_sg: 40,
  gen_ofs_ct: 4,
  gen_ofs_ah: 2,
  max_ah: 45,
}

/** Milliseconds on the site's clock. */
const DURATIONS = {
  scan: 15_000,
  verify: 10_000,
  configure: 15_000,
  loadSource: 3000,
  copyTarget: 2000,
}

export function limitsOf({ record }: Unit) {
  return { ...LIMITS, ...record.layoutLimits }
}

export function durationsOf({ record }: Unit) {
  return { ...DURATIONS, ...record.durations }
}
