import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction, XmlTag } from '@/unit/wire/vocabulary'
import { catchUp, type Unit } from '../state'
import { HANDLERS } from '../topics/handlers'
import { ACCESS_COMMANDS, authorize, SESSION_COMMAND } from './access'
import { type Arrival, type Command, errorReply, type LoggedCommand, Refusal } from './command'
import { readXml, type XmlElement } from './xml'

/** The command in a request's body; where there is none, the refusal to answer with. */
export function readCommand(body: string, arrival: Arrival): Command | Refusal {
  // Checked first, since decoding would let a body through that was never encoded.
  if (/[<>"\s]/.test(body)) return new Refusal(XmlErrorCode.DECODE_URL, 'Body is not URL-encoded')
  try {
    const { name, attributes, children } = readXml(decodeURIComponent(body))
    if (name !== XmlTag.CMD) return new Refusal(XmlErrorCode.MISSING_COMMAND_ELEMENT, 'Missing cmd')
    const action = attributes.action ?? (attributes.session_cmd ? SESSION_COMMAND : '')
    return { action, attributes, children, ...arrival }
  } catch (error) {
    return error instanceof URIError
      ? new Refusal(XmlErrorCode.DECODE_URL, 'Could not decode URL')
      : new Refusal(XmlErrorCode.PARSING, 'Parsing error')
  }
}

/** Runs a command and notes in its log entry how that went. */
export async function answerCommand(unit: Unit, command: LoggedCommand) {
  let answer: XmlElement
  try {
    answer = await run(unit, command)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    answer = errorReply(error.code, error.message)
  }
  command.error = answer.attributes.error
  return answer
}

/** The name that a command's handler stands under. */
export function commandName({ action, attributes }: Command) {
  return action === XmlAction.UPDATE_SW ? (attributes.sw_upgrade_cmd ?? action) : action
}

function run(unit: Unit, command: LoggedCommand) {
  catchUp(unit)
  const accessCommand = ACCESS_COMMANDS.get(command.action)
  if (accessCommand) return accessCommand(unit, command)

  const user = authorize(unit, command)
  command.user = user.user
  const handler = HANDLERS.get(commandName(command))
  if (!handler) throw new Refusal(XmlErrorCode.UNDEFINED_COMMAND, 'Undefined command')
  return handler(unit, command, user)
}
