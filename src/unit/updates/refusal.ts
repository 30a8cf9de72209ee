import { bindToLogin } from '../wire/loginNumber'
import { isSessionLost, isXmlError } from '../wire/xmlError'
import { requireNoRefusal, type UpdateReply } from './updateCommands'

/**
 * For a command that restarts the unit, which may then never answer. Only an answered refusal is a
 * failure: that unit stays up, and the first probe would take it for one that has come back.
 */
export async function failOnRefusal(
  command: Promise<UpdateReply>,
  { ignoresLostSession = false } = {},
): Promise<void> {
  const isSameLogin = bindToLogin()
  const reply = await command.catch((error: unknown) => {
    const isRefusal = isXmlError(error) && !(ignoresLostSession && isSessionLost(error))
    if (isRefusal || !isSameLogin()) throw error
    return undefined
  })
  if (reply) requireNoRefusal(reply, `The unit refused with return code ${reply.return_code}`)
}
