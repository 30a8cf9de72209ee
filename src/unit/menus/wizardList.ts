import { toArray } from '@/lib/lists'
import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import type { XmlRecord } from '../wire/parseXml'
import { AS_PARSED, textOf, toRecord } from '../wire/reply'
import { type ConfigurationItem, toConfigurationItem, toListOptions } from './listItem'
import { type ListReply, readListPage, readTable } from './lists'
import { type ListItemWrite, WRITE_TIME_LIMIT_MS, writeConfigurationListItem } from './listWrite'
import { toMenuItems } from './menuItem'

// A wizard is a table of the unit's that is found by name, with one list for each step.

export interface WizardTab {
  index: string
  label?: string
}

/** One page of a step's list. */
export interface WizardList {
  lines: ConfigurationItem[]
  /** The wizard's steps. */
  tabs: WizardTab[]
  /** The number of pages; "0" for a list that is not cut into pages. */
  multipage: string
}

const OPERATION_SUCCESS = 'Success'

export async function readWizardTableAddress(
  url: string,
  unit: UnitRecord,
  tableName: string,
  user: LoginUser | null,
): Promise<string> {
  const reply = await readTable([url, unit, tableName, '', user])
  // The empty address that was asked for comes back beside the real one.
  const address = textOf((reply as XmlRecord).tableaddress)
  if (!address) throw new Error(`The unit has no table ${tableName}`)
  return address
}

export async function readWizardList(
  url: string,
  unit: UnitRecord,
  tableAddress: string,
  index: string,
  user: LoginUser | null,
  page?: string,
): Promise<WizardList> {
  return toWizardList(await readListPage([url, unit, tableAddress, index, user, page]))
}

/**
 * Tells whether the unit has taken the change. The wizard's buttons wait for the answer, so even an
 * action such as "Select all" has a time limit.
 */
export async function writeWizardLine(write: ListItemWrite) {
  const timeLimitMs = WRITE_TIME_LIMIT_MS
  const { operation } = await writeConfigurationListItem({ ...write, timeLimitMs })
  return operation === OPERATION_SUCCESS
}

/** The unit flips the line, whatever the write holds: it must never be sent a second time. */
export function flipLine(write: Omit<ListItemWrite, 'value' | 'ival' | 'fval'>) {
  const { fVal, value, iVal } = write.item
  return writeWizardLine({ ...write, value: fVal || value, ival: iVal, fval: '' })
}

export function toWizardList(reply: ListReply): WizardList {
  const { items, tabs, listgroup, multipage } = toRecord<ListFields>(reply as XmlRecord, {
    items: { l: AS_PARSED },
    tabs: { items: { tabitem: AS_PARSED } },
    listgroup: { listdata: AS_PARSED },
  })
  const pageOptions = toListOptions(listgroup?.listdata)
  return {
    lines: toArray(items?.l)
      .map(toConfigurationItem)
      .map((line) => ({ ...line, listdata: line.listdata ?? pageOptions })),
    tabs: toMenuItems(tabs?.items?.tabitem, undefined),
    multipage: multipage || '0',
  }
}

interface ListFields {
  items?: { l?: XmlRecord[] }
  tabs?: { items?: { tabitem?: XmlRecord[] } }
  listgroup?: { listdata?: XmlRecord[] }
  multipage?: string
}
