/**
 * Tells which parameters of a controller a device's status view looks for, and in what order. Each
 * key leads to one ordered list in a fixed table, and `getStatusParameterSet` hands that list out.
 * Two kinds of picking rest on the positions in the lists: the `_ENTRIES` constants name single
 * entries or runs of them, and `COLUMN_STARTS` holds the indexes at which a summary is cut into
 * its main value and its columns. An entry that is inserted, removed or moved shifts what they
 * pick, and the compiler does not notice.
 */
export enum EquipmentStatusParamsKey {
  DEFAULT = 'equipmentItemStatusDefaultParams',
  /**
   * The first four entries compete for the main value. That is why `evapouttemp1` is listed twice:
   * at 1 as the fallback for `casetemp1`, and at 7 as a row of its own.
   */
  CASE = 'equipmentItemStatusCaseParams',
  /**
   * Differs from the LT list only by `pc` at 4. Both lists start their columns at 1 and 4, so `to`
   * is the main value and `pc` opens the last column here.
   */
  MT_SUCTION = 'equipmentItemStatusSuctionMTParams',
  LT_SUCTION = 'equipmentItemStatusSuctionLTParams',
  HVAC = 'equipmentItemStatusHvacParams',
  METER = 'equipmentItemStatusMeterParams',
  /**
   * For the main value `sgc`, `pgc` and `tc` are tried in this order. `pgc` comes again at 7, so a
   * device without `sgc` shows it as the main value and in the last column.
   */
  CONDENSER = 'equipmentItemStatusCondenserParams',
  /**
   * Has no column starts, like the default, HVAC and meter keys, so `cut` does not accept it.
   */
  MISC = 'equipmentItemStatusMiscParams',
  HEAT_RECLAIM = 'equipmentItemStatusHeatReclaimParams',
  HP_CONTROL = 'equipmentItemStatusHpControlParams',
  TAP_WATER = 'equipmentItemStatusTapWaterParams',
  RECEIVER_CONTROL = 'equipmentItemStatusReceiverControlParams',
  /**
   * Six entries with starts at 1 and 6: one main value, five rows and an empty last column.
   */
  DRIVES = 'equipmentItemStatusDrivesParams',
}

/** Names a parameter the way its unit does: by its tag, or by its value id and label together. */
export interface EquipmentStatusParameter {
  /** The message key of its row. */
  label?: string
  /**
   * Empty where the entry can be found by id and name only, as with `u91 Cutout temp.`.
   */
  tagName: string
  vid?: string
  /**
   * Part of the match, so it must not be tidied: without its leading blank, ` u16 S4 ait temp.` is
   * no longer found by id and name.
   */
  name?: string
}

/**
 * Read-only because callers share the arrays of the table: a `sort` or `push` in one view would
 * move the positions for the others.
 */
export type ParameterSet = readonly EquipmentStatusParameter[]

/**
 * Returns the table's own array, not a copy. It may stand above the table because the table is
 * read at the call; a call made before this module has finished loading would throw.
 */
export function getStatusParameterSet(key: EquipmentStatusParamsKey): ParameterSet {
  return EQUIPMENT_STATUS_PARAMETERS[key]
}

