/*
 * Opens a local graphic by its id for editing and reduces the outcome to content, loading or
 * error.
 */
import { useTranslation } from 'react-i18next'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { openLocalGraphic } from '@/unit/graphics/files/localGraphic'
import { isNewerGeneration } from '@/unit/site/generations'
import { useFileForEditing } from '../../core/files/useFileForEditing'

export function useLocalGraphic(graphId: string) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, getFirstValidUrl, getFirstValidUnitNetwork } = useUnit()

  const file = useFileForEditing(graphId, async () => {
    const [loginUnit] = units
    // Opening needs a signed-in user and a first unit, which serves as the login unit. An empty
    // `units` ends here.
    if (!user || !loginUnit) return undefined
    const reach = { urlOf: getFirstValidUrl, unitNetworkOf: getFirstValidUnitNetwork }
    const isHM60A = isNewerGeneration(units)
    return openLocalGraphic({ graphId, url, user, loginUnit, isHM60A, t, ...reach })
  })

  // No file yet means loading, and a file without content means an error, so both flags are never
  // true together.
  return { graphic: file?.content, isLoading: !file, isError: Boolean(file && !file.content) }
}
