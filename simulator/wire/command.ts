import { hasAuthBit, SYSTEM_ACCESS_BIT } from '@/unit/session/accessLevel'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlTag } from '@/unit/wire/vocabulary'
import type { UserRecord } from '../records'
import type { Unit } from '../state'
import { element, type Fields, type XmlElement } from './xml'

/** How a request reached the unit. */
export interface Arrival {
  secure: boolean
  /** The `rzhm-auth` header. */
  authHeader?: string
  /** Set on the proxy's road, which vouches for this user. */
  proxyUser?: string
}

export interface Command extends Arrival {
  /** The `action`; for the one command without, "session_cmd". */
  action: string
  attributes: Record<string, string>
  children: XmlElement[]
}

export interface LoggedCommand extends Command {
  /** Whom the unit took the sender for. */
  user?: string
  /** The code that the unit answered; absent while it has not, and where trouble took its place. */
  error?: string
}

export type Handler = (
  unit: Unit,
  command: Command,
  user: UserRecord,
) => XmlElement | Promise<XmlElement>

/** Handlers by action, or by `sw_upgrade_cmd` for the steps of "update_software". */
export type Topic = Record<string, Handler>

/** The answer to the question for a device file that the unit has. No client has a text for it. */
export const FILE_EXISTS = '138'

export type RefusalCode = XmlErrorCode | typeof FILE_EXISTS

export function reply(fields: Fields = {}, children: XmlElement[] = []) {
  return element(XmlTag.RESP, { error: XmlErrorCode.SUCCESSFUL, ...fields }, children)
}

export function errorReply(code: RefusalCode, message: string) {
  return element(XmlTag.RESP, { error: code }, message)
}

/** Thrown by a handler to answer with one of the unit's error codes. */
export class Refusal extends Error {
  constructor(
    readonly code: RefusalCode,
    message: string,
  ) {
    super(message)
  }
}

export function required(command: Command, name: string, code = XmlErrorCode.COMMAND_ATTR) {
  const value = command.attributes[name]
  if (!value) throw new Refusal(code, `Missing attribute ${name}`)
  return value
}

export function requiredNumber(command: Command, name: string, code = XmlErrorCode.COMMAND_ATTR) {
  const value = required(command, name, code)
  if (!/^\d+$/.test(value)) throw new Refusal(code, `Invalid attribute ${name}`)
  return Number(value)
}

/** Keeps a handler from users without the right to maintain the system. */
export function withSystemAccess(handler: Handler): Handler {
  return (unit, command, user) => {
    if (hasAuthBit(user.authtype, SYSTEM_ACCESS_BIT)) return handler(unit, command, user)
    throw new Refusal(XmlErrorCode.FAILED_AUTHORIZATION, 'No system access')
  }
}
