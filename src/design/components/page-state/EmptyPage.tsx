import { memo, type ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../foundation/buttons/Button'
import { EmptyState } from '../../foundation/feedback/EmptyState'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import type { StyleProps } from '../../foundation/styling/styleProps'
import { Heading3, Heading5 } from '../../foundation/text/Headings'
import { darken, lighten } from '../../foundation/theme/colors'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { useFilePicker } from '../forms/useFilePicker'

interface EmptyPageProps {
  title?: ReactNode
  description?: ReactNode
  glyph?: string
  style?: { icon?: StyleProps<'mt'> }
  /** Offers to choose a history file, which goes to `handleBrowse`. */
  showImportButton?: boolean
  handleBrowse?: (file?: File) => void
}

export const EmptyPage = memo(function EmptyPage({
  title,
  description,
  glyph,
  style,
  showImportButton = false,
  handleBrowse,
}: EmptyPageProps) {
  const theme = useTheme()
  const { grey, common } = theme.palette
  const root = {
    height: '100%',
    px: spacingPx(theme).md,
    color: grey[60],
    bg: darken(common.bg, 0.01),
  }
  return (
    <EmptyState testId="emptyPage-content-emptyState" styles={{ root }}>
      <Icon
        glyph={glyph}
        size={256}
        color={lighten(grey[60], 0.25)}
        styles={{ root: { mt: style?.icon?.mt ?? -112 } }}
      />
      <Heading3 color={grey[100]}>{title}</Heading3>
      {description && <Heading5 color={grey[100]}>{description}</Heading5>}
      {showImportButton && <ImportButton handleBrowse={handleBrowse} />}
    </EmptyState>
  )
})

function ImportButton({ handleBrowse }: Pick<EmptyPageProps, 'handleBrowse'>) {
  const { t } = useTranslation()
  const theme = useTheme()
  const picker = useFilePicker({ accept: '.hst', onPick: ([file]) => handleBrowse?.(file) })

  return (
    <>
      {picker.input}
      <Button
        variant="primary"
        small
        mt={spacingPx(theme).md}
        iconProps={{ glyph: ICON.DOWNLOAD }}
        onClick={picker.open}
      >
        {t('t3846')}
      </Button>
    </>
  )
}
