/*
 * Describes as plain data what the simulated devices are and can show, and picks the model that a
 * record stands for. A model ties parameters and catalogue rows to named signals, so it decides
 * what can be read and under which name, not the values. modelOf runs when a layout creates a
 * device, and deviceIdOf then names that model's parameter list. The tables are built from one
 * another when the module loads, usual models first, then variants, then the lookup by order
 * number, so their order matters.
 */
import type { CaseRecord } from '../records'
import { PACK_MODELS, SUCTION_PARAMETERS } from './packModels'
import type { Quantity } from './quantities'

/**
 * Ties something that can be read to a signal by name. The name is a plain string, so the compiler
 * doesn't catch a misspelling. The suction group's `pc` shows the use of `from`: it takes
 * `inletPressure` from the condenser, the same signal that the condenser gives as its own `pc`.
 */
export interface Reading {
  quantity: Quantity
  /** Which of the device's signals it shows. */
  signal: string
  /** The member of the same rack whose signal it is, if not the device's own. */
  from?: 'condenser' | 'gasCooler' | 'hpControl' | 'receiver' | 'packSuctionGroup'
  /** Without one a parameter is read by `cid` and `vid`. */
  tag?: string
  /** Texts for a state's numbers. */
  labels?: Record<number, string>
}

/**
 * A `vid` has a meaning only within one model: 2511 is the fan relay of a case but the suction
 * temperature of a suction group. Tags recur as well, such as `curr_kw` in the meter and the
 * drive, so look a parameter up through its device's model.
 */
export interface Parameter extends Reading {
  name: string
  vid: number
  /**
   * A row that leaves this out has undefined, which tests as false. The usual case sets it on five
   * of its fourteen rows.
   */
  logged?: boolean
}

/**
 * Catalogue models are shared between devices, and variants made with a spread share the nested
 * `parameters` array too. A change in place at run time would reach the other devices and
 * variants, so what differs from device to device belongs in the record or the fields.
 */
export interface Model {
  /** Its last four characters are the software version. Plain I/O has neither name nor number. */
  modelname?: string
  /**
   * Tells apart models that share a name: the usual hvac model and one of its variants are both
   * RZ-RT40-020x, with 990Q0201 and 990Q0202. modelOf finds variants by it, and without one there
   * is no device id.
   */
  ordernum?: string
  /** Of the main value and the setpoint. */
  quantity: Quantity
  /** Where it is above what is usual for the quantity. */
  highestSetpoint?: number
  /** Texts for the signal `state`. */
  states: Record<number, string>
  /**
   * Empty for zones, lights and plain points, whose models give just a quantity and states.
   * machines.ts reads a suction group's summary by the tags `running_cap`, `pc` and `to`, so a
   * renamed tag must change there too.
   */
  parameters: Parameter[]
  /** By `vid`, the rows of its catalogue table that show a signal. The others keep their default. */
  liveRows?: Record<string, Reading>
}

/**
 * The numbers that the signal `state` of a case is labelled by, and `stateB` and `stateC` in the
 * three-section model. The texts repeat them as s11, s14 and s23, so a number and its text have to
 * change together.
 */
export enum CaseState {
  CUT_OUT = 11,
  DEFROST = 14,
  COOLING = 23,
}

/**
 * Serves both as the model's `states` and as the `labels` of the control state parameters, so that
 * the two show the same text: 14 gives s14 Defrost in either.
 */
const CASE_STATES = {
  [CaseState.CUT_OUT]: 's11 Thermostat cut-out',
  [CaseState.DEFROST]: 's14 Defrost',
  [CaseState.COOLING]: 's23 Adaptive control',
}

