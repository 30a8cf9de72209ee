/*
 * Answers the table and list requests of a menu client and turns rows into XML. A read without an
 * index returns the tabs of a table, and a read with one finds the list and sends a single page of
 * its rows. A write finds its row by three numbers, checks the user's rights, has the row's kind
 * parse the value, stores it and then records the change. Each check that fails throws a Refusal,
 * so the steps after it do not run.
 */
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction } from '@/unit/wire/vocabulary'
import type { UserRecord } from '../../records'
import type { Unit } from '../../state'
import { type Command, Refusal, reply, required, type Topic } from '../../wire/command'
import { element } from '../../wire/xml'
import { recordChange } from './auditTrail'
import { KINDS, optionElements } from './kinds'
import { addressedList, devicesOfCombo, keep, type List, type NumberedRow, rowsOf } from './lists'
import { Access, type Row } from './rows'
import { TABLE_NAMED, tabItems } from './tables'

export const menus: Topic = {
  [XmlAction.READ_TABLE]: (unit, command) => {
    const { table_name, tableaddress } = command.attributes
    if (tableaddress || !table_name) return tableReply(unit, required(command, 'tableaddress'))
    // Own entries are searched instead of indexing by the client's text, so a name such as
    // "constructor" cannot match an inherited property.
    const [, named = ''] = Object.entries(TABLE_NAMED).find(([name]) => name === table_name) ?? []
    return reply({ tableaddress: '' }, [element('tableaddress', {}, named), tabItems(unit, named)])
  },

  [XmlAction.READ_LIST]: (unit, command) => {
    const tableaddress = required(command, 'tableaddress')
    // The index is text, so "0" counts as given and still means a list. The home screen is read as
    // a list even without an index.
    const meansTable = !command.attributes.index && tableaddress !== ConfigurationMenuId.HOME_SCREEN
    if (meansTable) return tableReply(unit, tableaddress)

    const list = addressedList(unit, command.attributes)
    const { opens } = list.tab
    // The hook runs before any rows are gathered for the page, so what it changes can already show
    // in this reply.
    list.tab.onRead?.(unit)
    if (!opens) return pageReply(list, command)
    return reply({ tableaddress }, [element('tableaddress', {}, opens), tabItems(unit, opens)])
  },

  [XmlAction.WRITE_LIST]: (unit, command, user) => {
    const list = addressedList(unit, command.attributes)
    // A read may come before the client has chosen a device; a write must not land on a guess.
    if (list.isStandIn) throw new Refusal(XmlErrorCode.ADDRESS_NOT_FOUND, 'Address not found')
    const row = rowsOf(list).find(isNamedBy(command))
    // An unknown row, a read-only tab and a kind without take all end in the same refusal,
    // whatever rights the user has.
    const take = row && !list.tab.readOnly && KINDS[row.kind].take
    if (!take) throw new Refusal(XmlErrorCode.NOT_WRITABLE, 'Not writable')
    // A tab mask of 0 falls through to the row because of ||, while a row mask of 0 counts because
    // of ?? and opens the row to everyone.
    requireAccess(user, list.tab.authtype || (row.authtype ?? Access.CONFIGURE))

    const value = take(row, command.attributes)
    keep(list, row, value)
    // The row still holds its former value, so the new one is laid over a copy for the audit text.
    // Passwords are left out of that text.
    const shown = isPassword(row) ? '' : KINDS[row.kind].show({ ...row, value }).value
    recordChange(unit, user, auditPath(command, row), shown)
    const ival = typeof value === 'number' ? value : undefined
    return reply({ operation: 'Success', ival }, row.answer)
  },
}

export function requireAccess(user: UserRecord, mask: number) {
  // One shared bit is enough. Mask 6 lets in a user with 2 (6 & 2 = 2) but not one with 1. An
  // authtype that is not a number acts as 0 and passes only a mask of 0.
  if (mask === 0 || (mask & Number(user.authtype)) > 0) return
  throw new Refusal(XmlErrorCode.FAILED_AUTHORIZATION, 'Failed authorization')
}

