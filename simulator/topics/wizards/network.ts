// What a unit knows of its bus, beyond the devices of its layout.
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { type Device, SUCTION_ROLES } from '../../plant/layOutDevices'
import { perUnit, type Unit } from '../../state'
import { Refusal } from '../../wire/command'

export const UNCONFIGURED = 'Uncfg'

export const networkOf = perUnit(() => ({
  /** Found by a rescan, or left out of the layout. */
  unconfigured: [] as Device[],
  gateways: [] as { node: number; ip: string }[],
  scanningSince: undefined as number | undefined,
  isConfiguring: false,
}))

export const GROUP_TYPE_IN = { rack: 'racksuct', nocomp: 'nocomp_suction', gen_pack: 'gen_suction' }

/** Nothing for a device that is in no scan. */
export function scanTypeOf({ role, record, rack }: Device) {
  if (role === 'rack' || role === 'pack') return record.packType ?? 'rack'
  if (SUCTION_ROLES.includes(role)) return GROUP_TYPE_IN[rack[0]?.record.packType ?? 'rack']
  if (role === 'case') return record.withoutModel ? 'circuit' : 'gen_circuit'
  if (role === 'hvac') return record.withoutModel ? 'hvac' : 'gen_hvac'
  return undefined
}

export function hasAddress(type?: string) {
  return type === 'gen_pack' || type === 'gen_circuit' || type === 'gen_hvac'
}

export function knownDevices(unit: Unit) {
  return [...unit.devices, ...networkOf(unit).unconfigured]
}

/** Those whose settings can be copied. A controller's `bpidx` is its place here, from 1. */
export function controllersOf(unit: Unit) {
  return knownDevices(unit).filter((device) =>
    ['gen_circuit', 'gen_hvac'].includes(scanTypeOf(device) ?? ''),
  )
}

export function controllerAt(unit: Unit, bpidx: number) {
  const controller = controllersOf(unit)[bpidx - 1]
  if (!controller) throw new Refusal(XmlErrorCode.ADDRESS_NOT_FOUND, 'Address not found')
  return controller
}

export function requireOnline(controller: Device) {
  if (controller.record.offline) throw new Refusal(XmlErrorCode.OFFLINE_NODE, 'Node is offline')
  return controller
}

export function requireIdle(unit: Unit) {
  const { scanningSince, isConfiguring } = networkOf(unit)
  if (isConfiguring) throw new Refusal(XmlErrorCode.CONFIG_BUSY, 'Configuration in progress')
  if (scanningSince === undefined) return
  throw new Refusal(XmlErrorCode.IO_SCAN_INPROGRESS, 'Network scan in progress')
}
