import { isDesktopPackage, isEmbedded } from '@/runtime/settings/settings'
import { AuthOutcome } from '@/unit/session/login'
import { isPrivateIpv4 } from '@/unit/site/networkWarnings'
import { UnitProtocol } from '@/unit/wire/urls'

/** The ways in which a browser keeps a page from a unit. */
export enum LoginErrorKind {
  CORS = 'cors',
  CERTIFICATE = 'certificate',
  SECURITY = 'security',
}

export function findLoginErrorKind(form: {
  address: string
  protocol: UnitProtocol
  loginError: string | null
  isSchemeRefused: boolean
}): LoginErrorKind | undefined {
  if (isEmbedded) return undefined
  // A script cannot tell a refused certificate from a unit that is away.
  const overHttps =
    form.loginError === AuthOutcome.UNREACHABLE ? LoginErrorKind.CERTIFICATE : undefined
  if (isDesktopPackage) return form.protocol === UnitProtocol.https ? overHttps : undefined
  if (form.isSchemeRefused) return LoginErrorKind.SECURITY
  if (location.protocol === UnitProtocol.https) return overHttps
  return isPrivateIpv4(form.address) ? LoginErrorKind.CORS : undefined
}
