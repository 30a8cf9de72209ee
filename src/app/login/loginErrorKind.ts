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
  loginError: string | null
  isSchemeRefused: boolean
}): LoginErrorKind | undefined {
  if (isDesktopPackage || isEmbedded) return undefined
  if (form.isSchemeRefused) return LoginErrorKind.SECURITY
  if (location.protocol === UnitProtocol.https) {
    // A script cannot tell a refused certificate from a unit that is away.
    return form.loginError === AuthOutcome.UNREACHABLE ? LoginErrorKind.CERTIFICATE : undefined
  }
  return isPrivateIpv4(form.address) ? LoginErrorKind.CORS : undefined
}
