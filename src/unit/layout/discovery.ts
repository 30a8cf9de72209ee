import type { Translate } from '@/lib/text'
import { DeviceKind } from '../devices/enumerations'
import { CircuitFlagIndex } from '../menus/enumerations'
import type { XmlRecord } from '../wire/parseXml'
import { hasFields, type TextRecord, toRecord } from '../wire/reply'
import { busName, layoutDeviceTypeName } from './deviceNames'
import {
  DEVICE_ONLINE,
  DiscoveryStatusColor,
  LayoutDeviceType,
  SuctionGroupLimit,
} from './enumerations'
import {
  type DiscoveryTableRow,
  isCircuitRow,
  isPackRow,
  isSuctionRow,
  type LayoutConstraints,
  toCount,
  UNASSIGNED,
} from './layoutRow'
import { isSuctionOfPack } from './suctionGroups'

interface DiscoveryStatusCounts {
  statusOrangeCnt: number
  statusGreenCnt: number
  statusRedCnt: number
}

/** What a unit found on its networks, and its limits. */
export interface RefrigScan {
  discoveryTableData: DiscoveryTableRow[]
  discoveryDeviceStatusCnt: DiscoveryStatusCounts
  deviceConstraintsData: LayoutConstraints
  caseTypes: string[]
  /** Equal in two scans that name the same devices, groups and names. */
  contents: string
}

/** A `d` element of a scan. */
export type ScanDevice = TextRecord

interface ScanReply {
  devices?: { d?: ScanDevice[] }
  casetypes?: { type?: { name?: string }[] }
}

const { RACK, RACKSUCT, NO_COMP, NO_COMP_SUCT, CIRCUIT, QD300, UNKNOWN } = LayoutDeviceType
const { GEN_CIRCUIT, GEN_DRIVE, GEN_PACK, GEN_SUCT } = LayoutDeviceType
const { GREEN, ORANGE, RED, RED_ORANGE } = DiscoveryStatusColor

type Kinds = readonly (string | undefined)[]

const WITHOUT_ADDRESS: Kinds = [RACK, RACKSUCT, NO_COMP, CIRCUIT]
/** The sections of one case controller share its address. */
const NEVER_DUPLICATES: Kinds = [...WITHOUT_ADDRESS, GEN_CIRCUIT]
/** No devices of their own: they carry their pack's address. */
const SUB_ROWS: Kinds = [GEN_SUCT, NO_COMP_SUCT]

/** In the unit's languages. The Portuguese one also as it reads when it was encoded twice. */
const UNCONFIGURED_DEVICE_NAMES = [
  'Uncfg',
  'GnCFG',
  'Incfg',
  'UnKfg',
  'Nem k',
  'NãoCf',
  'NÃ£oCf',
  'NoCfg',
]

export function readScanReply(reply: XmlRecord) {
  const { devices, casetypes } = toRecord<ScanReply>(reply, {
    devices: { d: [{}] },
    casetypes: { type: [{}] },
  })
  const { d = [], ...limits } = devices ?? {}
  return {
    devices: d.filter(hasFields),
    limits: limits as TextRecord,
    caseTypes: casetypes?.type?.map(({ name = '' }) => name) ?? [],
    contents: d.map(identify).sort().join('\n'),
  }
}

const IDENTITY = ['type', 'name', 'addr', 'ip', 'mdl', 'dev', 'subcool', 'is_monitor', 'hvac_type']
const PLACE = ['rk', 'sg', 'ah', 'dim1', 'dim2', 'dim3']

/** Without what changes by itself, such as whether the device is online. */
function identify(device: ScanDevice) {
  return [...IDENTITY, ...PLACE].map((field) => device[field] ?? '').join('|')
}

export function buildDiscoveryTable(
  reply: XmlRecord,
  t: Translate,
  isOfflineProgramming: boolean,
): RefrigScan {
  const { devices, limits, caseTypes, contents } = readScanReply(reply)
  const kept = filterScanDevices(devices, isOfflineProgramming)
  const rows = kept.map((device, position) =>
    buildDiscoveryRow(device, position, discoveryStatusColor(device, kept), t),
  )
  return {
    discoveryTableData: arrangeDiscoveryRows(rows),
    discoveryDeviceStatusCnt: countDiscoveryStatuses(rows),
    deviceConstraintsData: limits,
    caseTypes,
    contents,
  }
}

export function isSubRow({ deviceType }: DiscoveryTableRow) {
  return SUB_ROWS.includes(deviceType)
}

export function countDiscoveryStatuses(rows: readonly DiscoveryTableRow[]): DiscoveryStatusCounts {
  const count = (color: DiscoveryStatusColor) =>
    rows.filter((row) => !isSubRow(row) && row.status.includes(color)).length
  return { statusOrangeCnt: count(ORANGE), statusGreenCnt: count(GREEN), statusRedCnt: count(RED) }
}

/**
 * The rows that the later steps start from. Without its pack and suction group, a case that is
 * online would be in no place, and Finish would leave it out.
 */
