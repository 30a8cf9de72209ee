// How the values of racks, packs and cases move.
import { CaseState } from './models'
import { saturationPressure, saturationTemperature } from './refrigerants'
import { DEFROST_MINUTES } from './schedules'
import type { Behaviour, Moment } from './signals'

/**
 * All in minutes. `phase` times latestStart shifts a case's schedule, so that cases with different
 * phases do not defrost together.
 */
const DEFROST = { every: 6 * 60, latestStart: 5 * 60, duration: DEFROST_MINUTES, pullDown: 20 }
const WARM_SPELL = { every: 20, duration: 12 }

const rackLoad: Behaviour = ({ drift, open }) => ({ value: 45 + 15 * open + 12 * drift(6) })

/**
 * Parameters refer to the keys of the returned objects by `signal`, so renaming one here without
 * the models makes readingAt fall back to 0.
 */
export const REFRIGERATION_BEHAVIOURS = {
  case: (moment) => ({
    ...caseSignals(moment),
    ...(moment.record.threeSections && { ...section(moment, 'B', 1), ...section(moment, 'C', 2) }),
  }),
  rack: rackLoad,
  pack: rackLoad,
  suctionGroup: suction({ usualSetpoint: 3.3, swing: 0.15, dischargeGas: 72 }),
  packSuctionGroup: suction({ usualSetpoint: 25.5, swing: 0.5, dischargeGas: 95 }),
  boosterGroup: suction({ usualSetpoint: 12.3, swing: 0.3, dischargeGas: 58 }),
  // The value is settled first because the pressure derives from it, so a pinned temperature moves
  // both. For R448A, 28 °C gives about 12.8 bar.
  condenser: ({ record: { setpoint = 28, value: pinned }, drift, outdoor, refrigerant }) => {
    const value = pinned ?? setpoint + 1.5 * drift(4)
    return {
      value,
      setpoint,
      inletPressure: saturationPressure(refrigerant, value),
      capacity: 25 + 2 * outdoor + 10 * drift(4),
      outdoor,
    }
  },
  gasCooler: ({ record, drift, outdoor, refrigerant, signalsOf }) => {
    // It is the high-pressure valve that holds the pressure in the gas cooler.
    const control = signalsOf('hpControl')
    // Without an hpControl the pressure, and the inlet pressure and condensing temperature derived
    // from it, become NaN, while the outlet temperatures carry on.
    const value = control?.value ?? Number.NaN
    const outlet = 25 + 0.8 * drift(4)
    return {
      value,
      setpoint: record.setpoint ?? control?.setpoint,
      inletPressure: value + 0.8,
      condensing: saturationTemperature(refrigerant, value),
      outlet,
      outletReference: 25,
      valveInlet: outlet - 1,
      bypassed: 0,
      capacity: 25 + 2 * outdoor + 10 * drift(4),
      outdoor,
    }
  },
  // gasCooler asks for these signals, so this must not ask for those of gasCooler in turn, or the
  // two would depend on each other in a circle.
  hpControl: ({ record: { setpoint = 68 }, drift }) => ({
    value: setpoint + drift(3),
    setpoint,
    valve: 35 + 5 * drift(3),
    ejector: 20 + 4 * drift(5),
  }),
  receiver: ({ record: { setpoint = 37, value: pinned }, drift, refrigerant }) => {
    const value = pinned ?? setpoint + 0.5 * drift(3)
    return {
      value,
      setpoint,
      saturation: saturationTemperature(refrigerant, value),
      saturationReference: saturationTemperature(refrigerant, setpoint),
      valve: 40 + 6 * drift(3),
      capacity: 30 + 8 * drift(6),
    }
  },
  heatReclaim: waterHeater(45),
  tapWater: waterHeater(58),
} satisfies Record<string, Behaviour>

/**
 * Makes the behaviour of one kind of suction group; a record's own setpoint goes before the usual
 * one. For R744 the usual 25.5 bar evaporates at about -9.9 °C and 12.3 bar at about -31.9 °C.
 */
function suction(plant: { usualSetpoint: number; swing: number; dischargeGas: number }): Behaviour {
  return ({ record, drift, open, refrigerant }) => {
    const { setpoint = plant.usualSetpoint, offlineCompressor } = record
    const value = record.value ?? setpoint + plant.swing * drift(2)
    const evaporation = saturationTemperature(refrigerant, value)
    // With a compressor offline the capacity stops at 66, just under the two thirds that two of
    // three equal machines can deliver; a higher limit would call for the third.
    return {
      value,
      setpoint,
      evaporation,
      capacity: Math.min(45 + 15 * open + 20 * drift(2), offlineCompressor ? 66 : 100),
      suctionGas: evaporation + 14 + drift(5),
      dischargeGas: plant.dischargeGas + 5 * drift(7),
      night: 1 - open,
    }
  }
}

