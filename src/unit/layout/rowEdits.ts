import { DEVICE_ONLINE, DiscoveryStatusColor, LayoutDeviceType } from './enumerations'
import {
  type DeviceModelList,
  type DiscoveryTableRow,
  type LayoutConstraints,
  toCount,
  UNASSIGNED,
} from './layoutRow'

/** No edit changes a row or a list in place: each gives new ones. */
export type Rows = readonly DiscoveryTableRow[]

/** Of a kind that is on no bus. */
export const NO_ADDRESS = '-'
export const UNSET_ADDRESS = '0'
/** Of a controller whose scan names none. Model names have that character in them too. */
export const NO_MODEL = '-'

/** What every row starts with that the user adds: the unit has not seen its device yet. */
export const NEW_ROW = {
  status: DiscoveryStatusColor.RED,
  online: '0',
  cfg: '0',
  ip: '',
  dim1: '0',
  dim2: '0',
  dim3: '0',
  rk: 0,
  sg: 0,
  num_sg: 0,
  max_sg: 0,
  model_idx: 0,
  newDevice: true,
  assigned: false,
} satisfies Partial<DiscoveryTableRow>

export function changeRows(
  rows: Rows,
  isMeant: (row: DiscoveryTableRow) => boolean,
  change: Partial<DiscoveryTableRow>,
): DiscoveryTableRow[] {
  return rows.map((row) => (isMeant(row) ? { ...row, ...change } : row))
}

export function changeRow(rows: Rows, deviceId: number, change: Partial<DiscoveryTableRow>) {
  return changeRows(rows, (row) => row.deviceId === deviceId, change)
}

/** A copy is the same model, but another device. */
export function copyOf(source: DiscoveryTableRow, deviceId: number): DiscoveryTableRow {
  const address = source.address === NO_ADDRESS ? NO_ADDRESS : UNSET_ADDRESS
  return { ...source, ...NEW_ROW, deviceId, address, model_idx: source.model_idx }
}

/** Cut where the scan names the unit's limit. The number stays whole: it tells the copies apart. */
export function nameOfCopy(
  name: string,
  number: number,
  { max_name }: Pick<LayoutConstraints, 'max_name'>,
) {
  const ending = ` ${number}`
  const longest = toCount(max_name) || Number.POSITIVE_INFINITY
  return name.slice(0, Math.max(0, longest - ending.length)) + ending
}

/** What changes on the network when a row's kind becomes `kind`. */
export function connectionAs(kind: LayoutDeviceType, row: DiscoveryTableRow) {
  if (!isGeneric(kind)) return { address: NO_ADDRESS }
  // The unit's own I/O may be online. The controller that replaces it is not, or it would be locked unset.
  return row.deviceType === kind ? {} : { address: UNSET_ADDRESS, online: '0' }
}

/** It answers on the network, so its address and model are facts. */
export function isOnlineController({ deviceType, online }: DiscoveryTableRow): boolean {
  return isGeneric(deviceType) && online === DEVICE_ONLINE
}

/** The message key that says why a row cannot have this address, or the empty text. */
export function validateAddress(address: string, deviceId: number, rows: Rows, highest: number) {
  if (address === UNSET_ADDRESS) return ''
  if (Number(address) > highest || Number(address) < 0) return 't3520'
  return rows.some((row) => row.deviceId !== deviceId && row.address === address) ? 't517' : ''
}

export function modelNamesOf({ modelList }: DeviceModelList): string[] {
  return modelList.map((entry) => entry._)
}

/** The entry that names both the row's model and its code; else the second. */
export function findModelEntry({ model, code = '' }: DiscoveryTableRow, names: readonly string[]) {
  if (model === NO_MODEL) return undefined
  const exact = names.find((name) => name === `${model} ${code}`)
  return exact ?? names.find((name) => name.includes(code) && name.includes(model)) ?? names[1]
}

/** Whether a number names a pack or a suction group. */
export function isInUse(number: number): boolean {
  return number > 0 && number < UNASSIGNED
}

const { GEN_PACK, GEN_CIRCUIT, GEN_HVAC } = LayoutDeviceType

function isGeneric(kind: LayoutDeviceType) {
  return kind === GEN_PACK || kind === GEN_CIRCUIT || kind === GEN_HVAC
}
