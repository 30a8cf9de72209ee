// The one way from a device's signals to a value that it shows, in any reply.
import type { Unit } from '../state'
import { type Device, rackMate } from './layOutDevices'
import type { Reading } from './models'
import { formatValue } from './quantities'
import { plantTime, signalsAt } from './signals'

export const OFFLINE_TEXT = 'OffLn'

/** Not a number where the sensor is broken, or is not fitted. */
export function readingAt(
  device: Device,
  { tag, from, signal }: Reading,
  time: number,
  scheduleTime = time,
) {
  const source = from ? rackMate(device, from) : device
  if (!source || (tag && tag === device.record.readsNaN)) return Number.NaN
  return signalsAt(source, time, scheduleTime)[signal] ?? 0
}

export function readingText(unit: Unit, device: Device, reading: Reading) {
  if (device.record.offline) return OFFLINE_TEXT
  const value = readingAt(device, reading, plantTime(unit))
  return reading.labels?.[value] ?? formatValue(unit, reading.quantity, value)
}

export function isMainValue({ signal, from }: Reading) {
  return signal === 'value' && !from
}

export function mainValueText(unit: Unit, device: Device) {
  const { parameters, quantity } = device.model
  return readingText(unit, device, parameters.find(isMainValue) ?? { quantity, signal: 'value' })
}

/** Nothing for a tag that the device's model does not have. */
export function taggedText(unit: Unit, device: Device, tag: string) {
  const parameter = device.model.parameters.find((each) => each.tag === tag)
  return parameter && readingText(unit, device, parameter)
}
