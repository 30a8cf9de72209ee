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
  const { showSuccess } = useNotices()
  const { mutate: rereadLocalFiles } = useLocalGraphicFiles()
  const [unit] = site?.units ?? []

  const { run } = useUserCommand(
    async () => {
      if (!site || !unit) return
      const names = await returnMissingFiles({ url: site.url, unit }, site.user)
      if (names.length === 0) return
      showSuccess(`${names.join(', ')}: ${t('t4936')}`)
      await Promise.all([rereadUnitFiles(), rereadLocalFiles()])
    },
    { failureNotice: () => 't4873' },
  )
  const isSiteKnown = Boolean(unit)
  useEffect(() => {
    if (isSiteKnown) void run()
  }, [isSiteKnown, run])
}
