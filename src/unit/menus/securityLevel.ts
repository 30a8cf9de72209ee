import { type OneOrMany, toArray } from '@/lib/lists'
import { WITHIN_LOGIN_TIME } from '../session/login'
import type { XmlAttributes } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { listSecurityModeUnits, SecurityMode } from '../wire/metadata'
import { toCommandUrl } from '../wire/urls'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'
import { ConfigurationMenuId } from './menuIds'

export type SecurityChoice = SecurityMode.COMPATIBLE | SecurityMode.ENFORCING

/** The message of the failure for a unit whose security list lacks the level; a message key. */
export const NO_SECURITY_LEVEL = 't4015'

/** Sets the level on every unit that has one. Fails with the first unit that does; the others go on. */
export async function setSiteSecurityLevel(choice: SecurityChoice): Promise<void> {
  const ival = choice === SecurityMode.COMPATIBLE ? '0' : '2'
  await Promise.all(listSecurityModeUnits().map((unit) => writeLevel(toCommandUrl(unit), ival)))
}

interface SecurityListReply {
  items?: { l?: OneOrMany<Partial<Record<'ef' | 'pnum' | 'type' | 'token' | 'width', string>>> }
}

const [tableaddress, index] = ConfigurationMenuId.SECURITY_TAB.split('-')

async function writeLevel(url: string, ival: string) {
  // No command names the user: the unit's session token does.
  const send = (action: XmlAction, item?: XmlAttributes) =>
    sendXmlCommand<SecurityListReply>({
      url,
      attributes: { action, tableaddress, index, ...CLIENT_MARKS, ...item },
      cfg: WITHIN_LOGIN_TIME,
    })

  const items = toArray((await send(XmlAction.READ_LIST)).items?.l)
  const [apply] = items
  const level = items.find(({ token }) => token?.includes('Security_Enf_Level'))
  if (!apply || !level) throw new Error(NO_SECURITY_LEVEL)

  const { ef, pnum, token, type, width } = level
  await send(XmlAction.WRITE_LIST, { enterfunc: ef, ival, pnum, token, type, width })
  // The list's first item is the button that puts the level into force.
  await send(XmlAction.WRITE_LIST, {
    enterfunc: apply.ef,
    pnum: apply.pnum,
    type: apply.type,
    token: apply.token,
  })
}
