import type { OneOrMany } from '@/lib/lists'
import { ComboCode } from '../devices/enumerations'
import { credentialsOf, type LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import type { XmlAttributes } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import type { XmlRecord } from '../wire/parseXml'
import { CLIENT_MARKS, pollMark, XmlAction } from '../wire/vocabulary'
import { ConfigurationMenuId } from './menuIds'

// A unit describes its own configuration: a table is a menu, and each entry opens a list of items.

export interface TableReply {
  items?: { tabitem?: OneOrMany<XmlRecord> }
}

export interface ListReply {
  items?: { l?: OneOrMany<XmlRecord> }
  listcount?: string
  /** The number of pages. */
  multipage?: string
  [field: string]: unknown
}

/** Which page of a list is meant, and for which device. A value that is absent is not sent. */
export type ListContext = Partial<Record<(typeof LIST_CONTEXT)[number], Value>>

/** The same for a list that was not opened from an item of another list. */
export type PageContext = Partial<Record<(typeof PAGE_CONTEXT)[number], Value>>

type Value = XmlAttributes[string]

const PAGE_CONTEXT = [
  'useparent',
  'isconfigure',
  'bpidx',
  'stype',
  'nodetype',
  'node',
  'group',
  'subgroup',
  'page',
  'combo',
  'configuretype',
  'arg1',
  'arg2',
  'arg3',
  'old_cfgtype',
] as const

const LIST_CONTEXT = [
  ...PAGE_CONTEXT,
  'listtabname',
  'pnum',
  'parentpnum',
  'listindex',
  'parentlistindex',
  'bnum',
  'parentbnum',
  'parentgroup',
  'calptindex',
  'listgroup',
  'listcombo',
] as const

export function readTable([url, unit, table_name, tableaddress, user]: readonly [
  url: string,
  unit: UnitRecord,
  tableName: Value,
  tableAddress: Value,
  user: LoginUser | null,
]) {
  return sendXmlCommand<TableReply>({
    url: getUnitUrl(url, unit),
    attributes: { ...credentialsOf(user), action: XmlAction.READ_TABLE, table_name, tableaddress },
  })
}

export function readUnitList(
  url: string,
  unit: UnitRecord,
  tableaddress: string,
  index: Value,
  user: LoginUser | null,
  context: ListContext = {},
  isPoll?: boolean,
) {
  const list = { tableaddress, index, ...inOrder(LIST_CONTEXT, context) }
  return readList(getUnitUrl(url, unit), user, list, isPoll)
}

/** Unlike the other reads, this one goes to the URL as it is given. */
export function readListAt(
  [url, tableaddress, index, user, context = {}]: readonly [
    url: string,
    tableAddress: string,
    index: Value,
    user: LoginUser | null,
    context?: PageContext,
  ],
  isPoll?: boolean,
) {
  return readList(url, user, { tableaddress, index, ...inOrder(PAGE_CONTEXT, context) }, isPoll)
}

export function readGroupList(
  key: readonly [
    url: string,
    unit: UnitRecord,
    tableAddress: string,
    index: Value,
    user: LoginUser | null,
    group?: Value,
    combo?: Value,
    nodetype?: Value,
    bpidx?: Value,
  ],
) {
  const [url, unit, tableaddress, index, user, group, combo, nodetype, bpidx] = key
  const list = { tableaddress, index, group, combo, nodetype, bpidx }
  return readList(getUnitUrl(url, unit), user, list)
}

export function readListPage([url, unit, tableaddress, index, user, page, nodetype]: readonly [
  url: string,
  unit: UnitRecord,
  tableAddress: string,
  index: Value,
  user: LoginUser | null,
  page?: Value,
  nodetype?: Value,
]) {
  return sendXmlCommand<ListReply>({
    url: getUnitUrl(url, unit),
    attributes: {
      ...credentialsOf(user),
      action: XmlAction.READ_LIST,
      quillary_only: CLIENT_MARKS.quillary_only,
      table_name: '',
      tableaddress,
      index,
      page,
      nodetype,
      version: CLIENT_MARKS.version,
    },
  })
}

/** Two refrigeration menus are not addressed by the selected device's own values. */
export function normalizeRefrigArgs(
  menuId: string,
  { arg1, arg2, combo }: { arg1?: string; arg2?: string; combo?: string },
) {
  if (menuId === ConfigurationMenuId.REFRIG_COND) return { arg1: '0', arg2: '0', combo }
  if (menuId === ConfigurationMenuId.REFRIG_RACK) return { arg1, arg2, combo: ComboCode.COMBO_RACK }
  return { arg1, arg2, combo }
}

function readList(url: string, user: LoginUser | null, list: XmlAttributes, isPoll?: boolean) {
  return sendXmlCommand<ListReply>({
    url,
    attributes: {
      ...credentialsOf(user),
      action: XmlAction.READ_LIST,
      table_name: '',
      ...list,
      ...CLIENT_MARKS,
      ...pollMark(isPoll),
    },
  })
}

function inOrder(names: readonly (keyof ListContext)[], context: ListContext): XmlAttributes {
  return Object.fromEntries(names.map((name) => [name, context[name]]))
}
