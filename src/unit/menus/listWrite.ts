import { toCommandIndex } from '../devices/deviceAddress'
import type { DeviceRecord } from '../devices/deviceRecord'
import { ComboCode, NodeType } from '../devices/enumerations'
import type { LoginUser } from '../session/user'
import type { XmlAttributes } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import type { XmlRecord } from '../wire/parseXml'
import { AS_PARSED, toRecord } from '../wire/reply'
import { NO_TIME_LIMIT } from '../wire/timeLimit'
import { CLIENT_MARKS_VERSION_FIRST, XmlAction } from '../wire/vocabulary'
import { ConfigurationEditType, getConfigurationEditType } from './editTypes'
import type { ConfigurationItem } from './listItem'
import { ConfigurationMenuId } from './menuIds'
import { splitMenuId } from './menuItem'

/** A change to one row, with the context that the row was read in. */
export interface ListItemWrite {
  /** The command URL of the row's unit. */
  url: string
  user: LoginUser | null
  /** The audit path. */
  extraAttributes?: XmlAttributes
  menuId: string
  device?: DeviceRecord
  group?: string
  configuretype?: string
  item: ConfigurationItem
  value?: string
  ival?: string
  fval?: string
  /** The row that opened the list; named only with `useparent` "1". */
  parent?: ConfigurationItem
  useparent?: string
  combo?: string
  /** The food group, in the lists that have one in place of a device. */
  arg1Override?: string
  page?: string
  /** By default `WRITE_TIME_LIMIT_MS`, and none for an action. */
  timeLimitMs?: number
}

export interface WriteReply {
  /** "Success" when a wizard's table has taken the change. */
  operation?: string
  error?: string
  ival?: string
  /** The files that an action has made, for `get_file`. */
  archive_files?: XmlRecord[string]
}

export const WRITE_TIME_LIMIT_MS = 60_000

export async function writeConfigurationListItem(write: ListItemWrite): Promise<WriteReply> {
  const { url, user, item, device, combo, useparent = '0' } = write
  const { tableAddress, tableIndex } = splitMenuId(write.menuId)
  const isFoodGroup = combo === ComboCode.COMBO_CPT
  // An action, such as a scan of the network, takes as long as the unit needs.
  const isAction = getConfigurationEditType(item) === ConfigurationEditType.Action
  const parent = useparent === '1' ? write.parent : undefined

  const reply = await sendXmlCommand({
    url,
    attributes: {
      action: XmlAction.WRITE_LIST,
      tableaddress: tableAddress,
      index: tableIndex,
      useparent,
      lang: user?.language,
      isconfigure: '1',
      ...CLIENT_MARKS_VERSION_FIRST,
      group: write.group || '0',
      arg1: isFoodGroup ? write.arg1Override : device?.arg1 || '0',
      arg2: device?.arg2 || '0',
      arg3: device?.arg3 || '0',
      stype: device?.stype ?? '',
      nodetype: isFoodGroup ? NodeType.NODETYPE_NA : item.nodetype || device?.nodetype || '0',
      combo: combo || device?.combo || '0',
      configuretype: write.configuretype ?? '0',
      bpidx: toCommandIndex(device?.bpidx) ?? 0,
      ...identityOf(item),
      user: user?.user,
      password: user?.password,
      ...write.extraAttributes,
      value: write.value || item.value,
      ival: write.ival,
      fval: write.fval ?? item.fVal,
      parentbnum: parent?.bnum,
      parentpnum: parent?.pnum,
      parentgroup: parent?.group,
      parentlistindex: parent?.li,
      page: write.page,
    },
    cfg: { timeLimitMs: write.timeLimitMs ?? (isAction ? NO_TIME_LIMIT : WRITE_TIME_LIMIT_MS) },
  })
  return toRecord<WriteReply>(reply, { archive_files: AS_PARSED })
}

/** Hands the nodes' settings back after a download, which ends the suspension of the polling. */
export function uploadNetworkNodes({ url, user }: Pick<ListItemWrite, 'url' | 'user'>) {
  return sendXmlCommand({
    url,
    attributes: {
      action: XmlAction.WRITE_LIST,
      tableaddress: ConfigurationMenuId.NETWORK_NODES_UPLOAD,
      index: '0',
      lang: user?.language,
      isconfigure: '1',
      ...CLIENT_MARKS_VERSION_FIRST,
      enterfunc: '100277',
      user: user?.user,
      password: user?.password,
      ival: '0',
      fval: '0.00',
    },
    cfg: { timeLimitMs: NO_TIME_LIMIT },
  })
}

/** What the unit gave the row to know it again by. */
function identityOf(item: ConfigurationItem): XmlAttributes {
  const { ef, width, pnum, bnum, over, type, dom, units, token, authtype } = item
  const { node, mod, point, iotype } = item
  const row = { enterfunc: ef, width, pnum, bnum, over, type, domain: dom, units, token, authtype }
  return { ...row, node, mod, point, iotype }
}