/**
 * The tank and the demand follow the same drift with opposite signs: at a drift of 0.5 a tank set
 * to 45 reads 45.75 and the demand falls to 50. The water and gas temperatures are offsets from
 * the tank, so they move with it.
 */
function waterHeater(usualSetpoint: number): Behaviour {
  return ({ record: { setpoint = usualSetpoint }, drift }) => {
    const value = setpoint + 1.5 * drift(12)
    return {
      value,
      setpoint,
      demand: 60 - 20 * drift(12),
      running: 1,
      waterIn: value - 12 + drift(5),
      waterOut: value + 5 + drift(5),
      gasOut: value - 7 + drift(4),
    }
  }
}

/** A further evaporator of a case: it defrosts with the first, and drifts by itself. */
function section(moment: Moment, letter: string, place: number) {
  // The pinned value is cleared because it belongs to the first section; setpoint, defrost and the
  // rest of the record still apply.
  const signals = caseSignals({
    ...moment,
    record: { ...moment.record, value: undefined },
    // Longer periods keep the sections apart: drift(6) becomes drift(8) for B and drift(10) for C.
    drift: (period) => moment.drift(period + 2 * place),
  })
  const evaporationPressure = saturationPressure(moment.refrigerant, signals.evaporation)
  // The letter turns `value` into `valueB`, so that the spread in `case` adds to the first
  // section's signals instead of overwriting them.
  return Object.fromEntries(
    Object.entries({ ...signals, evaporationPressure }).map(([name, value]) => [
      name + letter,
      value,
    ]),
  )
}

/**
 * Works from the time since the last defrost to the extra heat, from there to the temperature, and
 * from that to the state, so the order of the steps matters.
 */
function caseSignals({ record, time, minute, sinceScheduledDefrost, phase, drift, open }: Moment) {
  const { setpoint = 2, defrosting, startedDefrosts = [], runsWarm } = record
  const sinceScheduled =
    sinceScheduledDefrost ?? (minute - phase * DEFROST.latestStart) % DEFROST.every
  // Starts that lie in the future are skipped. findLast takes the last match in the list, so the
  // starts have to be in order of time. With none, the time since becomes infinite and the
  // schedule decides below.
  const byHand = startedDefrosts.findLast((start) => start <= time) ?? Number.NEGATIVE_INFINITY
  const sinceByHand = (time - byHand) / 60_000
  // The more recent defrost counts. The `defrosting` flag holds the case halfway through one,
  // whatever the clock says.
  const sinceDefrost = defrosting ? DEFROST.duration / 2 : Math.min(sinceScheduled, sinceByHand)
  const isDefrosting = sinceDefrost < DEFROST.duration
  // The heat climbs from 0 to 1 during the defrost and falls back over the pull-down: 5 of its 20
  // minutes after the end, 0.75 is left.
  const defrostHeat = isDefrosting
    ? sinceDefrost / DEFROST.duration
    : Math.max(0, 1 - (sinceDefrost - DEFROST.duration) / DEFROST.pullDown)
  const sinceWarm = (minute + phase * WARM_SPELL.every) % WARM_SPELL.every
  // The sine peaks 6 minutes into a spell and is negative from minute 12 to 20, where it is cut to
  // 0.
  const warmth = runsWarm ? Math.max(0, Math.sin((sinceWarm / WARM_SPELL.duration) * Math.PI)) : 0

  // The larger one counts, not the sum. At a setpoint of 2, leaving drift aside, a defrost peaks
  // at 7, below the limit of 8, while a warm spell reaches 11 and sets overLimit.
  const excess = Math.max(4 * defrostHeat, 8 * warmth)
  const value = record.value ?? setpoint + 1 + 0.8 * drift(6) + 0.2 * drift(1) + excess
  const highLimit = setpoint + 6
  const isCooling = !isDefrosting && value > setpoint + 0.5
  const runningState = isCooling ? CaseState.COOLING : CaseState.CUT_OUT
  // The fan stops during a defrost only at a setpoint of 0 or below; a case set to 2 keeps it
  // running.
  return {
    value,
    setpoint,
    state: isDefrosting ? CaseState.DEFROST : runningState,
    cutIn: setpoint + 2,
    highLimit,
    overLimit: Number(value > highLimit),
    returnAir: value + 1.4,
    supplyAir: value + (isCooling ? -2.6 : -0.5),
    evaporation: setpoint - 9 + 0.5 * drift(2),
    superheat: 8 + 1.5 * drift(3),
    valve: isCooling ? 38 + 14 * drift(3) : 0,
    cooling: Number(isCooling),
    defrost: Number(isDefrosting),
    fan: Number(!isDefrosting || setpoint > 0),
    day: open,
    night: 1 - open,
  }
}
