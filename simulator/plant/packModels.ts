// The members of a CO2 pack. A sensor that several of them show belongs to one, so they agree.
import type { Model, Parameter } from './models'

/**
 * Spread first into the entries of PACK_MODELS other than `pack`, so they share one model name and
 * one text for state 1, and a key written after the spread would win over it. The receiver, for
 * instance, takes both keys from here and adds its own ordernum and quantity, while `pack` goes
 * without them and says 'Running' for state 1. The spread copies only the top level, so those
 * entries hold the very same `states` object. An entry that needs further states should get an
 * object of its own, because a change made to this one at run time shows in them all.
 */
const CONTROLLER = { modelname: 'RZ-PC82-034x', states: { 1: 'Normal control' } }
const THREE_WAY_VALVE = { 0: 'Bypass', 1: 'Open' }

// biome-ignore format: a table reads best with one row to a line
const SHARED = {
  pgc: { vid: 2701, tag: 'pgc', name: 'Pgc Gas cooler pressure', quantity: 'pressure', signal: 'value', from: 'hpControl' },
  vhp: { vid: 2702, tag: 'vhp', name: 'Vhp Opening degree', quantity: 'percent', signal: 'valve', from: 'hpControl' },
  shp: { vid: 2703, tag: 'shp', name: 'Shp Valve inlet temp.', quantity: 'temperature', signal: 'valveInlet', from: 'gasCooler' },
  sgc: { vid: 2704, tag: 'sgc', name: 'Sgc Gas cooler outlet', quantity: 'temperature', signal: 'outlet', from: 'gasCooler' },
  prec: { vid: 2705, tag: 'prec', name: 'Prec Receiver pressure', quantity: 'pressure', signal: 'value', from: 'receiver' },
  sd: { vid: 2706, tag: 'sd', name: 'Sd Discharge Gas', quantity: 'temperature', signal: 'dischargeGas', from: 'packSuctionGroup' },
} satisfies Record<string, Parameter>

/** The device's own main value, which a test can pin. */
function main(parameter: Parameter): Parameter {
  // `from` has to be cleared after the spread, or the one copied from SHARED would stay.
  // isMainValue in readings.ts accepts only signal `value` without a `from`: SHARED.pgc, which has
  // `from: 'hpControl'`, does not pass, but its copy does, so mainValueText finds it. Otherwise
  // that text would come from a bare `{ quantity, signal: 'value' }`, which has no tag, and a
  // record's readsNaN would not reach the main value. Copying leaves SHARED untouched for the
  // members that read the sensor from its owner.
  return { ...parameter, from: undefined, logged: true }
}

// biome-ignore format: a table reads best with one row to a line
export const SUCTION_PARAMETERS: Parameter[] = [
  { vid: 2501, tag: 'po', name: 'Po Suction pressure', quantity: 'pressure', signal: 'value', logged: true },
  { vid: 2502, tag: 'to', name: 'To Suction temp.', quantity: 'temperature', signal: 'evaporation', logged: true },
  { vid: 2503, tag: 'reference', name: 'Po Reference', quantity: 'pressure', signal: 'setpoint' },
  { vid: 2504, tag: 'running_cap', name: 'Running capacity', quantity: 'percent', signal: 'capacity', logged: true },
  { vid: 2505, tag: 'ss', name: 'Ss Suction Gas', quantity: 'temperature', signal: 'suctionGas' },
  { vid: 2506, tag: 'sd', name: 'Sd Discharge Gas', quantity: 'temperature', signal: 'dischargeGas' },
  { vid: 2507, tag: 'nightstatus', name: 'Night setback', quantity: 'onOff', signal: 'night' },
]

