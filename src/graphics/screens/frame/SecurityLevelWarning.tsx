import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'

/** Before a change that restarts the unit. At these levels the restart also ends the session. */
export function SecurityLevelWarning({ currentSecurityLevel }: { currentSecurityLevel?: string }) {
  const { t } = useTranslation()
  const { typography } = useTheme()
  const endsSession = currentSecurityLevel === '1' || currentSecurityLevel === '2'
  return (
    <Alert
      type="warning"
      testId="warning-Alert"
      message={t(endsSession ? 't3639' : 't3553')}
      props={{ icon: { glyph: ICON.WARNING, size: 16 } }}
      styles={{ root: { border: 'none', minHeight: 'auto', fontSize: typography.fontSizeSmall } }}
    />
  )
}
