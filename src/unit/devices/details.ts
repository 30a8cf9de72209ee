import { toArray } from '@/lib/lists'
import type { DeviceDetail, DeviceParameter, DeviceRecord } from './deviceRecord'

/** Some units wrap the details in a second `devicedetails` element. */
export function getDeviceDetails({ devicedetails }: DeviceRecord): DeviceDetail[] | null {
  const details = devicedetails?.devicedetail || devicedetails?.devicedetails?.devicedetail
  return details ? toArray(details) : null
}

export function getDeviceParameters(device: DeviceRecord): DeviceParameter[] {
  return (getDeviceDetails(device) ?? []).map(({ tag, value }) => ({ tag, value }))
}

/** A suction group without details shows its compressor summary in their place. */
export function foldCompressorParameters<Device extends DeviceRecord>(device: Device): Device {
  const { compressors, devicedetails } = device
  if (!compressors || devicedetails) return device
  const parameters = (['comp', 'total'] as const)
    .filter((tag) => compressors[tag] !== undefined)
    .map((tag) => ({ tag, value: compressors[tag] }))
  return { ...device, parameters }
}