// biome-ignore format: a table reads best with one row to a line
export const PACK_MODELS = {
  pack: { quantity: 'percent', states: { 1: 'Running' }, parameters: [] },
  gasCooler: {
    ...CONTROLLER, ordernum: '990Q0111', quantity: 'pressure', highestSetpoint: 120,
    parameters: [
      main(SHARED.pgc),
      { ...SHARED.sgc, logged: true },
      SHARED.shp,
      { vid: 2552, tag: 'reference', name: 'Sgc Reference', quantity: 'temperature', signal: 'outletReference' },
      { vid: 2553, tag: 'running_cap', name: 'Cond running cap.', quantity: 'percent', signal: 'capacity', logged: true },
      { vid: 2554, tag: 'sc3', name: 'Sc3 Air on', quantity: 'temperature', signal: 'outdoor', logged: true },
      { vid: 2711, tag: 'v3gc', name: 'V3gc Bypass valve', quantity: 'onOff', signal: 'bypassed' },
      { vid: 2712, tag: 'v3gc_OD', name: 'V3gc Opening degree', quantity: 'percent', signal: 'bypassed' },
      { vid: 2551, tag: 'tc', name: 'Tc Condensing temp.', quantity: 'temperature', signal: 'condensing' },
      { vid: 2555, tag: 'pc', name: 'Pc Discharge pressure', quantity: 'pressure', signal: 'inletPressure' },
      SHARED.vhp,
    ],
  },
  hpControl: {
    ...CONTROLLER, ordernum: '990Q0112', quantity: 'pressure', highestSetpoint: 120,
    parameters: [
      main(SHARED.pgc),
      { vid: 2721, tag: 'pgc_reference', name: 'Pgc Reference', quantity: 'pressure', signal: 'setpoint' },
      { ...SHARED.vhp, logged: true },
      { vid: 2722, tag: 'ejector_od', name: 'Ejector capacity', quantity: 'percent', signal: 'ejector' },
      SHARED.shp,
      SHARED.sgc,
      SHARED.prec,
    ],
  },
  receiver: {
    ...CONTROLLER, ordernum: '990Q0113', quantity: 'pressure',
    parameters: [
      main(SHARED.prec),
      { vid: 2731, tag: 'trec', name: 'Trec Receiver temp.', quantity: 'temperature', signal: 'saturation' },
      { vid: 2732, tag: 'reference', name: 'Prec Reference', quantity: 'pressure', signal: 'setpoint' },
      { vid: 2733, tag: 'reference_derived', name: 'Trec Reference', quantity: 'temperature', signal: 'saturationReference' },
      { vid: 2734, tag: 'vrec', name: 'Vrec Opening degree', quantity: 'percent', signal: 'valve', logged: true },
      { vid: 2735, tag: 'running_cap', name: 'Parallel compression', quantity: 'percent', signal: 'capacity' },
      SHARED.pgc,
      SHARED.vhp,
      SHARED.shp,
      SHARED.sd,
    ],
  },
  heatReclaim: {
    ...CONTROLLER, ordernum: '990Q0114', quantity: 'temperature', highestSetpoint: 80,
    parameters: [
      { vid: 2751, tag: 'shr8', name: 'Shr8 Tank temp.', quantity: 'temperature', signal: 'value', logged: true },
      { vid: 2752, tag: 'reference', name: 'Heat reclaim reference', quantity: 'temperature', signal: 'setpoint' },
      { vid: 2753, tag: 'consumer_demand', name: 'Heat demand', quantity: 'percent', signal: 'demand' },
      { vid: 2754, tag: 'pump_status', name: 'Pump', quantity: 'onOff', signal: 'running', logged: true },
      { vid: 2755, tag: 'shr3', name: 'Shr3 Water in', quantity: 'temperature', signal: 'waterIn' },
      { vid: 2756, tag: 'shr4', name: 'Shr4 Water out', quantity: 'temperature', signal: 'waterOut' },
      { vid: 2757, tag: 'shr2', name: 'Shr2 Gas out', quantity: 'temperature', signal: 'gasOut' },
      { vid: 2758, tag: 'v3hr', name: 'V3hr Valve', quantity: 'onOff', signal: 'running', labels: THREE_WAY_VALVE },
      { vid: 2759, tag: 'enable', name: 'Heat reclaim enable', quantity: 'onOff', signal: 'running' },
      SHARED.sd,
    ],
  },
  tapWater: {
    ...CONTROLLER, ordernum: '990Q0115', quantity: 'temperature', highestSetpoint: 80,
    parameters: [
      { vid: 2771, tag: 'stw8', name: 'Stw8 Tank temp.', quantity: 'temperature', signal: 'value', logged: true },
      { vid: 2772, tag: 'reference', name: 'Tap water reference', quantity: 'temperature', signal: 'setpoint' },
      { vid: 2774, tag: 'pump_status', name: 'Pump', quantity: 'onOff', signal: 'running', logged: true },
      { vid: 2775, tag: 'stw3', name: 'Stw3 Water in', quantity: 'temperature', signal: 'waterIn' },
      { vid: 2776, tag: 'stw4', name: 'Stw4 Water out', quantity: 'temperature', signal: 'waterOut' },
      { vid: 2777, tag: 'stw2', name: 'Stw2 Gas out', quantity: 'temperature', signal: 'gasOut' },
      { vid: 2778, tag: 'v3tw', name: 'V3tw Valve', quantity: 'onOff', signal: 'running', labels: THREE_WAY_VALVE },
      { vid: 2779, tag: 'enable', name: 'Tap water enable', quantity: 'onOff', signal: 'running' },
      SHARED.sd,
    ],
  },
  packSuctionGroup: {
    ...CONTROLLER, ordernum: '990Q0116', quantity: 'pressure',
    parameters: [
      ...SUCTION_PARAMETERS,
      { vid: 2508, tag: 'pc', name: 'Pc Discharge pressure', quantity: 'pressure', signal: 'inletPressure', from: 'gasCooler' },
    ],
  },
  // The compressors for frozen goods discharge into the suction line of those for chilled goods.
  boosterGroup: {
    ...CONTROLLER, ordernum: '990Q0117', quantity: 'pressure',
    parameters: [
      ...SUCTION_PARAMETERS,
      { vid: 2508, tag: 'pc', name: 'Pc Discharge pressure', quantity: 'pressure', signal: 'value', from: 'packSuctionGroup' },
    ],
  },
} satisfies Record<string, Model>
