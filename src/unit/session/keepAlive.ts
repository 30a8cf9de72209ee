import { getInitialUnit, getSelectedUnit } from '../site/storedUnits'
import { readUnits } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import { getInstallationVersion, getSecurityMode, SecurityMode } from '../wire/metadata'
import { stripXmlCgi } from '../wire/urls'
import type { LoginUser } from './user'

export const KEEP_ALIVE_INTERVAL = 55_000

/** Sessions time out from version 4 on. Only the first character of the version is looked at. */
export function needsKeepAlive(loginUrl: string): boolean {
  return Number(getInstallationVersion(stripXmlCgi(loginUrl))[0]) > 3
}

/** Counts once as activity on the login unit's session timer. A failure just lets it run on. */
export function keepSessionAlive(loginUrl: string, user: LoginUser | null) {
  const unit = getSelectedUnit() ?? getInitialUnit()
  const mode = unit && getSecurityMode(stripXmlCgi(getUnitUrl(loginUrl, unit)))
  if (mode && mode !== SecurityMode.COMPATIBLE && needsKeepAlive(loginUrl)) {
    readUnits(loginUrl, user).catch(() => {})
  }
}
