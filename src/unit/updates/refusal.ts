import type { LoginUser } from '../session/user'
import { bindToLogin } from '../wire/loginNumber'
import { SwUpgradeCmd } from '../wire/vocabulary'
import { isSessionLost, isXmlError } from '../wire/xmlError'
import { requireNoRefusal, sendEdfCommand, type UpdateReply } from './updateCommands'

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

export function restartUnitApplication(url: string, user: LoginUser | null) {
  return failOnRefusal(sendEdfCommand(url, user, SwUpgradeCmd.RESTART_APP))
}