// Order and duplicates matter: below, entries are picked by position. The names are compared letter
// for letter with the controllers' own, misspellings and blanks included.
// biome-ignore format: a table reads best with one row to a line
const EQUIPMENT_STATUS_PARAMETERS: Record<EquipmentStatusParamsKey, ParameterSet> = {
  [EquipmentStatusParamsKey.DEFAULT]: [
    { label: 't3683', tagName: 'casetemp1', vid: '2532', name: 'u17 Ther air' },
    { label: 't3684', tagName: '', vid: '2613', name: 'u91 Cutout temp.' },
    { label: 't3685', tagName: 'vrcstate', vid: '2007', name: 'u00 Ctrl. state' },
    { label: 't3686', tagName: 'evapintemp1', vid: '2530', name: 'u12 S3 air temp.' },
    { label: 't3687', tagName: 'evapouttemp1', vid: '2531', name: ' u16 S4 ait temp.' },
    { label: 't3688', tagName: 'valve1', vid: '2528', name: 'u23 EEV OD %' },
    { label: 't3689', tagName: 'supertemp1', vid: '2536', name: 'u21 Superheat' },
    { label: 't3690', tagName: 'superref1', vid: '2535', name: 'u22 SuperheatRef' },
    { label: 't3691', tagName: 'liquidin3', vid: '2544', name: 'u26 EvapTemp Te' },
    { label: 't3692', tagName: 'vaporout1', vid: '2537', name: 'u20 S2 temp.' },
    // From 10: section B
    { label: 't133', tagName: 'casetemp2', vid: '2737', name: 'U77 Ther. Air B' },
    { label: 't42', tagName: 'vrstate2', vid: '2734', name: 'U74 Ctrl.State B' },
    { label: 't3562', tagName: 'valve2', vid: '', name: 'U82 EEV OD % B' },
    { label: 't3563', tagName: 'supertemp2', vid: '2740', name: 'U80 Superheat B' },
    { label: 't3564', tagName: 'pressure2', vid: '' },
    { label: 't3565', tagName: 'liquidin2', vid: '' },
    { label: 't3569', tagName: 'vaporout2', vid: '2739', name: 'U79 S2 temp. B' },
    // From 17: section C
    { label: 't133', tagName: 'casetemp3', vid: '2746', name: 'U86 Ther. Air C' },
    { label: 't42', tagName: 'vrstate3', vid: '2743', name: 'U83 Ctrl.State C' },
    { label: 't3562', tagName: 'valve3', vid: '', name: 'U91 EEV OD % C' },
    { label: 't3563', tagName: 'supertemp3', vid: '2749', name: 'U89 Superheat C' },
    { label: 't3564', tagName: 'pressure3', vid: '', name: 'u25 EvapPress Pe' },
    { label: 't3565', tagName: 'liquidin3', vid: '', name: 'u26 EvapTemp Te' },
    { label: 't3569', tagName: 'vaporout3', vid: '2748', name: 'U88 S2 temp. C' },
    // From 24: relays, states and setpoints
    { label: 't3568', tagName: '', vid: '13', name: 'S17' },
    { label: 't412', tagName: 'lightstatus', vid: '2584', name: 'u63 Light Relay' },
    { label: 't389', tagName: 'fanstatus', vid: '2511', name: 'u59 Fan Relay' },
    { label: 't403', tagName: 'defstat1', vid: '1036', name: '--- Defrost State' },
    { label: 't3570', tagName: '', vid: '2579', name: 'u61 Railh Relay' },
    { label: 't3561', tagName: '', vid: '2674', name: 'U37 Fan Eco' },
    { label: 't411', tagName: 'nightstatus', vid: '2533', name: 'u13 Night Cond' },
    { label: 't3567', tagName: '', vid: '2612', name: 'u90 Cutin temp.' },
    { label: 't161', tagName: '', vid: '3002', name: 'Liquid level setpoin' },
  ],
  [EquipmentStatusParamsKey.CASE]: byTag(
    'casetemp1', 'evapouttemp1', 'case_setpoint_a', 'setpoint1',
    'vrcstate', 'evapstat1', 'evapintemp1', 'evapouttemp1',
    'valve1', 'supertemp1', 'superref1', 'liquidin1', 'vaporout1', 'deftemp1', 'alm_hi1', 'alm_lo1', 'alm_temp1',
  ),
  [EquipmentStatusParamsKey.MT_SUCTION]: byTag('to', 'nightstatus', 'reference', 'running_cap', 'pc', 'po', 'sd', 'ss'),
  [EquipmentStatusParamsKey.LT_SUCTION]: byTag('to', 'nightstatus', 'reference', 'running_cap', 'po', 'sd', 'ss'),
  [EquipmentStatusParamsKey.HVAC]: [
    { label: 't3719', tagName: 'spacetemp', vid: '', name: 'Zone temp.' },
    { label: 't3713', tagName: 'disch_temp', vid: '', name: 'Supply air temp.' },
    { label: 't3714', tagName: 'ret_temp', vid: '', name: 'Return air' },
    { label: 't3715', tagName: 'dewpoint', vid: '', name: 'Zone dew point' },
    { label: 't3716', tagName: 'humidity', vid: '', name: 'Zone humidity' },
    { label: 't3717', tagName: 'out_temp', vid: '', name: 'Outdoor temp.' },
    { label: 't3718', tagName: 'space_co2', vid: '', name: 'Zone CO2 level' },
    { label: 't3334', tagName: 'hr_1_status', vid: '', name: 'Heating' },
    { label: 't150', tagName: 'cool_1_status', vid: '', name: 'Refrigeration' },
    { label: 't389', tagName: 'fan_status', vid: '', name: 'Fan case' },
  ],
  [EquipmentStatusParamsKey.METER]: [
    { label: 't3745', tagName: 'total_kwh', name: 'Total Active Energy' },
    { label: 't3746', tagName: 'peak_dmd_kw' },
    { label: 't3747', tagName: 'pwr_fac', name: 'Total Power Factor' },
    { label: 't872', tagName: 'freq', name: 'Frequency' },
    { label: 't3754', tagName: 'curr_kw', name: 'Total Active Power' },
    { label: 't3748', tagName: 'phase_a_v', name: 'Voltage from L1 to N' },
    { label: 't3749', tagName: 'phase_b_v', name: 'Voltage from L2 to N' },
    { label: 't3750', tagName: 'phase_c_v', name: 'Voltage from L3 to N' },
    { label: 't3751', tagName: 'phase_a_a', name: 'Amps Phase 1' },
    { label: 't3752', tagName: 'phase_b_a', name: 'Amps Phase 2' },
    { label: 't3753', tagName: 'phase_c_a', name: 'Amps Phase 3' },
  ],
  [EquipmentStatusParamsKey.CONDENSER]: byTag('sgc', 'pgc', 'tc', 'running_cap', 'reference', 'shp', 'sc3', 'pgc', 'v3gc', 'v3gc_OD'),
  [EquipmentStatusParamsKey.MISC]: [
    { label: 't133', tagName: 'gaslevel_ppm', vid: '2158' },
    { label: 't161', tagName: 'alarmlim_ppm', vid: '10080' },
    { label: 't42', tagName: 'alarm_status', vid: '' },
  ],
  [EquipmentStatusParamsKey.HEAT_RECLAIM]: byTag('shr8', 'enable', 'reference', 'consumer_demand', 'shr2', 'shr3', 'shr4', 'v3hr', 'pump_status'),
  [EquipmentStatusParamsKey.HP_CONTROL]: byTag('pgc', 'pgc_reference', 'shp', 'vhp'),
  [EquipmentStatusParamsKey.TAP_WATER]: byTag('stw8', 'enable', 'v3tw', 'reference', 'stw3', 'stw4', 'stw2', 'pump_status', 'sd'),
  [EquipmentStatusParamsKey.RECEIVER_CONTROL]: byTag('prec', 'trec', 'reference', 'reference_derived', 'vrec', 'running_cap'),
  [EquipmentStatusParamsKey.DRIVES]: byTag('drive_mtr_hz', 'curr_kw', 'drive_anlg_53', 'drive_mtr_amp', 'drive_ref_max', 'drive_ref_min'),
}

