/*
 * Reads which groups of settings a source controller has, reads the lines of one group, and writes
 * a single setting back. A group's position among the names is its only identity, so names must
 * keep their order and number. Each call addresses the controller by `bpidx` and the same wizard
 * step. The names are read from the table of the running wizard, the lines and the write use
 * `SETTINGS_TABLE`.
 */
import { ComboCode, NodeType } from '../devices/enumerations'
import { CopyWizardStep } from '../menus/enumerations'
import type { ItemChange } from '../menus/itemChanges'
import type { ConfigurationItem } from '../menus/listItem'
import { readGroupList } from '../menus/lists'
import { WRITE_TIME_LIMIT_MS } from '../menus/listWrite'
import { toWizardList } from '../menus/wizardList'
import { credentialsOf, type LoginUser } from '../session/user'
import { getUnitUrl } from '../site/unitUrls'
import { sendXmlCommand } from '../wire/command'
import { toRecord } from '../wire/reply'
import { CLIENT_MARKS, CLIENT_MARKS_VERSION_FIRST, XmlAction } from '../wire/vocabulary'
import type { CopyTable } from './copyTable'

/** The table whose settings pages count the controllers from 0. */
export const SETTINGS_TABLE = '20104'

const INDEX = CopyWizardStep.SOURCE_SETTINGS

/** A group is known by its position here. A controller without groups has one without a name. */
export async function readSettingsGroupNames(table: CopyTable, bpidx: string): Promise<string[]> {
  const reply = await sendXmlCommand({
    url: getUnitUrl(table.loginUrl, table.unit),
    attributes: {
      ...credentialsOf(table.user),
      tableaddress: table.tableAddress,
      index: INDEX,
      group: '1',
      combo: ComboCode.COMBO_GENERIC,
      bpidx,
      nodetype: NodeType.NODETYPE_GN,
      ...CLIENT_MARKS,
      action: XmlAction.READ_LIST,
    },
  })
  const { groupnames } = toRecord<{ groupnames?: { groupname?: { _?: string }[] } }>(reply, {
    groupnames: { groupname: [{}] },
  })
  // A group without text becomes '' instead of being dropped, or the later ones would shift: "A",
  // nothing, "C" keeps "C" at position 2.
  return groupnames?.groupname?.map(({ _ = '' }) => _) ?? ['']
}

export async function readSettingsGroup(table: CopyTable, bpidx: string, group: string) {
  const { loginUrl, unit, user } = table
  // `as const` keeps this a tuple, so that each part still has its own type when spread into the
  // arguments of `readGroupList`.
  const list = [loginUrl, unit, SETTINGS_TABLE, INDEX, user] as const
  return toWizardList(
    await readGroupList([...list, group, ComboCode.COMBO_GENERIC, NodeType.NODETYPE_GN, bpidx]),
  ).lines
}

/** Unlike other rows, a setting goes back with all its fields. */
export async function writeCopySettingsItem(
  url: string,
  user: LoginUser | null,
  group: string,
  item: ConfigurationItem,
  value: ItemChange['value'],
  ival: ItemChange['ival'],
  fval: ItemChange['fval'],
  bpidx: string,
) {
  // `ef` and `dom` are taken out because they travel under other names, and `listdata` because the
  // choices are not sent. The remaining fields are spread after the fixed attributes, so one of
  // the same name, such as `stype`, replaces the default, but never the login or the new values
  // that follow.
  const { ef, dom, value: formerValue, listdata: _, ...fields } = item
  await sendXmlCommand({
    url,
    attributes: {
      action: XmlAction.WRITE_LIST,
      tableaddress: SETTINGS_TABLE,
      index: INDEX,
      useparent: '0',
      lang: user?.language,
      isconfigure: '1',
      ...CLIENT_MARKS_VERSION_FIRST,
      group: group || '0',
      arg1: '0',
      arg2: '0',
      arg3: '0',
      stype: '',
      nodetype: NodeType.NODETYPE_GN,
      combo: ComboCode.COMBO_GENERIC,
      configuretype: '0',
      bpidx,
      enterfunc: ef,
      domain: dom,
      ...fields,
      user: user?.user,
      password: user?.password,
      value: value || formerValue,
      ival,
      fval: fval ?? item.fVal,
    },
    cfg: { timeLimitMs: WRITE_TIME_LIMIT_MS },
  })
}
