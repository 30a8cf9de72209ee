import type { LoginUser } from '../session/user'
import { bindToLogin } from '../wire/loginNumber'
import { SwUpgradeCmd } from '../wire/vocabulary'
import { isXmlError } from '../wire/xmlError'
import { requireNoRefusal, sendEdfCommand, type UpdateReply } from './updateCommands'

/**
 * For a command that restarts the unit, which may then never answer. Only an answered refusal is a
 * failure. Tells whether the unit has answered.
 */
export async function failOnRefusal(command: Promise<UpdateReply>): Promise<boolean> {
  const isSameLogin = bindToLogin()
  const reply = await command.catch((error: unknown) => {
    if (isXmlError(error) || !isSameLogin()) throw error
  })
  if (reply) requireNoRefusal(reply)
  return reply !== undefined
}

export function restartUnitApplication(url: string, user: LoginUser | null) {
  return failOnRefusal(sendEdfCommand(url, user, SwUpgradeCmd.RESTART_APP))
}