// biome-ignore format: a table reads best with one row to a line
const CASE: Model = {
  modelname: 'RZ-CC55-011x', ordernum: '997Q0402', quantity: 'temperature', states: CASE_STATES,
  liveRows: {
    107: { quantity: 'temperature', signal: 'supplyAir' },
    108: { quantity: 'temperature', signal: 'returnAir' },
    109: { quantity: 'temperature', signal: 'setpoint' },
    110: { quantity: 'temperature', signal: 'cutIn' },
    126: { quantity: 'onOff', signal: 'night' },
    503: { quantity: 'onOff', signal: 'cooling' },
    1011: { quantity: 'temperature', signal: 'supplyAir' },
    1012: { quantity: 'onOff', signal: 'defrost' },
    1502: { quantity: 'onOff', signal: 'fan' },
    10004: { quantity: 'onOff', signal: 'overLimit' },
    20007: { quantity: 'onOff', signal: 'overLimit' },
  },
  parameters: [
    { vid: 2532, tag: 'casetemp1', name: 'u17 Ther air', quantity: 'temperature', signal: 'value', logged: true },
    { vid: 2007, tag: 'vrcstate', name: 'u00 Ctrl. state', quantity: 'onOff', signal: 'state', labels: CASE_STATES },
    { vid: 2530, tag: 'evapintemp1', name: 'u12 S3 air temp.', quantity: 'temperature', signal: 'returnAir', logged: true },
    { vid: 2531, tag: 'evapouttemp1', name: 'u16 S4 air temp.', quantity: 'temperature', signal: 'supplyAir', logged: true },
    { vid: 2528, tag: 'valve1', name: 'u23 EEV OD %', quantity: 'percent', signal: 'valve', logged: true },
    { vid: 2536, tag: 'supertemp1', name: 'u21 Superheat', quantity: 'difference', signal: 'superheat' },
    { vid: 2544, tag: 'liquidin1', name: 'u26 EvapTemp Te', quantity: 'temperature', signal: 'evaporation' },
    { vid: 1036, tag: 'defstat1', name: '--- Defrost State', quantity: 'onOff', signal: 'defrost', logged: true },
    { vid: 2511, tag: 'fanstatus', name: 'u59 Fan Relay', quantity: 'onOff', signal: 'fan' },
    { vid: 2584, tag: 'lightstatus', name: 'u63 Light Relay', quantity: 'onOff', signal: 'day' },
    { vid: 2533, tag: 'nightstatus', name: 'u13 Night Cond', quantity: 'onOff', signal: 'night' },
    { vid: 10019, tag: 'alm_hi1', name: 'A13 High Lim Air', quantity: 'temperature', signal: 'highLimit' },
    { vid: 2613, name: 'u91 Cutout temp.', quantity: 'temperature', signal: 'setpoint' },
    { vid: 2612, name: 'u90 Cutin temp.', quantity: 'temperature', signal: 'cutIn' },
  ],
}

// biome-ignore format: a table reads best with one row to a line
const THREE_SECTION_CASE: Model = {
  modelname: 'RZ-CC75-020x', ordernum: '990Q0403', quantity: 'temperature', states: CASE_STATES,
  parameters: [
    ...CASE.parameters,
    { vid: 2737, tag: 'casetemp2', name: 'U77 Ther. Air B', quantity: 'temperature', signal: 'valueB', logged: true },
    { vid: 2734, tag: 'vrstate2', name: 'U74 Ctrl.State B', quantity: 'onOff', signal: 'stateB', labels: CASE_STATES },
    { vid: 2742, tag: 'valve2', name: 'U82 EEV OD % B', quantity: 'percent', signal: 'valveB' },
    { vid: 2740, tag: 'supertemp2', name: 'U80 Superheat B', quantity: 'difference', signal: 'superheatB' },
    { vid: 2761, tag: 'pressure2', name: 'EvapPress Pe B', quantity: 'pressure', signal: 'evaporationPressureB' },
    { vid: 2762, tag: 'liquidin2', name: 'EvapTemp Te B', quantity: 'temperature', signal: 'evaporationB' },
    { vid: 2746, tag: 'casetemp3', name: 'U86 Ther. Air C', quantity: 'temperature', signal: 'valueC', logged: true },
    { vid: 2743, tag: 'vrstate3', name: 'U83 Ctrl.State C', quantity: 'onOff', signal: 'stateC', labels: CASE_STATES },
    { vid: 2751, tag: 'valve3', name: 'U91 EEV OD % C', quantity: 'percent', signal: 'valveC' },
    { vid: 2749, tag: 'supertemp3', name: 'U89 Superheat C', quantity: 'difference', signal: 'superheatC' },
    { vid: 2763, tag: 'pressure3', name: 'EvapPress Pe C', quantity: 'pressure', signal: 'evaporationPressureC' },
    { vid: 2764, tag: 'liquidin3', name: 'EvapTemp Te C', quantity: 'temperature', signal: 'evaporationC' },
  ],
}