export function getRowsInUse(rows: DiscoveryTableRow[], isOfflineProgramming: boolean) {
  if (isOfflineProgramming) return rows
  // The unit's own I/O is marked red also while it is online. Left out, it would be lost with Finish.
  const isOnline = ({ status, online }: DiscoveryTableRow) =>
    !status.includes(RED) || online === DEVICE_ONLINE
  const isNeeded = (pack: DiscoveryTableRow) =>
    rows.some((row) => isCircuitRow(row) && row.rk === pack.rk && isOnline(row))
  const packs = rows.filter((row) => isPackRow(row) && (isOnline(row) || isNeeded(row)))
  return rows.filter((row) => {
    if (isSuctionRow(row)) return packs.some((pack) => isSuctionOfPack(row, pack))
    return isPackRow(row) ? packs.includes(row) : isOnline(row)
  })
}

/** The fields that the rows of both scans fill alike. */
export function describeScanDevice(device: ScanDevice, position: number, t: Translate) {
  const { type = '', name = '', mdl = '', addr = '', dev, ip, cfg } = device
  return {
    deviceId: position + 1,
    deviceType: type as LayoutDeviceType,
    type: layoutDeviceTypeName(type, t),
    name: UNCONFIGURED_DEVICE_NAMES.includes(name) ? `${mdl} ${addr}` : name || '-',
    code: dev || '-',
    version: device.ver || '-',
    deviceBus: busName(Number(device.bus), ip),
    file: device.fil,
    device: dev,
    ip,
    cfg,
    online: device.onln,
    category: toCount(device.cat1),
    multi: toCount(device.cat2) & Number(DeviceKind.DEV_MULTI_SECT),
    removed: false,
    newDevice: false,
    assigned: false,
  }
}

function filterScanDevices(devices: readonly ScanDevice[], isOfflineProgramming: boolean) {
  const kept: ScanDevice[] = []
  for (const device of devices) {
    const isWanted = isOfflineProgramming || device.onln === DEVICE_ONLINE
    if (isWanted && NEVER_DUPLICATES.includes(device.type)) kept.push(device)
    else if (!isOfflineProgramming && device.onln === '0') continue
    else if (!kept.some((other) => isDuplicateScanDevice(device, other))) kept.push(device)
  }
  return kept
}

/** Devices whose address is not set yet are several, and so are the parts of one. */
export function isDuplicateScanDevice(a: ScanDevice, b: ScanDevice) {
  return (
    a.type === b.type && a.addr === b.addr && toCount(a.addr) !== 0 && !SUB_ROWS.includes(a.type)
  )
}

function discoveryStatusColor(device: ScanDevice, kept: readonly ScanDevice[]) {
  const { type, addr, rk, onln } = device
  if (type === CIRCUIT) return RED
  const hasAddress = Boolean(addr) && addr !== '0' && !SUB_ROWS.includes(type)
  const isTakenTwice =
    hasAddress &&
    kept.some((other) => other !== device && other.addr === addr && (!other.rk || other.rk !== rk))
  if (isTakenTwice) return onln === '0' ? RED_ORANGE : ORANGE
  return onln === DEVICE_ONLINE ? GREEN : RED
}

function buildDiscoveryRow(
  device: ScanDevice,
  position: number,
  status: DiscoveryStatusColor,
  t: Translate,
): DiscoveryTableRow {
  const { type, cat1, cat2, case_type, circ_type, dim1, dim2, dim3 } = device
  const { subcool, sc, is_monitor, mx_naddr } = device
  const row = {
    ...describeScanDevice(device, position, t),
    ...{ cat1, cat2, case_type, circ_type, dim1, dim2, dim3, subcool, sc, is_monitor, mx_naddr },
    status,
    address: WITHOUT_ADDRESS.includes(type) ? '-' : device.addr || '-',
    model: device.mdl || '-',
    model_idx: 0,
    rk: toCount(device.rk),
    sg: toCount(device.sg),
    num_sg: toCount(device.num_sg),
    max_sg: type === RACKSUCT ? 0 : toCount(device.max_sg),
  }
  if (type === RACK) {
    return { ...row, model: t('t511'), max_sg: row.max_sg || SuctionGroupLimit.MAX_SG_RACK }
  }
  if (type !== CIRCUIT) return row
  const [modelKey, flag] = circuitKindOf(device)
  return { ...row, model: t(modelKey), model_idx: flag + 1, num_sg: 0, max_sg: 0 }
}

function circuitKindOf({ is_monitor, subcool }: ScanDevice): [string, CircuitFlagIndex] {
  if (toCount(is_monitor)) return ['t127', CircuitFlagIndex.IDX_MONITORING]
  if (toCount(subcool)) return ['t570', CircuitFlagIndex.IDX_SUBCOOL]
  return ['t511', CircuitFlagIndex.IDX_IOCIRCUIT]
}

/** The present layout first, then what is new. A new pack or drive gets the next free numbers. */
function arrangeDiscoveryRows(rows: readonly DiscoveryTableRow[]): DiscoveryTableRow[] {
  const highest = (field: 'rk' | 'sg') =>
    Math.max(0, ...rows.map((row) => row[field]).filter((number) => number < UNASSIGNED))
  const unplaced = (...kinds: Kinds) =>
    rows.filter(({ rk, deviceType }) => rk === 0 && kinds.includes(deviceType))
  const [rk, sg] = [highest('rk') + 1, highest('sg') + 1]
  return [
    ...rows.filter((row) => row.rk !== 0),
    ...unplaced(GEN_PACK, GEN_DRIVE).map((row, at) => ({ ...row, rk: rk + at, sg: sg + at })),
    ...unplaced(GEN_CIRCUIT),
    ...unplaced(UNKNOWN, QD300),
  ]
}
