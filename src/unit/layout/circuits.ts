import type { Translate } from '@/lib/text'
import { DeviceKind } from '../devices/enumerations'
import { CircuitFlagIndex } from '../menus/enumerations'
import { layoutDeviceTypeName } from './deviceNames'
import { LayoutDeviceType } from './enumerations'
import {
  type DiscoveryTableRow,
  type LayoutConstraints,
  maxDeviceId,
  toCount,
  UNASSIGNED,
} from './layoutRow'
import {
  connectionAs,
  copyOf,
  findModelEntry,
  isOnlineController,
  NEW_ROW,
  NO_ADDRESS,
  nameOfCopy,
  type Rows,
} from './rowEdits'

const { CIRCUIT, GEN_CIRCUIT, GEN_PACK } = LayoutDeviceType
const { IDX_IOCIRCUIT, IDX_SUBCOOL, IDX_MONITORING } = CircuitFlagIndex

/** The entry of the model list that stands for the circuit. */
export function circuitListName(row: DiscoveryTableRow, names: readonly string[]) {
  if (row.listname) return row.listname
  if (row.deviceType === GEN_CIRCUIT) return findModelEntry(row, names)
  if (toCount(row.subcool)) return names[IDX_SUBCOOL]
  if (toCount(row.is_monitor)) return names[IDX_MONITORING]
  return row.model === names[0] ? names[0] : names[IDX_IOCIRCUIT]
}

export const isCircuitModelLocked = isOnlineController

export function isCircuitAddressLocked(row: DiscoveryTableRow): boolean {
  return row.deviceType === CIRCUIT || isOnlineController(row)
}

export function changeCircuitModel(
  row: DiscoveryTableRow,
  position: number,
  names: readonly string[],
  limits: LayoutConstraints,
  t: Translate,
): DiscoveryTableRow {
  const listname = names[position] ?? ''
  const [model = '', code] = listname.split(' ')
  const deviceType = position < toCount(limits.gen_ofs_ct) ? CIRCUIT : GEN_CIRCUIT
  return {
    ...row,
    ...{ deviceType, listname, model, code },
    type: layoutDeviceTypeName(deviceType, t),
    ...connectionAs(deviceType, row),
    model_idx: position + 1,
    file: '',
    version: '',
    device: '',
    is_monitor: position === IDX_MONITORING ? '1' : '0',
    subcool: position === IDX_SUBCOOL ? '1' : '0',
  }
}

/** As many copies as the unit's limit leaves room for. They are in no suction group. */
export function copyCircuits(
  count: number,
  source: DiscoveryTableRow,
  rows: Rows,
  limits: LayoutConstraints,
  t: Translate,
): DiscoveryTableRow[] {
  const changed = [...rows]
  for (let made = 0; made < count && hasRoomForCircuit(changed, limits); made++) {
    const number = toCount(source.dim2) + made + 1
    changed.push({
      ...copyOf(source, maxDeviceId(changed) + 1),
      name: source.name ? nameOfCopy(source.name, number, limits) : `${t('t481')}${number}`,
      rk: UNASSIGNED,
      sg: UNASSIGNED,
      dim2: String(number),
      device: undefined,
    })
  }
  return changed
}

export function addFirstCircuit(rows: Rows, limits: LayoutConstraints, t: Translate) {
  if (!hasRoomForCircuit(rows, limits)) return [...rows]
  const circuit: DiscoveryTableRow = {
    ...NEW_ROW,
    deviceId: maxDeviceId(rows) + 1,
    deviceType: CIRCUIT,
    type: layoutDeviceTypeName(CIRCUIT, t),
    category: DeviceKind.DEV_TYPE_EVAP,
    name: t('t481'),
    model: t('t511'),
    address: NO_ADDRESS,
  }
  return [...rows, circuit]
}

/** Only controllers count, but their limit stops I/O circuits too. */
function hasRoomForCircuit(rows: Rows, limits: LayoutConstraints) {
  return countGenericControllers(rows) < toCount(limits.max_octl)
}

function countGenericControllers(rows: Rows) {
  return rows.filter(({ deviceType }) => [GEN_PACK, GEN_CIRCUIT].includes(deviceType)).length
}