// biome-ignore format: a table reads best with one row to a line
export const MODELS = {
  case: CASE,
  rack: {
    modelname: 'RZ-PC78-032x', ordernum: '990Q0101', quantity: 'percent', states: { 1: 'Running' },
    parameters: [
      { vid: 2601, tag: 'running_cap', name: 'Running capacity', quantity: 'percent', signal: 'value', logged: true },
    ],
  },
  suctionGroup: {
    modelname: 'RZ-PC78-032x', ordernum: '990Q0102', quantity: 'pressure', states: { 1: 'Normal control' },
    parameters: [
      ...SUCTION_PARAMETERS,
      { vid: 2508, tag: 'pc', name: 'Pc Discharge pressure', quantity: 'pressure', signal: 'inletPressure', from: 'condenser' },
      // A rack gives four of its values under a second tag too.
      { vid: 2511, tag: 'sctntemp', name: 'Suction temp.', quantity: 'temperature', signal: 'evaporation' },
      { vid: 2512, tag: 'sctn', name: 'Suction pressure', quantity: 'pressure', signal: 'value' },
      { vid: 2513, tag: 'dsch', name: 'Discharge pressure', quantity: 'pressure', signal: 'inletPressure', from: 'condenser' },
      { vid: 2514, tag: 'cap', name: 'Capacity', quantity: 'percent', signal: 'capacity' },
    ],
  },
  condenser: {
    modelname: 'RZ-PC78-032x', ordernum: '990Q0103', quantity: 'temperature', states: { 1: 'Normal control' },
    parameters: [
      { vid: 2551, tag: 'tc', name: 'Tc Condensing temp.', quantity: 'temperature', signal: 'value', logged: true },
      { vid: 2552, tag: 'reference', name: 'Cond. reference', quantity: 'temperature', signal: 'setpoint' },
      { vid: 2553, tag: 'running_cap', name: 'Cond running cap.', quantity: 'percent', signal: 'capacity', logged: true },
      { vid: 2554, tag: 'sc3', name: 'Sc3 Air on', quantity: 'temperature', signal: 'outdoor', logged: true },
      { vid: 2555, tag: 'pc', name: 'Pc Discharge pressure', quantity: 'pressure', signal: 'inletPressure' },
    ],
  },
  ...PACK_MODELS,
  hvac: {
    modelname: 'RZ-RT40-020x', ordernum: '990Q0201', quantity: 'temperature', states: { 0: 'Fan only', 1: 'Cooling', 2: 'Heating' },
    parameters: [
      { vid: 3001, tag: 'spacetemp', name: 'Zone temp.', quantity: 'temperature', signal: 'value', logged: true },
      { vid: 3002, tag: 'disch_temp', name: 'Supply air temp.', quantity: 'temperature', signal: 'supplyAir', logged: true },
      { vid: 3003, tag: 'ret_temp', name: 'Return air', quantity: 'temperature', signal: 'returnAir' },
      { vid: 3004, tag: 'humidity', name: 'Zone humidity', quantity: 'percent', signal: 'humidity', logged: true },
      { vid: 3005, tag: 'out_temp', name: 'Outdoor temp.', quantity: 'temperature', signal: 'outdoor' },
      { vid: 3006, tag: 'space_co2', name: 'Zone CO2 level', quantity: 'concentration', signal: 'carbonDioxide' },
      { vid: 3007, tag: 'fan_status', name: 'Supply fan', quantity: 'onOff', signal: 'fan' },
      { vid: 3008, tag: 'dewpoint', name: 'Zone dew point', quantity: 'temperature', signal: 'dewPoint' },
      { vid: 3009, tag: 'hr_1_status', name: 'Heating stage 1', quantity: 'onOff', signal: 'heating' },
      { vid: 3010, tag: 'cool_1_status', name: 'Cooling stage 1', quantity: 'onOff', signal: 'cooling' },
    ],
  },
  meter: {
    modelname: 'RZ-EM30-010x', ordernum: '990Q0301', quantity: 'power', states: { 1: 'Online' },
    parameters: [
      { vid: 4001, tag: 'curr_kw', name: 'Total Active Power', quantity: 'power', signal: 'value', logged: true },
      { vid: 4002, tag: 'total_kwh', name: 'Total Active Energy', quantity: 'energy', signal: 'energy', logged: true },
      { vid: 4003, tag: 'pwr_fac', name: 'Total Power Factor', quantity: 'factor', signal: 'powerFactor' },
      { vid: 4004, tag: 'freq', name: 'Frequency', quantity: 'frequency', signal: 'frequency' },
      { vid: 4005, tag: 'phase_a_v', name: 'Voltage from L1 to N', quantity: 'voltage', signal: 'voltage' },
      { vid: 4006, tag: 'phase_a_a', name: 'Amps Phase 1', quantity: 'current', signal: 'current' },
      { vid: 4007, tag: 'peak_dmd_kw', name: 'Peak Demand', quantity: 'power', signal: 'peakDemand' },
      { vid: 4008, tag: 'phase_b_v', name: 'Voltage from L2 to N', quantity: 'voltage', signal: 'voltageB' },
      { vid: 4009, tag: 'phase_b_a', name: 'Amps Phase 2', quantity: 'current', signal: 'currentB' },
      { vid: 4010, tag: 'phase_c_v', name: 'Voltage from L3 to N', quantity: 'voltage', signal: 'voltageC' },
      { vid: 4011, tag: 'phase_c_a', name: 'Amps Phase 3', quantity: 'current', signal: 'currentC' },
    ],
  },
  zone: { quantity: 'onOff', states: { 1: 'On schedule' }, parameters: [] },
  light: { quantity: 'onOff', states: { 1: 'Auto' }, parameters: [] },
  sensor: { quantity: 'temperature', states: { 1: 'OK' }, parameters: [] },
  input: { quantity: 'onOff', states: { 1: 'OK' }, parameters: [] },
  relay: { quantity: 'onOff', states: { 1: 'Auto' }, parameters: [] },
  variableOutput: { quantity: 'percent', states: { 1: 'Auto' }, parameters: [] },
  leakDetector: {
    modelname: 'RZ-GD20-010x', ordernum: '990Q0501', quantity: 'concentration', states: { 1: 'OK' },
    parameters: [
      { vid: 2158, tag: 'gaslevel_ppm', name: 'Gas level', quantity: 'concentration', signal: 'value', logged: true },
      { vid: 10080, tag: 'alarmlim_ppm', name: 'Alarm limit', quantity: 'concentration', signal: 'highLimit' },
      { vid: 2159, tag: 'alarm_status', name: 'Alarm status', quantity: 'onOff', signal: 'overLimit' },
    ],
  },
  drive: {
    modelname: 'RZ-FD10-030x', ordernum: '990Q0601', quantity: 'frequency', states: { 1: 'Running' },
    parameters: [
      { vid: 5001, tag: 'drive_mtr_hz', name: 'Motor frequency', quantity: 'frequency', signal: 'value', logged: true },
      { vid: 5002, tag: 'curr_kw', name: 'Power', quantity: 'power', signal: 'power' },
      { vid: 5003, tag: 'drive_anlg_53', name: 'Analog input 53', quantity: 'voltage', signal: 'controlVoltage' },
      { vid: 5004, tag: 'drive_mtr_amp', name: 'Motor current', quantity: 'current', signal: 'current' },
      { vid: 5005, tag: 'drive_ref_max', name: 'Maximum reference', quantity: 'frequency', signal: 'highLimit' },
      { vid: 5006, tag: 'drive_ref_min', name: 'Minimum reference', quantity: 'frequency', signal: 'lowLimit' },
    ],
  },
} satisfies Record<string, Model>

