/*
 * Turns the address in a command into one of the unit's devices, and throws a Refusal when none
 * matches.
 */
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import type { Unit } from '../state'
import { type Command, Refusal } from '../wire/command'

const ADDRESS_FIELDS = ['nodetype', 'stype', 'node', 'mod', 'point', 'arg1', 'arg2', 'arg3']

/** The device whose address a command carries. */
export function addressedDevice(unit: Unit, { attributes }: Command) {
  // A field that is absent counts as 0 on both sides, so a command may leave out an address field
  // that is 0.
  const device = unit.devices.find(
    ({ fields }) =>
      ADDRESS_FIELDS.every((name) => Number(attributes[name] ?? 0) === Number(fields[name] ?? 0)) &&
      // Records count it from 1, commands from 0.
      Number(attributes.bpidx ?? 0) === Math.max(0, Number(fields.bpidx) - 1),
  )
  if (!device) throw new Refusal(XmlErrorCode.ADDRESS_NOT_FOUND, 'Address not found')
  return device
}
