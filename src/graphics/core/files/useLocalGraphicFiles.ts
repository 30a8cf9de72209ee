/*
 * Polls the list of the unit's local graphics and hands it on with the site's load error, the
 * unit's generation and the security level. The key holds address and user, so another login gets
 * a list of its own.
 */
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { readVizFiles } from '@/unit/graphics/vizFiles'
import { isNewerGeneration } from '@/unit/site/generations'
import { useSecurityLevel } from './useSecurityLevel'

/** The local graphics of the login unit. `mutate` reads their list again. */
export function useLocalGraphicFiles() {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, loadError } = useUnit()
  const list = usePoll(
    user && [url, user, 'readVizFiles'],
    ([url, user]) => readVizFiles(url, user),
    {
      skipsRetries: true,
    },
  )
  // `isLoading` ends with a list or an error, whichever comes first.
  return {
    vizFileData: list.data,
    isLoading: !list.data && !list.error,
    fetchVizFileError: list.error,
    unitLoadError: loadError,
    mutate: list.refresh,
    isHM60A: isNewerGeneration(units),
    currentSecurityLevel: useSecurityLevel(),
  }
}
