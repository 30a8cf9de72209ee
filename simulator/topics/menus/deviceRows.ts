// Rows that stand for a device's own record, so that a write counts wherever the device shows.
import { StrType } from '@/unit/devices/enumerations'
import type { Device } from '../../plant/layOutDevices'
import { type Quantity, scaleOf } from '../../plant/quantities'
import { mainValueText, readingText } from '../../plant/readings'
import { plantTime, signalsNow } from '../../plant/signals'
import type { Unit } from '../../state'
import { devicesInAlarm } from '../alarms'
import { addressText } from './kinds'
import { address, float, label, type More, type Row, select, text } from './rows'
import { calculationsOf } from './tree/calculations'

/**
 * Limits are in the unit from before conversion for display. A quantity that is absent here gets
 * no setpoint row.
 */
const SETPOINT_LIMITS: Partial<Record<Quantity, { min: number; max: number; decimals: number }>> = {
  pressure: { min: -0.5, max: 60, decimals: 2 },
  temperature: { min: -50, max: 50, decimals: 1 },
  frequency: { min: 20, max: 50, decimals: 1 },
}

const DIGITAL = { name: 4606, type: 4617, types: ['Normally open', 'Normally closed'] }
const ANALOG = { name: 4553, type: 4565 }

/** By these parameter numbers clients find the three rows of a point. */
const POINTS: Record<string, typeof DIGITAL & { address: number }> = {
  [StrType.STR_TYPE_OI]: { ...DIGITAL, address: 4701 },
  [StrType.STR_TYPE_RO]: { ...DIGITAL, address: 4702 },
  [StrType.STR_TYPE_SI]: { ...ANALOG, address: 4703, types: ['PT1000', 'NTC 10K', '4-20 mA'] },
  [StrType.STR_TYPE_VO]: { ...ANALOG, address: 4704, types: ['0-10 V', '2-10 V'] },
}

const COMMUNICATION_MODULE = 20
const STATUS_PARAMETERS = 7

export function nameRow(unit: Unit, { record }: Device, more?: More<string>) {
  return text('Name', record.name, {
    ...more,
    // Placed after the spread, so extras from a caller cannot replace the write to the record.
    onWrite(name) {
      // The site's alarms find their device by its first name, when they are first asked for.
      devicesInAlarm(unit)
      record.name = name
    },
  })
}

/** In the units of the display. None for a device that controls nothing. */
export function setpointRows(unit: Unit, device: Device, more?: More<number>): Row[] {
  const { quantity, highestSetpoint } = device.model
  const { setpoint } = signalsNow(unit, device)
  const limits = SETPOINT_LIMITS[quantity]
  if (setpoint === undefined || !limits) return []

  // A scale without a conversion shows the values unchanged.
  const { symbol, convert = (value: number) => value } = scaleOf(unit, quantity)
  return [
    float('Setpoint', convert(setpoint), {
      units: symbol,
      min: convert(limits.min),
      max: convert(highestSetpoint ?? limits.max),
      decimals: limits.decimals,
      ...more,
      onWrite(shown) {
        const { record } = device
        // The old setpoint must be saved before the new one overwrites it, with the plant time
        // until which it held.
        const former = { until: plantTime(unit), setpoint: record.setpoint }
        record.formerSetpoints = [...(record.formerSetpoints ?? []), former]
        // Undoes the display conversion from two of its points, which works only while convert is
        // linear. If convert turned Celsius into Fahrenheit, convert(0) would be 32 and convert(1)
        // 33.8, so 41 would be stored as about 5.
        record.setpoint = (shown - convert(0)) / (convert(1) - convert(0))
      },
    }),
  ]
}

/** The name, and for a point its address and type. */
export function identityRows(unit: Unit, device: Device, bnum = 0): Row[] {
  const { fields, seed } = device
  // A device whose type is not one of the four point types gets just its name row.
  const pnums = POINTS[fields.type ?? '']
  if (!pnums) return [nameRow(unit, device)]

  const place = {
    iotype: Number(fields.iotype ?? COMMUNICATION_MODULE),
    node: Number(fields.node),
    mod: Number(fields.mod),
    point: Number(fields.point),
  }
  // The three rows share bnum and differ in pnum, which is how a write tells them apart. The
  // number of calculation descriptions given as options is also the highest point number that the
  // address kind takes for a calculation.
  return [
    nameRow(unit, device, { pnum: pnums.name, bnum }),
    address('Bd-Pt', place, {
      pnum: pnums.address,
      bnum,
      ind: 1,
      options: calculationsOf(unit).list.map(({ description }) => description),
      onWrite(moved) {
        // Device fields hold text, so the parsed numbers are turned back into strings.
        for (const [name, value] of Object.entries(moved)) fields[name] = String(value)
        // The combined address is kept beside its parts and must change with them, as the service
        // tab shows it. Node 3, module 1, point 4 becomes 03-1.4.
        fields.addr = addressText(moved)
      },
    }),
    select('Type', pnums.types, { pnum: pnums.type, bnum, ind: 1, setting: `type of ${seed}` }),
  ]
}

export function statusRows(unit: Unit, device: Device): Row[] {
  const { model, record } = device
  const { state } = signalsNow(unit, device)
  // At most the first seven parameters are shown. A model without parameters falls back to a
  // single row with the main value.
  const readings = model.parameters
    .slice(0, STATUS_PARAMETERS)
    .map((parameter) => label(parameter.name, readingText(unit, device, parameter)))
  // Being offline hides the state, which otherwise serves as the index into the model's state
  // names.
  return [
    label('Status', record.offline ? 'Offline' : model.states[state]),
    ...(readings.length > 0 ? readings : [label('Value', mainValueText(unit, device))]),
  ]
}
