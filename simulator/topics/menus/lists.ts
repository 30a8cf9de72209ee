// Which list a command means, and the rows of that list with the values that the unit keeps.
import { ComboCode, StrType } from '@/unit/devices/enumerations'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import type { Device } from '../../plant/layOutDevices'
import { perUnit, type Unit } from '../../state'
import { Refusal } from '../../wire/command'
import type { Row, RowValue } from './rows'
import { type Subject, type Tab, tabsOf } from './tables'

export interface List extends Subject {
  id: string
  tab: Tab
  groups: string[]
  group: number
  /** The command names no device or group of this list, and the first stands in. */
  isStandIn: boolean
}

export type NumberedRow = Row & Required<Pick<Row, 'pnum' | 'bnum' | 'ef'>>

type Attributes = Record<string, string | undefined>

/** Its lists are those of any one device. */
export const DEVICE_TABLE = '20018'

/** Above every number that means something to a client. */
const FIRST_FREE_PNUM = 6000
const DEVICE_NAMED_BY = ['nodetype', 'stype', 'arg1', 'arg2', 'arg3']

/** Points all carry one `combo`, and are told apart by their type. */
const POINT_TYPES: Record<string, StrType> = {
  [ComboCode.COMBO_MIS_OI]: StrType.STR_TYPE_OI,
  [ComboCode.COMBO_MIS_RO]: StrType.STR_TYPE_RO,
  [ComboCode.COMBO_MIS_SI]: StrType.STR_TYPE_SI,
  [ComboCode.COMBO_MIS_VO]: StrType.STR_TYPE_VO,
  [ComboCode.COMBO_OI]: StrType.STR_TYPE_OI,
  [ComboCode.COMBO_RO]: StrType.STR_TYPE_RO,
  [ComboCode.COMBO_SI]: StrType.STR_TYPE_SI,
  [ComboCode.COMBO_VO]: StrType.STR_TYPE_VO,
}

/** How many there are of what `arg1` counts from 1. */
const NUMBERED: Record<string, number> = { [ComboCode.COMBO_SENS]: 10, [ComboCode.COMBO_CPT]: 7 }

const valuesOf = perUnit(() => new Map<string, RowValue>())

export function addressedList(unit: Unit, attributes: Attributes): List {
  const { index = '0', useparent, parentbnum, bpidx } = attributes
  // The security list is also asked for by its whole menu id, "20091-4".
  const [tableaddress = ''] = (attributes.tableaddress ?? '').split('-')
  const tab = tabsOf(unit, tableaddress)[index]
  if (!tab) throw new Refusal(XmlErrorCode.INVALID_INDEX, 'Invalid index')

  const isDeviceTab = tableaddress === DEVICE_TABLE
  const devices = isDeviceTab ? [namedDevice(unit, attributes)] : devicesOfCombo(unit, tab.combo)
  const numbers = NUMBERED[tab.combo ?? ''] ?? 0
  // -1 where the list has several to choose from, and the command names none of them.
  const choice = (count: number, place: number) => {
    if (count === 0) return 0
    return place >= 0 && place < count ? place : -1
  }
  const device = choice(devices.length, devices.findIndex(isNamedBy(attributes)))
  const number = choice(numbers, Number(attributes.arg1) - 1)
  const groups = typeof tab.groups === 'function' ? tab.groups({ unit, bpidx }) : (tab.groups ?? [])
  const group = choice(groups.length, Number(attributes.group ?? 0))

  return {
    id: `${tableaddress}-${index}`,
    unit,
    tab,
    device: devices[Math.max(0, device)],
    number: numbers ? Math.max(0, number) + 1 : undefined,
    parent: useparent === '1' && devices.length === 0 ? Number(parentbnum) : undefined,
    bpidx,
    groups,
    group: Math.max(0, group),
    isStandIn: [device, number, group].includes(-1),
  }
}

export function namedDevice(unit: Unit, attributes: Attributes) {
  const device = unit.devices.find(isNamedBy(attributes))
  if (!device) throw new Refusal(XmlErrorCode.ADDRESS_NOT_FOUND, 'Address not found')
  return device
}

export function devicesOfCombo({ devices }: Unit, combo: string = ComboCode.COMBO_NONE) {
  if (combo === ComboCode.COMBO_NONE) return []
  const type = POINT_TYPES[combo]
  return devices.filter(({ fields }) => (type ? fields.type === type : fields.combo === combo))
}

/** The rows of the list's group, on all pages and in all sub-groups. */
export function rowsOf(list: List): NumberedRow[] {
  const { rows = [] } = list.tab
  const values = valuesOf(list.unit)
  return (Array.isArray(rows) ? rows : rows(list))
    .map((declared, place) => {
      const bnum = declared.kind === 'subView' ? place + 1 : 0
      const row = { pnum: FIRST_FREE_PNUM + place, bnum, ef: 0, ...declared }
      return { ...row, value: values.get(keyOf(list, row)) ?? row.value }
    })
    .filter(({ group = list.group }) => group === list.group)
    .filter(({ kind, value }) => kind !== 'file' || value !== '')
}

export function keep(list: List, row: NumberedRow, value: RowValue) {
  if (row.onWrite) row.onWrite(value)
  else valuesOf(list.unit).set(keyOf(list, row), value)
}

function keyOf({ id, device, number, parent, group }: List, { setting, pnum, bnum }: NumberedRow) {
  return setting ?? [id, device?.seed, number, parent, group, pnum, bnum].join()
}

function isNamedBy(attributes: Attributes) {
  return ({ fields }: Device) =>
    DEVICE_NAMED_BY.every((name) => Number(attributes[name] ?? 0) === Number(fields[name] ?? 0))
}