/**
 * Follows the keys of MODELS, including those spread in from PACK_MODELS. A model added there also
 * needs a row in KINDS of layOutDevices.ts, which must cover every role to compile.
 */
export type DeviceRole = keyof typeof MODELS

/** What a layout can have besides the usual model of each kind. They behave alike. */
export const OTHER_MODELS = {
  rack: [{ ...MODELS.rack, modelname: 'RZ-PC55-012x', ordernum: '990Q0121' }],
  case: [THREE_SECTION_CASE, { ...CASE, modelname: 'RZ-CC25-010x', ordernum: '990Q0404' }],
  hvac: [
    { ...MODELS.hvac, ordernum: '990Q0202' },
    { ...MODELS.hvac, modelname: 'RZ-AH20-010x', ordernum: '990Q0203' },
  ],
} satisfies Partial<Record<DeviceRole, Model[]>>

/**
 * Holds the variants only. The order number of a usual model, such as 997Q0402, finds nothing
 * here, and modelOf falls back to the usual model of the role. The key type allows undefined
 * because a record need not have an order number; as each variant has one, that lookup finds
 * nothing either. Order numbers must differ between variants, since of two alike only the later
 * would be kept.
 */
const BY_ORDERNUM = new Map<string | undefined, Model>(
  Object.values(OTHER_MODELS).flatMap((models) => models.map((model) => [model.ordernum, model])),
)

/**
 * Takes the role's usual model, replaces it by a variant if the order number names one, and last
 * reduces it to a plain model if the record asks for that. The lookup doesn't look at the role, so
 * the number has to belong to a variant of the same role.
 */
export function modelOf(role: DeviceRole, record: CaseRecord): Model {
  const usual = record.threeSections ? THREE_SECTION_CASE : MODELS[role]
  // The order number wins over `threeSections`: 990Q0404 gives a one-section case even with the
  // flag set, and 990Q0403 gives the three-section model without it.
  const model: Model = BY_ORDERNUM.get(record.ordernum) ?? usual
  if (!record.withoutModel && !record.quantity) return model
  // Leaves out name, order number, parameters, live rows and highest setpoint, and keeps the
  // kind's states. A sensor record with the quantity `pressure` thus has its main value in
  // pressure and still shows OK for state 1.
  return { quantity: record.quantity ?? model.quantity, states: model.states, parameters: [] }
}

/** The name of a model's parameter list on the unit. */
export function deviceIdOf({ ordernum, modelname }: Model) {
  // The usual case, 997Q0402 and RZ-CC55-011x, gives 997Q0402_011x. If either part is missing the
  // result is undefined, as for plain I/O, so callers must allow for a device without a parameter
  // list.
  return ordernum && modelname && `${ordernum}_${modelname.slice(-4)}`
}
