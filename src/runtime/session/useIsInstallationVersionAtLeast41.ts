import { getInstallationVersion } from '@/unit/wire/metadata'
import { stripXmlCgi } from '@/unit/wire/urls'
import { useXmlUrl } from './useXmlUrl'

/** What stands before the last dot is read as a decimal number: 4.10.3 passes, 4.2 does not. */
export function useIsInstallationVersionAtLeast41(): boolean {
  const version = getInstallationVersion(stripXmlCgi(useXmlUrl().url))
  return Number.parseFloat(version.split('.').slice(0, -1).join('.')) >= 4.1
}
