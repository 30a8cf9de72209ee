import { failOnRefusal, restartUnitApplication } from '../../updates/refusal'
import {
  type RestartOutcome,
  UNIT_RESTART_TIMEOUT_MS,
  type UnitAccess,
  waitForUnitRestart,
} from '../../updates/restartWatch'
import { forceReset } from '../../updates/updateCommands'
import { isCompatibleSecurityMode } from '../../wire/metadata'
import { stripXmlCgi } from '../../wire/urls'
import { isXmlError } from '../../wire/xmlError'

interface GraphicsRestart extends UnitAccess {
  isHM60A: boolean
  /** Outside the compatible security mode, takes a unit that has gone down for the end of the session. */
  usesLocalProbe?: boolean
}

/**
 * A unit takes its local graphics over only when it starts. Fails with the unit's own error, or else
 * with a message key.
 */
export async function restartForGraphics(restart: GraphicsRestart): Promise<RestartOutcome> {
  const { url, user, isHM60A, usesLocalProbe } = restart
  let wasAccepted = false
  try {
    return await waitForUnitRestart({
      url,
      user,
      timeout: UNIT_RESTART_TIMEOUT_MS,
      isHm60: !isHM60A,
      isLocalGraphics: usesLocalProbe,
      isBCMode: isCompatibleSecurityMode(stripXmlCgi(url)),
      async fn() {
        await (isHM60A ? restartUnitApplication(url, user) : failOnRefusal(forceReset(url, user)))
        wasAccepted = true
      },
    })
  } catch (cause) {
    throw isXmlError(cause) ? cause : new Error(wasAccepted ? 't4871' : 't4870', { cause })
  }
}
