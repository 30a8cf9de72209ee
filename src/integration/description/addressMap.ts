/*
 * Turns the chosen pairs of device and address into tab-separated rows between a start and an end
 * mark and passes them to `saveFile`.
 */
import { saveFile } from '@/lib/saveFile'
import type { Choice, NumberEntry } from './enumerations'
import { withCrLf, writeNumber } from './writing'

export enum MappedDeviceKind {
  Gas_Detector_2 = 1,
  Gas_Detector_3 = 2,
  Coffee_Machine = 3,
}

export interface AddressMap {
  mapping: { device?: Choice<MappedDeviceKind>; address?: NumberEntry }[]
}

export function writeAddressMapFile(map: AddressMap) {
  // As plain text, a browser would add ".txt" to the name.
  saveFile(new Blob([addressMapText(map)], { type: 'application/octet-stream' }), '3rdpartymap')
}

function addressMapText({ mapping }: AddressMap) {
  // A pair without a device or with a cleared address gives no row. The enum's reverse lookup
  // writes the member's name, 3 as Coffee_Machine.
  const rows = mapping.flatMap(({ device, address }) =>
    device && address ? [`${MappedDeviceKind[device.value]}\t${writeNumber(address)}`] : [],
  )
  return withCrLf(['Name       Address', '<START>', ...rows, '<END>'].join('\n'))
}
