/*
 * Turns the reply to an HVAC scan into layout table rows, and turns edited rows back into the
 * `hvac` items that configure the unit. Reading the reply, comparing devices, filling the common
 * fields and counting the colours are shared with the refrigeration scan; what is done here is the
 * HVAC part, where the unit's own I/O has no address. A row is tied to the model list by its
 * `listname`, whose position goes out as `index`.
 */
import type { Translate } from '@/lib/text'
import type { XmlItem } from '../wire/buildXml'
import type { XmlRecord } from '../wire/parseXml'
import type { TextRecord } from '../wire/reply'
import {
  countDiscoveryStatuses,
  describeScanDevice,
  isDuplicateScanDevice,
  type RefrigScan,
  readScanReply,
  type ScanDevice,
} from './discovery'
import { DEVICE_ONLINE, DiscoveryStatusColor, HvacUnitKind, LayoutDeviceType } from './enumerations'
import { type DeviceModelList, type DiscoveryTableRow, toCount } from './layoutRow'

export interface HvacLayoutConstraints {
  /** Where the generic models begin in the model list. */
  gen_ofs_ah: number
  /** The most HVAC devices. */
  max_ah: number
  /** The highest address. */
  max_naddr: string
  /**
   * The limit of `max_name` as a number, or 5 when the unit tells none.
   */
  max_namelen: number
  /** The longest name, where the unit tells it. */
  max_name?: string
}

export interface HvacScan
  extends Pick<RefrigScan, 'discoveryTableData' | 'discoveryDeviceStatusCnt' | 'contents'> {
  deviceConstraintsData: HvacLayoutConstraints
}

export function buildHvacDiscoveryTable(
  reply: XmlRecord,
  t: Translate,
  isOfflineProgramming: boolean,
): HvacScan {
  const { devices, limits, contents } = readScanReply(reply)
  // Positions are taken after filtering, so the device ids run from 1 without gaps.
  const rows = filterHvacScanDevices(devices, isOfflineProgramming).map((device, position) =>
    buildHvacDiscoveryRow(device, position, t),
  )
  return {
    discoveryTableData: rows,
    discoveryDeviceStatusCnt: countDiscoveryStatuses(rows),
    deviceConstraintsData: readHvacConstraints(limits),
    contents,
  }
}

export function buildHvacConfigureItems(
  rows: readonly DiscoveryTableRow[],
  models: DeviceModelList,
): XmlItem[] {
  // An optional field that is absent goes out as an empty string, so each item has the same
  // attributes.
  return rows.map((row) => ({
    tag: 'hvac',
    attributes: {
      name: row.name,
      type: row.deviceType,
      arg1: row.dim1 ?? '',
      ah: row.ah ?? '',
      model: row.model,
      filename: row.file ?? '',
      version: row.version ?? '',
      device: row.device ?? '',
      addr: row.address,
      list_name: row.listname ?? '',
      index: modelIndexOfListName(row, models),
    },
  }))
}

/** From 1; 0 when the list lacks the row's entry. */
function modelIndexOfListName({ listname }: DiscoveryTableRow, { modelList }: DeviceModelList) {
  return modelList.findIndex(({ _ }) => _ === listname) + 1
}

/**
 * Own I/O has no address to compare, so each wanted one is kept. Of the others the first at an
 * address wins: a second `gen_hvac` at 5 is dropped, but two at 0 both stay. Unless programming
 * offline, devices with `onln` '0' are left out.
 */
function filterHvacScanDevices(devices: readonly ScanDevice[], isOfflineProgramming: boolean) {
  const taken: ScanDevice[] = []
  for (const device of devices) {
    const { type, onln } = device
    const isWanted = isOfflineProgramming || onln === DEVICE_ONLINE
    if (isWanted && type === LayoutDeviceType.HVAC) taken.push(device)
    else if (!isOfflineProgramming && onln === '0') continue
    else if (!taken.some((other) => isDuplicateScanDevice(device, other))) taken.push(device)
  }
  return taken
}

function readHvacConstraints(limits: TextRecord): HvacLayoutConstraints {
  return {
    gen_ofs_ah: toCount(limits.gen_ofs_ah),
    max_ah: toCount(limits.max_ah),
    max_naddr: limits.max_naddr ?? '',
    max_namelen: toCount(limits.max_name) || 5,
    max_name: limits.max_name,
  }
}

function buildHvacDiscoveryRow(
  device: ScanDevice,
  position: number,
  t: Translate,
): DiscoveryTableRow {
  const isOwnIo = device.type === LayoutDeviceType.HVAC
  // Anything but '1', also a missing value, gives AHU.
  const unitKind = device.hvac_type === '1' ? HvacUnitKind.RTU : HvacUnitKind.AHU
  // Own I/O stays red even while it is online, so the green count holds only controllers.
  const isOnline = !isOwnIo && device.onln === DEVICE_ONLINE
  return {
    ...describeScanDevice(device, position, t),
    ah: toCount(device.ah),
    model: isOwnIo ? unitKind : device.mdl || '-',
    address: isOwnIo ? '-' : (device.addr ?? ''),
    status: isOnline ? DiscoveryStatusColor.GREEN : DiscoveryStatusColor.RED,
    dim1: device.dim1 || '0',
    dim2: device.dim2 || '0',
    dim3: device.dim3 || '0',
    ...{ model_idx: 0, rk: 0, sg: 0, num_sg: 0, max_sg: 0 },
  }
}