function tableReply(unit: Unit, tableaddress: string) {
  return reply({ tableaddress }, [tabItems(unit, tableaddress)])
}

function pageReply(list: List, { attributes }: Command) {
  const { subgroups = [] } = list.tab
  // What a client still holds from the list before may be out of range here.
  const within = (count: number, asked?: string) => (Number(asked) < count ? Number(asked) : 0)
  const subgroup = within(subgroups.length, attributes.subgroup)
  // A row without a subgroup takes on the one asked for, so it shows in all of them.
  const inSubgroup = rowsOf(list).filter((row) => (row.subgroup ?? subgroup) === subgroup)
  // Pages count from 0, so rows on pages 0 and 3 make four pages, two of them empty. "every" is
  // not a number and counts as 0, so it adds no page.
  const pages = inSubgroup.reduce((last, { page }) => Math.max(last, Number(page) || 0), 0) + 1
  const page = within(pages, attributes.page)
  const rows = inSubgroup.filter((row) => row.page === 'every' || (row.page ?? 0) === page)

  const names = (texts: string[]) => texts.map((name) => element('groupname', {}, name))
  // Options shared through the listgroup are sent once for the page, taken from the first such
  // row. The select kind leaves them out of its own listData.
  const pageWide = rows.find(({ optionsBy }) => optionsBy === 'listgroup')?.options
  const extras = [
    element('groupnames', {}, names(list.groups)),
    element('subgroupnames', {}, names(subgroups)),
    element('listgroup', {}, optionElements(pageWide)),
  ]
  const { tableaddress } = attributes
  const counts = { listcount: rows.length, page, multipage: pages > 1 ? pages : 0 }
  return reply({ tableaddress, ...counts, ...list.tab.fields?.(list.unit) }, [
    element('items', {}, rows.map(rowElement)),
    ...extras.filter(({ children }) => children.length > 0),
    ...subTabs(list),
  ])
}

function subTabs({ unit, tab, device, isStandIn }: List) {
  // Devices share the sub-tabs in turn: with two sub-tabs, the third device (place 2) gets the
  // first one again.
  const place = device ? devicesOfCombo(unit, tab.combo).indexOf(device) : 0
  const tableaddress = tab.subTabs?.[place % tab.subTabs.length]
  if (!tableaddress || isStandIn) return []
  return [element('tabs', { tableaddress }, [tabItems(unit, tableaddress)])]
}

function rowElement(row: NumberedRow, li: number) {
  const { name, pnum, bnum, ef, ind = 0, authtype = Access.CONFIGURE } = row
  const { valueType, show, listData } = KINDS[row.kind]
  // For example, a float row named "*Setpoint" gets the token 7|{Setpoint}, since only word
  // characters are kept.
  const token = row.token ?? `${valueType}|{${name.match(/\w+/g)?.join('_') ?? ''}}`
  const always = { li, name, token, pnum, bnum, ef, eda: 1, ind, type: 0, authtype, width: 20 }
  // Later spreads win: a kind can replace defaults such as eda and type, and the row's own fields
  // can replace both.
  return element('l', { ...always, ...show(row), ...row.fields }, listData?.(row))
}

/**
 * A missing pnum or bnum means 0, but a missing enterfunc becomes NaN, which equals no row's ef.
 */
function isNamedBy({ attributes: { enterfunc, pnum = '0', bnum = '0' } }: Command) {
  return (row: NumberedRow) =>
    row.ef === Number(enterfunc) && row.pnum === Number(pnum) && row.bnum === Number(bnum)
}

function isPassword({ kind, name, token = name, pnum }: Row) {
  return kind === 'text' && (/password/i.test(token) || pnum === 4902)
}

/**
 * Steps are read from audit1 upwards until the first gap, so audit3 is ignored when audit2 is
 * absent. Without any step the row's name serves as the path.
 */
function auditPath({ attributes }: Command, { name }: Row) {
  const path: string[] = []
  for (
    let step = attributes.audit1;
    step !== undefined;
    step = attributes[`audit${path.length + 1}`]
  ) {
    path.push(step)
  }
  return path.length > 0 ? path : [name]
}
