// Every value is a function of device and time alone, so the history agrees with what was shown.
import type { Unit } from '../state'
import { chance, wander } from './chance'
import { type Device, rackMate, refrigerantOf } from './layOutDevices'
import type { DeviceRole } from './models'
import type { Refrigerant } from './refrigerants'
import { REFRIGERATION_BEHAVIOURS } from './refrigerationSignals'
import { minutesSince, wallMinute } from './schedules'

/** Metric numbers; on and off are 1 and 0. */
export interface Signals {
  value: number
  state: number
  [name: string]: number | undefined
}

const MINUTES_A_DAY = 24 * 60

/** Where the time of a site that is not live stands: store open, no defrost due. */
const STILL_MOMENT = new Date(2024, 2, 5, 11, 55).getTime()
const METERS_INSTALLED = Date.UTC(2022, 0, 1) / 60_000

export function plantTime({ site }: Unit) {
  return site.record.live ? site.now() : STILL_MOMENT
}

export function signalsNow(unit: Unit, device: Device) {
  return signalsAt(device, plantTime(unit))
}

/** `scheduleTime` is for the past of a still plant, whose defrosts keep to the true clock. */
export function signalsAt(device: Device, time: number, scheduleTime = time): Signals {
  const { role, seed } = device
  const former = device.record.formerSetpoints?.find(({ until }) => time < until)
  const record = former ? { ...device.record, setpoint: former.setpoint } : device.record
  const minute = wallMinute(time)
  const hour = (minute % MINUTES_A_DAY) / 60
  const signals = BEHAVIOURS[role]({
    record,
    time,
    minute,
    sinceScheduledDefrost: minutesSince(device.defrostStarts, scheduleTime),
    phase: chance(seed, 0),
    drift: (period) => wander(seed + period, minute / period),
    open: hour >= 6 && hour < 22 ? 1 : 0,
    outdoor: 11 - 5 * Math.cos(((hour - 3) / 12) * Math.PI) + 3 * wander(0, minute / 2000),
    refrigerant: refrigerantOf(device),
    signalsOf(mateRole) {
      const mate = rackMate(device, mateRole)
      return mate && signalsAt(mate, time)
    },
  })
  return { state: 1, ...signals, value: record.value ?? signals.value }
}

export interface Moment {
  record: Device['record']
  time: number
  /** On the store's wall clock. */
  minute: number
  /** Minutes. A case without a schedule has none, and defrosts at times of its own. */
  sinceScheduledDefrost?: number
  /** From 0 to 1, the device's own. */
  phase: number
  /** From -1 to 1, turning about once in so many minutes. */
  drift(period: number): number
  open: number
  outdoor: number
  refrigerant: Refrigerant
  /** Of another member of the same rack. */
  signalsOf(role: DeviceRole): Signals | undefined
}

export type Behaviour = (moment: Moment) => Partial<Signals> & { value: number }

const withOpeningHours: Behaviour = ({ record, open }) => ({
  value: record.atNight ? 1 - open : open,
})

const BEHAVIOURS: Record<DeviceRole, Behaviour> = {
  ...REFRIGERATION_BEHAVIOURS,
  hvac: ({ record: { setpoint = 20 }, drift, open, outdoor }) => {
    const deviation = 1.2 * drift(25)
    const state = Math.abs(deviation) < 0.4 ? 0 : deviation > 0 ? 1 : 2
    const humidity = 45 + 6 * drift(60)
    return {
      value: setpoint + deviation,
      setpoint,
      state,
      cooling: Number(state === 1),
      heating: Number(state === 2),
      supplyAir: setpoint - 6 * deviation,
      returnAir: setpoint + deviation + 0.6,
      humidity,
      dewPoint: setpoint + deviation - (100 - humidity) / 4.5,
      carbonDioxide: 480 + 220 * open + 60 * drift(30),
      fan: 1,
      outdoor,
    }
  },
  meter: ({ record: { setpoint = 60 }, minute, drift, open }) => {
    const value = setpoint * (0.7 + 0.45 * open + 0.06 * drift(3))
    const current = (value * 1000) / (3 * 230 * 0.94)
    return {
      value,
      peakDemand: setpoint * 1.24,
      energy: (setpoint * (minute - METERS_INSTALLED)) / 60,
      powerFactor: 0.94 + 0.02 * drift(9),
      frequency: 50 + 0.05 * drift(1),
      voltage: 230 + 2 * drift(5),
      voltageB: 231 + 2 * drift(6),
      voltageC: 229 + 2 * drift(7),
      current,
      currentB: current * 1.04,
      currentC: current * 0.96,
    }
  },
  zone: withOpeningHours,
  light: withOpeningHours,
  relay: withOpeningHours,
  input: () => ({ value: 0 }),
  sensor: ({ record: { setpoint = 19 }, drift }) => ({ value: setpoint + 1.5 * drift(20) }),
  variableOutput: ({ record: { setpoint = 50 }, drift }) => ({ value: setpoint + 15 * drift(8) }),
  leakDetector: ({ record, drift }) => {
    const value = record.value ?? 6 + 4 * drift(15)
    return { value, highLimit: 100, overLimit: Number(value > 100) }
  },
  drive: ({ record: { setpoint = 38, value: pinned }, drift }) => {
    const value = pinned ?? setpoint + 4 * drift(1)
    // A fan of 7.5 kW: its power goes with the cube of its speed.
    const speed = value / 50
    return {
      value,
      setpoint,
      power: 7.5 * speed ** 3,
      current: 14.5 * speed ** 2,
      controlVoltage: 10 * speed,
      highLimit: 50,
      lowLimit: 20,
    }
  },
}
