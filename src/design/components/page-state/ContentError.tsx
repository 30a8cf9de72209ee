import type { MouseEventHandler, ReactNode } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { EmptyState } from '../../foundation/feedback/EmptyState'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { Heading3, Heading5 } from '../../foundation/text/Headings'
import { lighten } from '../../foundation/theme/colors'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'

export interface ContentErrorProps {
  title?: ReactNode
  message?: ReactNode
  /** Never shown: it would tell a technician nothing. */
  stack?: string
  onRetryClick?: MouseEventHandler<HTMLButtonElement>
  /** It stands in place of a whole page. */
  isPage?: boolean
}

export function ContentError({
  title = 'Error',
  message = 'An error occurred',
  onRetryClick,
  isPage,
}: ContentErrorProps) {
  const theme = useTheme()
  const color = theme.palette.error.main
  const { sm, md } = spacingPx(theme)
  return (
    <EmptyState styles={{ root: { position: 'absolute', top: 0, left: 0, px: md, color } }}>
      <Icon glyph={ICON.ERROR_CIRCLE} size={144} color={lighten(color, 0.25)} />
      {title && (
        <Heading3 as={isPage ? 'h1' : 'h3'} testId="contentError-title-header" color="inherit">
          {title}
        </Heading3>
      )}
      {message && (
        <Heading5 testId="contentError-message-header" color="inherit" mb={sm}>
          {message}
        </Heading5>
      )}
      {onRetryClick && (
        <Button
          testId="contentError-retry-button"
          variant="strong"
          small
          iconProps={{ glyph: ICON.REFRESH }}
          onClick={onRetryClick}
        >
          Retry
        </Button>
      )}
    </EmptyState>
  )
}
