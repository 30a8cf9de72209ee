import { use } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { LeftPanelContext } from '../state/LeftPanelContext'

export function PanelToggleButton({ isNamed = false }) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const { isOpen, togglePanel, toggleButton } = use(LeftPanelContext)
  const label = t(isOpen ? 't4406' : 't4405')
  return (
    <Button
      elRef={toggleButton}
      testId="panel-toggle-button"
      variant="tertiary"
      title={label}
      aria-label={label}
      iconProps={{ glyph: isOpen ? ICON.FILLED_ARROW_LEFT : ICON.FILLED_ARROW_RIGHT, size: 24 }}
      flex="none"
      alignSelf="center"
      width={isNamed ? 'auto' : 32}
      height={32}
      mx="8px"
      padding={isNamed ? '0 12px 0 4px' : 0}
      border={`1px solid ${palette.divider}`}
      onClick={() => togglePanel(!isOpen)}
    >
      {isNamed && label}
    </Button>
  )
}
