import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { Claims } from '../../claims'
import type { Device } from '../../plant/layOutDevices'
import type { Unit } from '../../state'
import { Refusal } from '../../wire/command'
import { element, type Fields } from '../../wire/xml'
import { label, type Row, type TabRecord } from './rows'

/** Whose rows are asked for. */
export interface Subject {
  unit: Unit
  device?: Device
  /** The food group or sensitivity level, in the lists that have such in place of devices. */
  number?: number
  /** The `bnum` of the row whose sub-view this is. */
  parent?: number
  /** As the command gives it. The copy wizard names a controller by this alone. */
  bpidx?: string
}

export interface Tab extends Omit<TabRecord, 'rows' | 'groups'> {
  groups?: string[] | ((subject: Subject) => string[])
  /** A function is called anew for each command. */
  rows?: Row[] | ((subject: Subject) => Row[])
  /** Default: every unit has it. */
  isOn?(unit: Unit): boolean
  /** What reading the list does, before its rows are made. */
  onRead?(unit: Unit): void
  /** Laid over the reply to a read. */
  fields?(unit: Unit): Fields
}

const tables = new Map<string, Claims<Tab>>()

/** The tables that can be asked for by name. */
export const TABLE_NAMED = { wiz_scan: 20103, wiz_copy: 20104, wiz_scan_hvac: 20106 }

/** Gives every unit these tabs, by table address and index. Topics may share a table, not a tab. */
export function addMenus(menus: Record<string, Record<number, Tab>>) {
  for (const [tableaddress, tabs] of Object.entries(menus)) {
    const table = tables.get(tableaddress) ?? new Claims()
    tables.set(tableaddress, table)
    for (const [index, tab] of Object.entries(tabs)) table.claim(`${tableaddress}-${index}`, tab)
  }
}

/** Rows that only make sense with a device. */
export function ofDevice(rows: (unit: Unit, device: Device) => Row[]) {
  return ({ unit, device }: Subject) => (device ? rows(unit, device) : [label('None configured')])
}

/** By index; those of the unit's record take the place of the built-in ones. */
export function tabsOf(unit: Unit, tableaddress: number | string): Record<string, Tab> {
  const builtIn = tables.get(String(tableaddress))
  const own = unit.record.menus?.[tableaddress]
  if (!builtIn && !own) throw new Refusal(XmlErrorCode.DATA_ACCESS, 'Unknown table')
  const tabs = [...(builtIn ?? [])].filter(([, tab]) => tab.isOn?.(unit) ?? true)
  return { ...Object.fromEntries(tabs.map(([id, tab]) => [id.split('-')[1], tab])), ...own }
}

export function tabItems(unit: Unit, tableaddress: number | string) {
  const items = Object.entries(tabsOf(unit, tableaddress)).map(([index, tab]) => {
    const { label, authtype = 0, combo = 0, configuretype = 0, readOnly } = tab
    const editable = readOnly ? 0 : 1
    return element('tabitem', { index, label, authtype, combo, configuretype, editable })
  })
  return element('items', {}, items)
}
