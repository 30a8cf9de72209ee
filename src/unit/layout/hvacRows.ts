import type { Translate } from '@/lib/text'
import { DeviceKind } from '../devices/enumerations'
import { layoutDeviceTypeName } from './deviceNames'
import { LayoutDeviceType } from './enumerations'
import type { HvacLayoutConstraints } from './hvacScan'
import { type DiscoveryTableRow, maxDeviceId, toCount } from './layoutRow'
import {
  connectionAs,
  copyOf,
  isOnlineController,
  NEW_ROW,
  NO_ADDRESS,
  NO_MODEL,
  nameOfCopy,
  type Rows,
} from './rowEdits'

const { HVAC, GEN_HVAC } = LayoutDeviceType

type Names = readonly string[]

/** A scanned row shows the entry that names its model; a chosen entry stays. */
export function withHvacListName(row: DiscoveryTableRow, names: Names): DiscoveryTableRow {
  return row.listname ? row : { ...row, listname: findModelByName(row, names) }
}

function findModelByName(row: DiscoveryTableRow, names: Names) {
  // Of two entries that differ only in their code, the first would tell the unit of another controller.
  if (row.model === NO_MODEL) return undefined
  const own = names.find((name) => name === `${row.model} ${row.device}`)
  return own ?? names.find((name) => name.includes(row.model))
}

export const isHvacModelLocked = isOnlineController

/** The entries before `genericOffset` are the unit's own I/O, which has no address. */
export function isHvacAddressLocked(names: Names, row: DiscoveryTableRow, genericOffset: number) {
  return names.indexOf(row.listname ?? '') < genericOffset || isHvacModelLocked(row)
}

export function changeHvacModel(
  row: DiscoveryTableRow,
  position: number,
  names: Names,
  genericOffset: number,
  t: Translate,
): DiscoveryTableRow {
  const listname = names[position]
  if (listname === undefined || listname === row.listname) return row
  const deviceType = position < genericOffset ? HVAC : GEN_HVAC
  return {
    ...row,
    ...{ deviceType, listname },
    type: layoutDeviceTypeName(deviceType, t),
    ...connectionAs(deviceType, row),
    model: listname.split(' ')[0] ?? '',
    file: '',
    version: '',
    device: '',
  }
}

/** Only controllers count against the limit. The first copy repeats the source's number. */
export function copyHvacRows(
  count: number,
  source: DiscoveryTableRow,
  rows: Rows,
  limits: Pick<HvacLayoutConstraints, 'max_ah' | 'max_name'>,
  t: Translate,
): DiscoveryTableRow[] {
  const changed = [...rows]
  const isFull = () =>
    changed.filter(({ deviceType }) => deviceType === GEN_HVAC).length >= limits.max_ah
  for (let made = 0; made < count && !isFull(); made++) {
    const number = toCount(source.dim1) + made
    const name = nameOfCopy(source.name || ` ${t('t87')}`, number, limits)
    changed.push({ ...copyOf(source, maxDeviceId(changed) + 1), name, dim1: String(number) })
  }
  return changed
}

export function addHvacRow(rows: Rows, names: Names, t: Translate): DiscoveryTableRow[] {
  const [model = ''] = names
  const row: DiscoveryTableRow = {
    ...NEW_ROW,
    deviceId: maxDeviceId(rows) + 1,
    deviceType: HVAC,
    type: layoutDeviceTypeName(HVAC, t),
    category: DeviceKind.DEV_TYPE_HVAC,
    name: t('t87'),
    model,
    listname: model,
    model_idx: 1,
    address: NO_ADDRESS,
    ah: 0,
  }
  return [...rows, row]
}

/** A row without an address counts twice. */
export function canAddHvacRow(rows: Rows, { max_ah }: { max_ah: number }): boolean {
  const unaddressed = rows.filter(({ address }) => !address || address === NO_ADDRESS)
  return rows.length <= max_ah - unaddressed.length
}
