import { WITHIN_LOGIN_TIME } from '../session/login'
import type { LoginUser } from '../session/user'
import type { XmlAttributes } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { perLogin } from '../wire/loginNumber'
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

/** By base URL. A unit that has its level may have ended its session, and would refuse a second go. */
const levelsSet = perLogin(() => new Map<string, string>())

/** Sets the level on every unit that has one. Fails with the first unit that does; the others go on. */
export async function setSiteSecurityLevel(
  choice: SecurityChoice,
  user: LoginUser | null,
): Promise<void> {
  const ival = choice === SecurityMode.COMPATIBLE ? '0' : '2'
  const done = levelsSet()
  const units = listSecurityModeUnits().filter((unit) => done.get(unit) !== ival)
  await Promise.all(
    units.map((unit) =>
      writeLevel(toCommandUrl(unit), user, ival).then(
        () => done.set(unit, ival),
        (error) => {
          throw isSessionLost(error) ? error : new SecurityLevelError(unit, error)
        },
      ),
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
      // The login unit may have its level by now, and could not say which store it is of.
      cfg: { ...WITHIN_LOGIN_TIME, skipsStoreCheck: true },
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
