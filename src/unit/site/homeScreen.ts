import { type OneOrMany, toArray } from '@/lib/lists'
import { ConfigurationMenuId } from '../menus/menuIds'
import { PreferredUrl } from '../session/appState'
import type { credentialsOf } from '../session/user'
import { sendXmlCommand } from '../wire/command'
import { toRecord } from '../wire/reply'
import { CLIENT_MARKS, pollMark, XmlAction } from '../wire/vocabulary'

interface SettingsReply {
  items?: { l?: OneOrMany<{ token?: string; li?: string; iVal?: PreferredUrl }> }
}

/** The screen that the unit's owner has chosen to open after the login. */
export async function fetchPreferredHomeScreen(
  url: string,
  credentials: ReturnType<typeof credentialsOf>,
): Promise<PreferredUrl> {
  const attributes = {
    ...credentials,
    action: XmlAction.READ_LIST,
    tableaddress: ConfigurationMenuId.HOME_SCREEN,
    table_name: '',
    ...CLIENT_MARKS,
    ...pollMark(true),
  }
  const reply = await sendXmlCommand({ url, attributes })
  return findHomeScreen(toRecord<SettingsReply>(reply, { items: { l: [{}] } }))
}

export function findHomeScreen({ items }: SettingsReply): PreferredUrl {
  const settings = toArray(items?.l)
  // A reply of a single item is not the page of settings.
  if (settings.length < 2) return PreferredUrl.Home
  const setting =
    settings.find(({ token }) => token === '4|{Home_Screen}') ??
    settings.find(({ li }) => li === '9')
  return setting?.iVal || PreferredUrl.Home
}
