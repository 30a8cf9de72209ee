/** What has been seen of an install so far. Times are those of the clock, in milliseconds. */
export interface InstallSigns {
  /** The user has a session there, which the unit forgets when it restarts, and only then. */
  hasSession: boolean
  hasLostSession?: boolean
  /** A probe has got no answer, since the unit last answered the command. */
  wasAway?: boolean
  /** The command may still be answered. */
  isUnderWay?: boolean
  isAccepted?: boolean
  refusedAt?: number
  /** Since when every probe has been answered, the command being over. Nothing while one is not. */
  upSince?: number
  /** Nothing where no version can tell: the package may hold the same one, or is no software. */
  version?: { former: string; told?: string }
}

/** "unchanged": the unit has restarted with what it had. */
export type InstallVerdict = 'installed' | 'unchanged' | 'refused' | 'open'

/** Without a session, nothing tells a unit that restarts from a line that drops. */
export function hasRestarted(signs: InstallSigns): boolean {
  const { hasSession, hasLostSession, wasAway, isUnderWay } = signs
  return Boolean(hasSession ? hasLostSession : wasAway && !isUnderWay)
}

const PATIENCE_MS = 60_000

/** As long as it may be the answer to a command that a browser has sent twice: the unit is at work. */
const REFUSAL_PATIENCE_MS = 120_000

/** The one rule for what proves an install, asked after every probe. */
export function judgeInstall(signs: InstallSigns, now = Date.now()): InstallVerdict {
  const { isAccepted, refusedAt, upSince, version } = signs
  const isUp = upSince !== undefined
  const timeSince = (moment = now) => now - moment

  if (version) {
    if (!version.told) return 'open'
    if (version.told !== version.former) return 'installed'
    if (hasRestarted(signs)) return timeSince(upSince) >= PATIENCE_MS ? 'unchanged' : 'open'
    return isUp && timeSince(refusedAt) >= REFUSAL_PATIENCE_MS ? 'refused' : 'open'
  }
  if (refusedAt !== undefined) return 'refused'
  return isUp && (isAccepted || hasRestarted(signs)) ? 'installed' : 'open'
}
