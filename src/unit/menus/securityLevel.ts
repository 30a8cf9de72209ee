import { WITHIN_LOGIN_TIME } from '../session/login'
import type { LoginUser } from '../session/user'
import type { XmlAttributes } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { listSecurityModeUnits, SecurityMode } from '../wire/metadata'
import { toRecord } from '../wire/reply'
import { toCommandUrl } from '../wire/urls'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'
import { isSessionLost } from '../wire/xmlError'
import { ConfigurationMenuId } from './menuIds'

export type SecurityChoice = SecurityMode.COMPATIBLE | SecurityMode.ENFORCING

/** The message of the failure for a unit whose security list lacks the level; a message key. */
const NO_SECURITY_LEVEL = 't4015'

/** Its `cause` says why. */
export class SecurityLevelError extends Error {
  override name = 'SecurityLevelError'
  readonly unit: string

  constructor(unit: string, cause: unknown) {
    super(`The security level of ${unit} was not set`, { cause })
    this.unit = unit
  }
}

/** Sets the level on every unit that has one. Fails with the first unit that does; the others go on. */
export async function setSiteSecurityLevel(
  choice: SecurityChoice,
  user: LoginUser | null,
): Promise<void> {
  const ival = choice === SecurityMode.COMPATIBLE ? '0' : '2'
  await Promise.all(
    listSecurityModeUnits().map((unit) =>
      writeLevel(toCommandUrl(unit), user, ival).catch((error) => {
        throw isSessionLost(error) ? error : new SecurityLevelError(unit, error)
      }),
    ),
  )
}

interface SecurityListReply {
  items?: { l?: Partial<Record<'ef' | 'pnum' | 'type' | 'token' | 'width', string>>[] }
}

const [tableaddress, index] = ConfigurationMenuId.SECURITY_TAB.split('-')

async function writeLevel(url: string, login: LoginUser | null, ival: string) {
  // For a unit that gave no token. Where one is held, the sender cuts both.
  const credentials = { user: login?.user, password: login?.password }
  const send = (action: XmlAction, item?: XmlAttributes) =>
    sendXmlCommand({
      url,
      attributes: { ...credentials, action, tableaddress, index, ...CLIENT_MARKS, ...item },
      cfg: WITHIN_LOGIN_TIME,
    })

  const list = toRecord<SecurityListReply>(await send(XmlAction.READ_LIST), { items: { l: [{}] } })
  const items = list.items?.l ?? []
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
