import { toArray } from '@/lib/lists'
import type { ListReply } from '../../menus/lists'
import { ConfigurationMenuId } from '../../menus/menuIds'
import { SELECT_REMOTE_UI_TOKEN } from '../../menus/specialItems'
import { sendXmlCommand } from '../../wire/command'
import { textOf } from '../../wire/reply'
import { CLIENT_MARKS, pollMark, XmlAction } from '../../wire/vocabulary'

/** The remote interface that a unit serves. */
export enum RemoteUiKind {
  /** The older one. */
  qyb = 'QyB5',
  qyw = 'QyW',
}

const LIST_INDEX = '3'

/** Null when the unit does not tell. The command names no user, so a refusal is no lost session. */
export async function readSelectedRemoteUi(url: string): Promise<string | null> {
  const list = {
    tableaddress: ConfigurationMenuId.CONFIGURATION,
    index: LIST_INDEX,
    table_name: '',
  }
  try {
    const { items } = await sendXmlCommand<ListReply>({
      url,
      attributes: { action: XmlAction.READ_LIST, ...list, ...CLIENT_MARKS, ...pollMark(true) },
    })
    const row = toArray(items?.l).find(({ token }) => textOf(token) === SELECT_REMOTE_UI_TOKEN)
    return textOf(row?.value) ?? null
  } catch {
    return null
  }
}
