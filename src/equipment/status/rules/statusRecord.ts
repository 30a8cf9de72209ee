import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import type { EquipmentRecord } from '@/unit/devices/equipment'

/** One value of a device. Those that its record brings along have only `tag` and `value`. */
export interface StatusParameter {
  tag?: string
  vid?: string
  name?: string
  /** As the unit shows it, such as "4.5 °C" or "On". */
  value?: string
  /** The bare number. */
  parval?: string
}

/** All that is known of a device, as its status view shows it. */
export type StatusRecord<Polled extends EquipmentRecord = EquipmentRecord> = Omit<
  Polled,
  'parameters'
> & { parameters: StatusParameter[] }

/** A look-up takes the first match, so the freshest source of parameters stands first. */
export function toStatusRecord<Polled extends EquipmentRecord>(
  polled: Polled,
  parameterValues: readonly StatusParameter[] = [],
  listed: DeviceRecord = {},
): StatusRecord<Polled> {
  const parameters = [...parameterValues, ...ownParameters(polled)]
  // What the list had before the device went off line would pass for a reading.
  if (isOffline(polled)) return { ...polled, value: undefined, parameters }
  return { ...polled, parameters: [...parameters, ...ownParameters(listed)] }
}

export function isOffline({ status, online }: Pick<DeviceRecord, 'status' | 'online'>): boolean {
  return status === 'Offline' || online === '0'
}

export function hasModel({ modelname, ordernum }: DeviceRecord): boolean {
  return Boolean(modelname && ordernum)
}

function ownParameters({ parameters = [] }: DeviceRecord): StatusParameter[] {
  return parameters.map(({ tag, value }) => ({
    tag,
    value: typeof value === 'string' ? value : undefined,
  }))
}
