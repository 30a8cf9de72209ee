/*
 * Stacks an optional header, content and footer in a white panel with rounded corners and a
 * shadow. A render callback takes the whole place of its bar, so the matching node, styles and
 * test id are then ignored. Parts without content are left out, together with their divider and
 * padding.
 */
import type { ReactNode } from 'react'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles } from '../styling/styleProps'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'

type Part = 'root' | 'header' | 'content' | 'footer'

export interface CardProps {
  header?: ReactNode
  children?: ReactNode
  footer?: ReactNode
  /** Draws the header in place of the header bar. */
  onRenderHeader?: () => ReactNode
  /** Draws the footer in place of the footer bar. */
  onRenderFooter?: () => ReactNode
  styles?: PartStyles<Part>
  /**
   * Keyed like `styles`, so that each part can be found and styled under one name.
   */
  testIds?: { [Key in Part]?: string }
}

export function Card({
  header,
  children,
  footer,
  onRenderHeader,
  onRenderFooter,
  styles = {},
  testIds = {},
}: CardProps) {
  const theme = useTheme()
  const divider = `1px solid ${theme.palette.divider}`
  // Spread last on each part, so a caller's styles win over the divider and the padding given
  // there, and a `testId` among them over the one from `testIds`.
  const part = (name: Part) => ({ testId: testIds[name], ...styles[name] })
  return (
    <Panel {...part('root')}>
      {onRenderHeader
        ? onRenderHeader()
        : header && (
            <Bar borderBottom={divider} {...part('header')}>
              {header}
            </Bar>
          )}
      {children && (
        <Div display="block" position="relative" p={spacingPx(theme).md} {...part('content')}>
          {children}
        </Div>
      )}
      {onRenderFooter
        ? onRenderFooter()
        : footer && (
            <Bar borderTop={divider} {...part('footer')}>
              {footer}
            </Bar>
          )}
    </Panel>
  )
}

const Panel = styled(Div).attrs(({ theme }) => ({
  display: 'block',
  position: 'relative',
  width: '100%',
  bg: theme.palette.common.white,
  color: theme.palette.primary.main,
  borderRadius: theme.shape.borderRadius,
  boxShadow: 2,
}))``

/**
 * Has no border of its own, because the divider lies below a header but above a footer.
 */
const Bar = styled(Div).attrs(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  position: 'relative',
  p: spacingPx(theme).md,
}))``
