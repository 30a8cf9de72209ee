import type { ReactNode } from 'react'
import { EmptyState } from '../../foundation/feedback/EmptyState'
import { Heading3, Heading5 } from '../../foundation/text/Headings'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'

export function ContentEmpty({ title, message }: { title?: ReactNode; message?: ReactNode }) {
  const theme = useTheme()
  const color = theme.palette.text.secondary
  const { sm, md } = spacingPx(theme)
  return (
    <EmptyState
      testId="content-emptyState"
      styles={{ root: { position: 'absolute', top: 0, left: 0, px: md, color } }}
    >
      {title && (
        <Heading3 testId="contentEmpty-title-header" color="inherit">
          {title}
        </Heading3>
      )}
      {message && (
        <Heading5 testId="contentEmpty-message-header" color="inherit" mb={sm}>
          {message}
        </Heading5>
      )}
    </EmptyState>
  )
}
