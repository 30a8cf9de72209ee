import type { LoginUser } from '../session/user'
import { bindToLogin } from '../wire/loginNumber'
import { SwUpgradeCmd } from '../wire/vocabulary'
import { isSessionLost, isXmlError } from '../wire/xmlError'
import { requireNoRefusal, sendEdfCommand, type UpdateReply } from './updateCommands'

/**
 * For a command that restarts the unit, which may then never answer. Only an answered refusal is a
 * failure. Tells whether the unit has answered: without that, only its restart proves anything.
 */
export async function failOnRefusal(
  command: Promise<UpdateReply>,
  { ignoresLostSession = false } = {},
): Promise<boolean> {
  const isSameLogin = bindToLogin()
  const reply = await command.catch((error: unknown): UpdateReply | undefined => {
    const isRefusal = isXmlError(error) && !(ignoresLostSession && isSessionLost(error))
    if (isRefusal || !isSameLogin()) throw error
    return isXmlError(error) ? {} : undefined
  })
  if (reply) requireNoRefusal(reply, `The unit refused with return code ${reply.return_code}`)
  return reply !== undefined
}

export function restartUnitApplication(
  url: string,
  user: LoginUser | null,
  options?: Parameters<typeof failOnRefusal>[1],
) {
  return failOnRefusal(sendEdfCommand(url, user, SwUpgradeCmd.RESTART_APP), options)
}
