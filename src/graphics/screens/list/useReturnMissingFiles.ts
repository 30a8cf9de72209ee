/*
 * Once the site's first unit is known, has the missing files put back, tells which returned and
 * which failed, and rereads the unit's and the local files if at least one returned.
 */
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { returnMissingFiles } from '@/unit/graphics/files/missingFiles'
import { useLocalGraphicFiles } from '../../core/files/useLocalGraphicFiles'
import type { ViewList } from './useViewList'

/** Puts back the files that a failed save has left missing, perhaps in an earlier login. */
export function useReturnMissingFiles({ site, rereadUnitFiles }: ViewList) {
  const { t } = useTranslation()
  const { showSuccess, showError } = useNotices()
  const { mutate: rereadLocalFiles } = useLocalGraphicFiles()
  const [unit] = site?.units ?? []

  const { run } = useUserCommand(async () => {
    if (!site || !unit) return
    const { returned, failed } = await returnMissingFiles({ url: site.url, unit }, site.user)
    // One run can give both notices, as some files may return while others fail.
    if (failed.length > 0) showError(`${failed.join(', ')}: ${t('t4873')}`)
    if (returned.length === 0) return
    showSuccess(`${returned.join(', ')}: ${t('t4936')}`)
    await Promise.all([rereadUnitFiles(), rereadLocalFiles()])
  })
  // The list builds `site` anew at each drawing. Depending on this boolean instead keeps the
  // effect from starting another run each time.
  const isSiteKnown = Boolean(unit)
  useEffect(() => {
    if (isSiteKnown) void run()
  }, [isSiteKnown, run])
}
