import { useTranslation } from 'react-i18next'
import { ContentError } from '@/design/components/page-state/ContentError'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { EmptyState } from '@/design/foundation/feedback/EmptyState'
import { ICON } from '@/design/foundation/icons/glyphs'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'

// What a pane shows in place of a menu or a list.

export function MenuSpinner() {
  return <SpinnerOverlay transparent size={SpinnerSize.small} />
}

/**
 * The caller decides what a retry reads: the devices if those failed, otherwise the menu's own
 * answer.
 */
export function MenuFailure({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation()
  return <ContentError title={t('t17')} message={t('t66')} onRetryClick={onRetry} />
}

/**
 * `ConfigurationMenuLevel` falls back to this only when the deepest menu has no tab and no failure
 * or spinner takes precedence, so it does not flash up during loading.
 */
export function ConfigurationEmptyState() {
  const { t } = useTranslation()
  const theme = useTheme()
  const color = theme.palette.text.secondary
  return (
    <EmptyState
      testId="unitConfig-baseStale-emptySate"
      styles={{ root: { px: spacingPx(theme).md } }}
    >
      <EmptyState.Icon glyph={ICON.COG} size={96} />
      <EmptyState.Title color={color}>{t('t156')}</EmptyState.Title>
      <EmptyState.SubTitle color={color}>{t('t962')}</EmptyState.SubTitle>
    </EmptyState>
  )
}