/**
 * These three are read while the module loads, so they have to stay below the table. `byTag` may
 * stand at the end, since a function declaration is hoisted.
 */
const DEFAULT = EQUIPMENT_STATUS_PARAMETERS[EquipmentStatusParamsKey.DEFAULT]
const HVAC = EQUIPMENT_STATUS_PARAMETERS[EquipmentStatusParamsKey.HVAC]
const METER = EQUIPMENT_STATUS_PARAMETERS[EquipmentStatusParamsKey.METER]

/**
 * `slice` leaves out its end index: `sectionB` takes 10 to 15, `casetemp2` to `liquidin2`, and
 * `sectionC` takes 17 to 22, `casetemp3` to `liquidin3`. The `vaporout` entries at 16 and 23 are
 * in neither. `levelSetpoint` is a list as well, though it holds just entry 32; an entry appended
 * to the table would join it.
 */
export const DEFAULT_ENTRIES = {
  airTemperature: DEFAULT[0],
  sectionB: DEFAULT.slice(10, 16),
  sectionC: DEFAULT.slice(17, 23),
  lights: DEFAULT[25],
  fan: DEFAULT[26],
  defrost: DEFAULT[27],
  nightSetback: DEFAULT[30],
  levelSetpoint: DEFAULT.slice(32),
}

/**
 * `air` is 1 to 3, `disch_temp` to `dewpoint`, and `surroundings` is 4 to 6, `humidity` to
 * `space_co2`. Together with the single picks each of the ten entries is used once.
 */
export const HVAC_ENTRIES = {
  zoneTemperature: HVAC[0],
  air: HVAC.slice(1, 4),
  surroundings: HVAC.slice(4, 7),
  heating: HVAC[7],
  refrigeration: HVAC[8],
  fan: HVAC[9],
}

/**
 * `totals` is 0 to 3, ending with `freq`; `phases` is 5 to 10, three voltages and then three
 * currents. `curr_kw` at 4 is in neither.
 */
export const METER_ENTRIES = { totals: METER.slice(0, 4), phases: METER.slice(5, 11) }

/** Where a summary's second and third column begin. The entries before may be its main value. */
export const COLUMN_STARTS = {
  [EquipmentStatusParamsKey.CASE]: [4, 8],
  [EquipmentStatusParamsKey.MT_SUCTION]: [1, 4],
  [EquipmentStatusParamsKey.LT_SUCTION]: [1, 4],
  [EquipmentStatusParamsKey.CONDENSER]: [3, 6],
  [EquipmentStatusParamsKey.HEAT_RECLAIM]: [1, 4],
  [EquipmentStatusParamsKey.HP_CONTROL]: [1, 3],
  [EquipmentStatusParamsKey.TAP_WATER]: [1, 4],
  [EquipmentStatusParamsKey.RECEIVER_CONTROL]: [1, 4],
  [EquipmentStatusParamsKey.DRIVES]: [1, 6],
} as const

/**
 * Makes entries that have nothing but a tag to be found by, and no `label`, so `toEntryRows` would
 * give them rows without a text. The order of the arguments becomes the positions that
 * `COLUMN_STARTS` counts.
 */
function byTag(...tags: string[]): ParameterSet {
  return tags.map((tagName) => ({ tagName }))
}
