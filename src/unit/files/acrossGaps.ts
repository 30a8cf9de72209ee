import { pause } from '@/lib/pause'
import { bindToLogin, withinLogin } from '../wire/loginNumber'
import { ConnectionError } from '../wire/timedFetch'

/** A VPN or a mobile router that drops the line mostly has it back by then. */
const PAUSES_MS = [2000, 5000, 10_000, 15_000]

/**
 * For a piece of what takes minutes to transfer: sends it again while there is no connection. It may
 * have arrived all the same, so never give it a command that starts something on the unit.
 */
export async function acrossGaps<Reply>(
  send: (isRepeat: boolean) => Promise<Reply>,
): Promise<Reply> {
  const isSameLogin = bindToLogin()
  for (const [repeats, pauseMs] of PAUSES_MS.entries()) {
    try {
      return await send(repeats > 0)
    } catch (error) {
      if (!(error instanceof ConnectionError) || !isSameLogin()) throw error
    }
    await withinLogin(pause(pauseMs))
  }
  return send(true)
}
