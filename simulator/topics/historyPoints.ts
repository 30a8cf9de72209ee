// What a unit logs, and what it has logged. Times in this file are seconds on the unit's clock.
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import type { Device } from '../plant/layOutDevices'
import type { Parameter, Reading } from '../plant/models'
import { storedValue } from '../plant/quantities'
import { readingAt } from '../plant/readings'
import { minutesSince } from '../plant/schedules'
import { plantTime } from '../plant/signals'
import { perUnit, type Unit, unitClock } from '../state'
import { Refusal } from '../wire/command'

export interface HistoryPoint extends Parameter {
  index: number
  device: Device
}

const SAMPLE_RATE = 120
const LOGGED_FOR = 60 * 24 * 3600_000
const OFFLINE_FOR = 3 * 3600_000
/** A defrost no longer shows in a case's temperature so long after it began. */
const DEFROST_FELT_FOR = 50 * 60_000
const DEFROST: Reading = { quantity: 'onOff', signal: 'defrost' }

const numberingOf = perUnit(() => ({ points: [] as HistoryPoint[], devices: [] as Device[] }))

/** A point keeps its index when a device before it stops logging, or the plant is laid out anew. */
function numberedPoints(unit: Unit) {
  const numbering = numberingOf(unit)
  const { points } = numbering
  if (numbering.devices === unit.devices) return points
  numbering.devices = unit.devices
  const known = new Set(points.map(({ device }) => device))
  for (const device of unit.devices.filter((each) => !known.has(each))) {
    for (const parameter of loggedParameters(device)) {
      points.push({ ...parameter, device, index: points.length })
    }
  }
  return points
}

export function loggedPoints(unit: Unit) {
  const logging = new Set(unit.devices.filter(({ record }) => !record.logsNothing))
  return numberedPoints(unit).filter(({ device }) => logging.has(device))
}

export function pointAt(unit: Unit, index: number) {
  const point = numberedPoints(unit)[index]
  if (point && !point.device.record.logsNothing) return point
  throw new Refusal(XmlErrorCode.HISTORY_INDEX, 'Invalid history index')
}

export function pointName({ device: { model, record }, name }: HistoryPoint) {
  return model.parameters.length > 0 ? `${record.name}: ${name}` : record.name
}

export function secondsNow(unit: Unit) {
  return Math.floor(unitClock(unit) / 1000)
}

export function sampleRateOf({ record }: Unit, { device }: HistoryPoint) {
  return device.record.sampleRate ?? record.sampleRate ?? SAMPLE_RATE
}

export function loggedSince(unit: Unit, { device }: HistoryPoint) {
  const loggedFor = device.record.hasLoggedFor ?? unit.record.hasLoggedFor ?? LOGGED_FOR
  return Math.floor(unitClock(unit, unit.site.startedAt - loggedFor) / 1000)
}

/** When the point was sampled between two times, both included. */
export function loggedTimes(unit: Unit, point: HistoryPoint, from: number, to: number) {
  return sampleTimes(unit, point, from, to).filter((time) => hadPower(unit, time))
}

/** Also the times at which a power cut kept the unit from it. */
export function sampleTimes(unit: Unit, point: HistoryPoint, from: number, to: number) {
  const rate = sampleRateOf(unit, point)
  const first = Math.ceil(Math.max(from, loggedSince(unit, point)) / rate) * rate
  const length = Math.floor((Math.min(to, secondsNow(unit)) - first) / rate) + 1
  return Array.from({ length }, (_, step) => first + step * rate)
}

export function hadPower(unit: Unit, time: number) {
  const { powerCut, clockAhead = 0 } = unit.record
  const moment = time * 1000 - clockAhead
  return !powerCut || moment < powerCut.from || moment >= powerCut.to
}

/** Nothing while the device was offline. */
export function valueAt(unit: Unit, point: HistoryPoint, time: number, reading: Reading = point) {
  const { device } = point
  const { startedAt, record } = unit.site
  const moment = time * 1000 - (unit.record.clockAhead ?? 0)
  if (device.record.offline && moment >= startedAt - OFFLINE_FOR) return undefined
  if (record.live) return readingAt(device, reading, moment)

  // The past of a still plant leads up to the values that it shows, and stays on them. It keeps
  // its defrost schedules, but for a defrost that would still be felt when the site starts.
  const rate = sampleRateOf(unit, point)
  const lastSample = Math.floor(unitClock(unit, startedAt) / 1000 / rate) * rate
  const still = plantTime(unit)
  const defrostBegan = moment - (minutesSince(device.defrostStarts, moment) ?? 0) * 60_000
  const scheduleTime = defrostBegan < startedAt - DEFROST_FELT_FOR ? moment : still
  return readingAt(device, reading, still - Math.max(0, lastSample - time) * 1000, scheduleTime)
}

/** As the history file holds it. A broken sensor leaves a gap too. */
export function storedValueAt(unit: Unit, point: HistoryPoint, time: number) {
  const value = valueAt(unit, point, time) ?? Number.NaN
  return Number.isNaN(value) ? undefined : storedValue(point.quantity, value)
}

export function isDefrostingAt(unit: Unit, point: HistoryPoint, time: number) {
  return valueAt(unit, point, time, DEFROST) === 1
}

/** A plain point has no parameters, and logs its one value under its own name. */
function loggedParameters({ role, model, record }: Device): Parameter[] {
  if (role === 'zone') return []
  if (model.parameters.length > 0) return model.parameters.filter(({ logged }) => logged)
  return [{ name: record.name, vid: 0, quantity: model.quantity, signal: 'value' }]
}
