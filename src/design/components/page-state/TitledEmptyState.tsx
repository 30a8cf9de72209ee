import type { ReactNode } from 'react'
import { EmptyState } from '../../foundation/feedback/EmptyState'
import { Div } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { Heading5, TitleHeading } from '../../foundation/text/Headings'
import { useTheme } from '../../foundation/theme/ThemeProvider'

interface TitledEmptyStateProps {
  title?: ReactNode
  size?: 'default' | 'small'
  styles?: PartStyles
}

export function TitledEmptyState({ title, size = 'default', styles }: TitledEmptyStateProps) {
  const { palette, spacing } = useTheme()
  const Title = size === 'default' ? Heading5 : TitleHeading
  return (
    <EmptyState styles={styles}>
      <Title testId="emptyState-header" color={palette.text.secondary}>
        {title}
      </Title>
      <Div height={spacing.xs} />
    </EmptyState>
  )
}
