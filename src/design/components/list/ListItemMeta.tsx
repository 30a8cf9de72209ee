import type { ReactNode } from 'react'
import { Icon } from '../../foundation/icons/Icon'
import { Div, type DivProps } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'

export interface ListItemMetaProps extends Omit<DivProps, 'title'> {
  /** A glyph name. */
  icon?: string
  title?: ReactNode
  description?: ReactNode
  isCompact?: boolean
}

export function ListItemMeta({
  icon,
  title,
  description,
  children,
  isCompact,
  ...props
}: ListItemMetaProps) {
  const theme = useTheme()
  const { palette, typography } = theme
  const block = {
    display: 'flex',
    flexDirection: 'column',
    justifyContent: 'center',
    minHeight: isCompact ? 48 : 64,
    mr: spacingPx(theme).sm,
  }
  return (
    <Div display="flex" alignItems="center" textAlign="left" minWidth={0} {...props}>
      {icon && (
        <Div {...block} flex="none">
          <Icon glyph={icon} size={48} />
        </Div>
      )}
      {(title || description) && (
        <Div {...block} minWidth={0}>
          <Div fontSize={typography.fontSizeBase} fontWeight={typography.fontWeightBold}>
            {title}
          </Div>
          <Div fontSize={typography.fontSizeSmall} color={palette.text.secondary}>
            {description}
          </Div>
        </Div>
      )}
      {children}
    </Div>
  )
}
