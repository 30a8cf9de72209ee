/** The limit of every request that names no other. */
export const READ_TIME_LIMIT_MS = 30_000

/** For a wizard's command, which a unit at work may answer late. */
export const LONG_COMMAND_TIME_LIMIT_MS = 300_000

/** For a command that makes a file on the unit, and for each piece of a file. */
export const TRANSFER_TIME_LIMIT_MS = 600_000

/** For a command that may take as long as the unit needs. */
export const NO_TIME_LIMIT = Number.POSITIVE_INFINITY

export class TimeLimitError extends Error {
  override name = 'TimeLimitError'
}
