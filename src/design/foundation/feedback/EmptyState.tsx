/*
 * Centres its children in a column that fills the parent, and fades them in one after another.
 * Title, subtitle, icon and illustration are attached to the component, so callers need a single
 * import.
 */
import { Children, type ReactNode } from 'react'
import { Icon } from '../icons/Icon'
import { Div } from '../styling/primitives'
import type { PartStyles } from '../styling/styleProps'
import { Heading3, Heading5 } from '../text/Headings'
import { useTheme } from '../theme/ThemeProvider'
import { EmptyStateIllustration } from './EmptyStateIllustration'
import { FadeIn } from './FadeIn'

export interface EmptyStateProps {
  children?: ReactNode
  /** Milliseconds before the first child fades in. */
  animationDelay?: number
  styles?: PartStyles
  testId?: string
}

/**
 * Milliseconds. With an animationDelay of 100, three children start at 100, 180 and 260.
 */
const DELAY_BETWEEN_CHILDREN = 80

/**
 * Empty children are not drawn but still count as a position, so a false second child leaves the
 * third at 160. A fragment counts as one child.
 */
export function EmptyState({ children, animationDelay = 0, styles, testId }: EmptyStateProps) {
  const { palette } = useTheme()
  return (
    <Div
      testId={testId}
      display="flex"
      flexDirection="column"
      alignItems="center"
      justifyContent="center"
      textAlign="center"
      boxSizing="border-box"
      minHeight="100%"
      width="100%"
      color={palette.text.disabled}
      {...styles?.root}
    >
      {Children.map(children, (child, position) =>
        child ? (
          <FadeIn delay={animationDelay + position * DELAY_BETWEEN_CHILDREN}>{child}</FadeIn>
        ) : null,
      )}
    </Div>
  )
}

EmptyState.displayName = 'EmptyState'
EmptyState.Icon = Icon
EmptyState.InfoIcon = EmptyStateIllustration
EmptyState.Title = Heading3
EmptyState.SubTitle = Heading5
