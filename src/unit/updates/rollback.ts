import { pause } from '@/lib/pause'
import { readUnits } from '../site/unitRecord'
import { getProxyConfig } from '../wire/proxy'
import { SwUpgradeCmd } from '../wire/vocabulary'
import { failOnRefusal } from './refusal'
import { PROBE_DELAY_MS, type UnitAccess } from './restartWatch'
import { sendUpdateCommand } from './updateCommands'

const ANSWER_PATIENCE_MS = 60_000

/**
 * Orders the rollback once: a second one would bring back the version that was just left. Tells whether
 * the unit has answered within a minute.
 */
export function rollBackSoftware({ url, user }: UnitAccess): Promise<boolean> {
  const order = new AbortController()
  const command = failOnRefusal(
    sendUpdateCommand(url, user, SwUpgradeCmd.SOFTWARE_ROLLBACK, order.signal),
  ).finally(() => order.abort())
  void breakOffAtRestart()
  return Promise.race([command, pause(ANSWER_PATIENCE_MS).then(() => false)])

  /**
   * A browser that finds the connection cut sends the command again. Before the restart it is never broken
   * off, lest the unit stop halfway.
   */
  async function breakOffAtRestart() {
    for (let refusedInARow = 0; refusedInARow < 2 && !order.signal.aborted; ) {
      // The proxy's answers do not tell a restart from a unit that is at work.
      if (getProxyConfig().proxyEnabled) return
      await pause(PROBE_DELAY_MS)
      // Without a user, so that it goes on after a logout, and beside whoever logs in next.
      refusedInARow = await readUnits(url, null, undefined, true).then(
        () => 0,
        // A fetch that gets no connection fails with a TypeError. A unit at work may miss one.
        (error: unknown) => (error instanceof TypeError ? refusedInARow + 1 : 0),
      )
    }
    order.abort()
  }
}
