import { NodeType } from '../devices/enumerations'
import { CopyWizardStep } from '../menus/enumerations'
import type { ItemChange } from '../menus/itemChanges'
import {
  type ConfigurationItem,
  type ListOption,
  toInteger,
  toListOptions,
} from '../menus/listItem'
import { type ListReply, readListPage } from '../menus/lists'
import { toWizardList, writeWizardLine } from '../menus/wizardList'
import { credentialsOf, type LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import { sendXmlCommand } from '../wire/command'
import type { XmlRecord } from '../wire/parseXml'
import { AS_PARSED, type TextRecord, toRecord } from '../wire/reply'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'
import { isXmlError, XmlError } from '../wire/xmlError'
import { getSourceIndex } from './sourceIndex'

// The unit does the copying, and keeps every choice in a table with one list for each step.

/** Between two looks at how far the unit is. A quick one would get hundreds of reads a second. */
export const CHECK_PAUSE_MS = 500

export interface CopyTable {
  loginUrl: string
  unit: UnitRecord
  user: LoginUser | null
  tableAddress: string
  /** The controller that this wizard copies from, as the settings pages count. */
  source?: string
}

/** Somebody else has chosen in the wizard, of which a unit has only one. Nothing was sent. */
export class WizardTakenError extends XmlError {
  constructor() {
    super({ code: 0, message: 't5230' })
  }
}

export interface CopyPage {
  /** Counted from "0". */
  page: string
  items: readonly ConfigurationItem[]
  /** The options that the lines of the page share. */
  options: readonly ListOption[]
  /** 0 where the unit names none. */
  pageCount: number
  listcount?: string
  isRZ2: boolean
  /** The unit's own word for "copy", which need not be that of our catalogue. */
  copyWord?: string
}

interface PageFields extends Pick<TextRecord, 'listcount' | 'is_rz2'> {
  listgroup?: { listdata?: XmlRecord[string] }
}

export async function readCopyPage(table: CopyTable, step: CopyWizardStep, page?: string) {
  const { loginUrl, unit, tableAddress, user } = table
  const nodetype = deviceOf(step)?.nodetype
  const reply = await readListPage([loginUrl, unit, tableAddress, step, user, page, nodetype])
  return toCopyPage(reply, page)
}

/** Every page of a list; only some once it is not wanted any more. */
export async function readCopyPages(
  table: CopyTable,
  step: CopyWizardStep,
  isWanted: () => boolean,
): Promise<CopyPage[]> {
  const pages: CopyPage[] = []
  do {
    pages.push(await readCopyPage(table, step, String(pages.length)))
  } while (isWanted() && pages.length < (pages[0]?.pageCount ?? 0))
  return pages
}

/** Never reads the introduction, which would start the wizard afresh for everybody. */
async function readChosenSource(table: CopyTable) {
  const { items } = await readCopyPage(table, CopyWizardStep.SOURCE_CONTROLLER)
  return getSourceIndex(table.tableAddress, items, items)
}

/** Before anything that goes to, or comes from, the controller that the unit holds as chosen. */
export async function requireOwnSource(table: CopyTable) {
  const source = await readChosenSource(table).catch((error) => {
    // Nothing has been sent yet: this must not pass for a write that got no answer.
    throw isXmlError(error) ? error : new XmlError({ code: 0, message: 't3403' })
  })
  if (source !== table.source) throw new WizardTakenError()
}

/** Fails unless the unit says that it has taken the change. */
export async function writeCopyItem(
  table: CopyTable,
  step: CopyWizardStep,
  item: ConfigurationItem,
  { value, ival, fval }: ItemChange,
  page?: string,
) {
  await requireOwnSource(table)
  const { loginUrl, unit, tableAddress, user } = table
  const isTaken = await writeWizardLine({
    url: getUnitUrl(loginUrl, unit),
    menuId: `${tableAddress}-${step}`,
    device: deviceOf(step),
    ...{ user, item, value, ival, fval, page },
  })
  if (!isTaken) throw new XmlError({ code: 0 })
}

/**
 * Tells the unit that the wizard is left, so that it polls its devices again. It also forgets the
 * choice, so that is left to whoever has chosen since. `sentSource` is this wizard's last choice,
 * which the unit need not have told yet.
 */
export async function leaveCopyWizard(table: CopyTable, sentSource: string | undefined) {
  const source = await readChosenSource(table).catch(() => undefined)
  if (source !== undefined && source !== table.source && source !== sentSource) return
  await sendXmlCommand({
    url: getUnitUrl(table.loginUrl, table.unit),
    attributes: {
      ...credentialsOf(table.user),
      action: XmlAction.BD_COMMANDS,
      index: '200',
      arg1: '0',
      ...CLIENT_MARKS,
    },
  })
}

function toCopyPage(reply: ListReply, page = '0'): CopyPage {
  const { lines, tabs, multipage } = toWizardList(reply)
  const { listgroup, listcount, is_rz2 } = toRecord<PageFields>(reply as XmlRecord, {
    listgroup: { listdata: AS_PARSED },
  })
  return {
    page,
    items: lines,
    options: toListOptions(listgroup?.listdata),
    pageCount: toInteger(multipage) || 0,
    listcount,
    isRZ2: is_rz2 === '1',
    copyWord: tabs.find(({ index }) => index === CopyWizardStep.COPY)?.label,
  }
}

/** The logged points are read and written as those of a generic controller. */
export function deviceOf(step: CopyWizardStep) {
  return step === CopyWizardStep.GRAPH ? { nodetype: NodeType.NODETYPE_GN } : undefined
}
