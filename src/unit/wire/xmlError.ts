import { XmlErrorCode } from './errorCodes'

/** A command that the unit answered, and refused. */
export class XmlError extends Error {
  override name = 'XmlError'
  readonly code: number

  constructor({ code, message }: { code: number; message?: string }) {
    super(message)
    this.code = code
  }

  /** The text for the user: ours for the code when there is one, else the unit's own. */
  displayError(translateCode?: (code: number) => string): string {
    return translateCode?.(this.code) || this.message
  }
}

export function isXmlError(value: unknown): value is XmlError {
  return value instanceof XmlError
}

/** Whether the unit no longer knows the user's session. */
export function isSessionLost(error: unknown): boolean {
  return isXmlError(error) && error.code === Number(XmlErrorCode.INVALID_USER_REQUEST)
}

/**
 * Whether the unit refuses a command because it is at work. That can be on this very command: a
 * browser whose connection closes sends it again.
 */
export function isAtWork(error: unknown): boolean {
  return isXmlError(error) && error.code === Number(XmlErrorCode.CONFIG_BUSY)
}

/** Whether the unit refused the user, also when that is the cause of the failure. */
export function isUserRefused(error: unknown): boolean {
  if (isXmlError(error)) return error.code === Number(XmlErrorCode.FAILED_AUTHORIZATION)
  return error instanceof Error && isUserRefused(error.cause)
}

/** An error in the caller's own words. A lost session stays what it is, so that it ends the login. */
export function wrapFailure(cause: unknown, message?: string): unknown {
  return isSessionLost(cause) ? cause : new Error(message, { cause })
}

/** Makes the argument of `displayError`: code 5 reads the message t2005, code 100 reads t2100. */
export function translateXmlErrorCode(translate: (key: string) => string) {
  return (code: number): string => {
    const key = String(code).padStart(5, 't200')
    const text = translate(key)
    return text === key ? '' : text
  }
}
