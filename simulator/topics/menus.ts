/*
 * Serves the unit's configuration menus as tables, tabs and rows, and takes writes to those rows.
 * A command is resolved in steps, each with its own refusal: tableaddress finds the menu, index
 * the tab, and for a write enterfunc, pnum and bnum the row. Rows are kept per unit and changed in
 * place, so a later read shows what was written. Some rows also carry an onWrite, which passes the
 * change on to the records of the unit or the site.
 */
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction } from '@/unit/wire/vocabulary'
import type { MenuRecord, RowRecord, SecurityLevel } from '../records'
import { perUnit, type Unit } from '../state'
import { type Command, Refusal, reply, required, requiredNumber, type Topic } from '../wire/command'
import { element } from '../wire/xml'
import { identityOf } from './units'

/** A row that does something once it has been written. */
type Row = RowRecord & { onWrite?(row: RowRecord): void }
/**
 * Keyed by the tab's index, which may have holes: the security tab is number 4 of a table without
 * 0 to 3.
 */
type Menu = Record<number, { label: string; rows?: Row[] }>

/**
 * The order must match the options of the level row, because the place in this list serves as that
 * row's iVal.
 */
const SECURITY_LEVELS: SecurityLevel[] = ['compatible', 'migration', 'enforcing']

export const menus: Topic = {
  [XmlAction.READ_TABLE]: (unit, command) => {
    const { tableaddress, menu } = addressedMenu(unit, command)
    return reply({ tableaddress }, [element('items', {}, tabItems(menu))])
  },

  [XmlAction.READ_LIST]: (unit, command) => {
    const { tableaddress, menu } = addressedMenu(unit, command)
    const rows = addressedRows(menu, command)
    return reply({ tableaddress, listcount: rows.length, multipage: 0 }, [
      element('items', {}, rows.map(rowElement)),
      element('tabs', { tableaddress }, [element('items', {}, tabItems(menu))]),
    ])
  },

  [XmlAction.WRITE_LIST]: (unit, command) => {
    const { enterfunc, pnum, bnum, value } = command.attributes
    // Attributes arrive as text, hence the String calls. A missing ef or bnum in a row counts as
    // 0, and a write without bnum takes the first row that fits the other two.
    const row = addressedRows(addressedMenu(unit, command).menu, command).find(
      (each) =>
        String(each.ef ?? 0) === enterfunc &&
        String(each.pnum) === pnum &&
        (bnum === undefined || String(each.bnum ?? 0) === bnum),
    )
    if (!row) throw new Refusal(XmlErrorCode.NOT_WRITABLE, 'Not writable')

    if (row.options) {
      const choice = requiredNumber(command, 'ival', XmlErrorCode.BAD_INPUT)
      // Two options allow 0 and 1, so an ival of 2 is refused before the row is changed.
      if (choice >= row.options.length) throw new Refusal(XmlErrorCode.BAD_INPUT, 'Bad input')
      row.iVal = choice
    } else if (row.value !== undefined) {
      // A write without a value keeps the old text.
      row.value = value ?? row.value
    }
    // Comes after the row has been changed, because the hooks read the new value from it.
    row.onWrite?.(row)
    return reply({ ival: row.iVal })
  },
}

/**
 * The record's menus are spread last, so a table given there replaces the built-in one of the same
 * address as a whole, with all its tabs.
 */
const menusOf = perUnit<Record<string, Menu>>((unit) => ({
  [ConfigurationMenuId.HOME_SCREEN]: { 0: { label: 'Store', rows: storeRows(unit) } },
  [ConfigurationMenuId.CONFIGURATION]: { 4: { label: 'Security', rows: securityRows(unit) } },
  ...unit.record.menus,
}))

function storeRows(unit: Unit): Row[] {
  const { record, site } = unit
  return [
    {
      name: 'Store name',
      token: '0|{Store_name}',
      pnum: 101,
      value: identityOf(unit).store_name,
      // Carries the new name over to the site's record; changing the row alone would show it in
      // this menu only.
      onWrite: ({ value }) => Object.assign(site.record, { storeName: value }),
    },
    {
      name: 'Unit Name',
      token: '0|{Unit_name}',
      pnum: 107,
      value: record.name,
      onWrite: ({ value }) => Object.assign(record, { name: value }),
    },
    {
      li: 9,
      name: 'Home screen',
      token: '4|{Home_Screen}',
      pnum: 110,
      iVal: record.homeScreen ?? 0,
      options: ['Dashboard', 'Equipment', 'Graphic view', 'Alarms'],
    },
  ]
}

/** A chosen level only counts once the first row has been pressed. */
function securityRows({ record }: Unit): Row[] {
  // The tab itself is still listed, but without rows.
  if (!record.security) return []
  // Held in a constant because the apply row reads its iVal when pressed, not when the rows are
  // built.
  const level: Row = {
    name: 'Session control',
    token: '4|{Security_Enf_Level}',
    ef: 100412,
    pnum: 5121,
    iVal: SECURITY_LEVELS.indexOf(record.security),
    options: ['Backward compatible', 'Permissive', 'Strict'],
  }
  const apply: Row = {
    name: 'Press to apply changes',
    token: '1|{Apply_Changes}',
    ef: 100411,
    pnum: 5120,
    onWrite() {
      record.security = SECURITY_LEVELS[level.iVal ?? 0]
      // Applying any level, even the one already in force, ends the unit's request for one.
      record.asksForSecurityLevel = false
    },
  }
  // The order shows on the wire: a row without an `li` of its own is numbered by its place.
  return [apply, level]
}

function addressedMenu(unit: Unit, command: Command) {
  const tableaddress = required(command, 'tableaddress')
  const menu = menusOf(unit)[tableaddress]
  if (!menu) throw new Refusal(XmlErrorCode.DATA_ACCESS, 'Unknown table')
  return { tableaddress, menu }
}

function addressedRows(menu: Menu, { attributes }: Command) {
  // Without an index the command means tab 0.
  const tab = menu[Number(attributes.index ?? 0)]
  if (!tab) throw new Refusal(XmlErrorCode.INVALID_INDEX, 'Invalid index')
  return tab.rows ?? []
}

function tabItems(menu: MenuRecord) {
  return Object.entries(menu).map(([index, { label }]) =>
    element('tabitem', { index, label, authtype: 1, combo: 0, configuretype: 0, editable: 1 }),
  )
}

function rowElement(row: RowRecord, place: number) {
  const { li = place, name, token, pnum, bnum = 0, ef = 0, iVal, options = [] } = row
  // A choice is shown by its text: iVal 1 of No and Yes gives Yes. Without options the lookup
  // finds nothing, and the row's own value is used.
  const value = options[iVal ?? 0] ?? row.value
  const eda = value === undefined ? 0 : 1
  // row.fields comes last, so a record can override any attribute set here.
  return element(
    'l',
    { li, name, token, pnum, bnum, ef, eda, iVal, value, type: 0, width: 20, ...row.fields },
    options.map((text, datavalue) => element('listdata', { datavalue }, text)),
  )
}
