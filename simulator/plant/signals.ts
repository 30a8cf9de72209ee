// Every value is a function of device and time alone, so the history agrees with what was shown.
import type { Unit } from '../state'
import { chance, wander } from './chance'
import type { Device } from './layOutDevices'
import { CaseState, type DeviceRole } from './models'

/** Metric numbers; on and off are 1 and 0. */
export interface Signals {
  value: number
  state: number
  [name: string]: number | undefined
}

const MINUTES_A_DAY = 24 * 60
const DEFROST = { every: 6 * 60, latestStart: 5 * 60, duration: 25, pullDown: 20 }
const WARM_SPELL = { every: 20, duration: 12 }

/** Where the time of a site that is not live stands: store open, no defrost due. */
const STILL_MOMENT = new Date(2024, 2, 5, 11, 55).getTime()
const METERS_INSTALLED = Date.UTC(2022, 0, 1) / 60_000

export function plantTime({ site }: Unit) {
  return site.record.live ? site.now() : STILL_MOMENT
}

export function signalsNow(unit: Unit, device: Device) {
  return signalsAt(device, plantTime(unit))
}

export function signalsAt({ role, record, seed }: Device, time: number): Signals {
  const minute = time / 60_000 - new Date(time).getTimezoneOffset()
  const hour = (minute % MINUTES_A_DAY) / 60
  const signals = BEHAVIOURS[role]({
    record,
    time,
    minute,
    phase: chance(seed, 0),
    drift: (period) => wander(seed + period, minute / period),
    open: hour >= 6 && hour < 22 ? 1 : 0,
    outdoor: 11 - 5 * Math.cos(((hour - 3) / 12) * Math.PI) + 3 * wander(0, minute / 2000),
  })
  return { state: 1, ...signals, value: record.value ?? signals.value }
}

interface Moment {
  record: Device['record']
  time: number
  /** On the store's wall clock. */
  minute: number
  /** From 0 to 1, the device's own. */
  phase: number
  /** From -1 to 1, turning about once in so many minutes. */
  drift(period: number): number
  open: number
  outdoor: number
}

type Behaviour = (moment: Moment) => Partial<Signals> & { value: number }

const withOpeningHours: Behaviour = ({ record, open }) => ({
  value: record.atNight ? 1 - open : open,
})

const BEHAVIOURS: Record<DeviceRole, Behaviour> = {
  case: caseSignals,
  rack: ({ drift, open }) => ({ value: 45 + 15 * open + 12 * drift(6) }),
  suctionGroup: ({ record: { setpoint = 3.3 }, drift, open }) => {
    const value = setpoint + 0.15 * drift(2)
    // The dew point of R448A at this gauge pressure, closely enough.
    const evaporation = 2620 / (11.33 - Math.log(value + 1)) - 273
    return {
      value,
      setpoint,
      evaporation,
      capacity: 45 + 15 * open + 20 * drift(2),
      suctionGas: evaporation + 14 + drift(5),
      dischargeGas: 72 + 5 * drift(7),
      night: 1 - open,
    }
  },
  condenser: ({ record: { setpoint = 28 }, drift, outdoor }) => ({
    value: setpoint + 1.5 * drift(4),
    setpoint,
    capacity: 25 + 2 * outdoor + 10 * drift(4),
    outdoor,
  }),
  hvac: ({ record: { setpoint = 20 }, drift, open, outdoor }) => {
    const deviation = 1.2 * drift(25)
    return {
      value: setpoint + deviation,
      setpoint,
      state: Math.abs(deviation) < 0.4 ? 0 : deviation > 0 ? 1 : 2,
      supplyAir: setpoint - 6 * deviation,
      returnAir: setpoint + deviation + 0.6,
      humidity: 45 + 6 * drift(60),
      carbonDioxide: 480 + 220 * open + 60 * drift(30),
      fan: 1,
      outdoor,
    }
  },
  meter: ({ record: { setpoint = 60 }, minute, drift, open }) => {
    const value = setpoint * (0.7 + 0.45 * open + 0.06 * drift(3))
    return {
      value,
      energy: (setpoint * (minute - METERS_INSTALLED)) / 60,
      powerFactor: 0.94 + 0.02 * drift(9),
      frequency: 50 + 0.05 * drift(1),
      voltage: 230 + 2 * drift(5),
      current: (value * 1000) / (3 * 230 * 0.94),
    }
  },
  zone: withOpeningHours,
  light: withOpeningHours,
  relay: withOpeningHours,
  input: () => ({ value: 0 }),
  sensor: ({ record: { setpoint = 19 }, drift }) => ({ value: setpoint + 1.5 * drift(20) }),
  variableOutput: ({ record: { setpoint = 50 }, drift }) => ({ value: setpoint + 15 * drift(8) }),
  leakDetector: ({ drift }) => ({ value: 6 + 4 * drift(15) }),
}

function caseSignals({ record, time, minute, phase, drift, open }: Moment) {
  const { setpoint = 2, defrosting, defrostStartedAt = 0, runsWarm } = record
  const sinceScheduled = (minute - phase * DEFROST.latestStart) % DEFROST.every
  const sinceByHand = time < defrostStartedAt ? Infinity : (time - defrostStartedAt) / 60_000
  const sinceDefrost = defrosting ? DEFROST.duration / 2 : Math.min(sinceScheduled, sinceByHand)
  const isDefrosting = sinceDefrost < DEFROST.duration
  const defrostHeat = isDefrosting
    ? sinceDefrost / DEFROST.duration
    : Math.max(0, 1 - (sinceDefrost - DEFROST.duration) / DEFROST.pullDown)
  const sinceWarm = (minute + phase * WARM_SPELL.every) % WARM_SPELL.every
  const warmth = runsWarm ? Math.max(0, Math.sin((sinceWarm / WARM_SPELL.duration) * Math.PI)) : 0

  const excess = Math.max(4 * defrostHeat, 8 * warmth)
  const value = record.value ?? setpoint + 1 + 0.8 * drift(6) + 0.2 * drift(1) + excess
  const highLimit = setpoint + 6
  const isCooling = !isDefrosting && value > setpoint + 0.5
  const runningState = isCooling ? CaseState.COOLING : CaseState.CUT_OUT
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
