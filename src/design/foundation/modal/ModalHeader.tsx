import { createContext, type ReactNode, use } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../buttons/Button'
import { ICON } from '../icons/glyphs'
import { Icon } from '../icons/Icon'
import { Div, P } from '../styling/primitives'
import type { PartStyles, StyleProps } from '../styling/styleProps'
import { Heading4 } from '../text/Headings'
import { alpha } from '../theme/colors'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'

export interface ModalHeaderProps {
  title?: ReactNode
  description?: ReactNode
  icon?: { glyph: string; size?: number }
  iconColor?: string
  styles?: { root?: StyleProps; header?: PartStyles<'title' | 'description'> }
  onClose?: () => void
  showCloseButton?: boolean
  /** A left-aligned row at every window width. */
  compactView?: boolean
  /** Drawn in place of icon, title and description. */
  children?: ReactNode
  testId?: string
}

/** The element id by which the dialog takes its accessible name from the title. */
export const ModalTitleId = createContext<string | undefined>(undefined)

export function ModalHeader(props: ModalHeaderProps) {
  const { styles, onClose, showCloseButton = true, compactView = false, children, testId } = props
  const { t } = useTranslation()
  const { palette, spacing } = useTheme()
  const sides = showCloseButton ? spacing.xlg + 2 * spacing.xs : spacing.xs
  return (
    <Div
      testId={testId}
      position="relative"
      display={compactView ? 'flex' : ['flex', 'block']}
      alignItems="center"
      textAlign={compactView ? 'left' : ['left', 'center']}
      padding={`${spacing.xs}px ${sides}px`}
      bg={alpha(palette.primary.main, 0.1)}
      {...styles?.root}
    >
      {showCloseButton && (
        <Button
          variant="tertiary"
          aria-label={t('t3236')}
          iconProps={{ glyph: ICON.CLOSE }}
          position="absolute"
          top={0}
          right={0}
          p={`${spacing.xs}px`}
          onClick={() => onClose?.()}
        />
      )}
      {children ?? <Titles {...props} />}
    </Div>
  )
}

function Titles({ title, description, icon, iconColor, styles, compactView }: ModalHeaderProps) {
  const theme = useTheme()
  const { xxs, sm } = spacingPx(theme)
  return (
    <>
      {icon && (
        <Div
          // Above the title, a margin at one side would push the icon off the centre.
          mr={compactView ? sm : [sm, 0]}
          lineHeight={0}
          color={iconColor ?? theme.palette.action.disabled}
        >
          <Icon glyph={icon.glyph} size={icon.size} />
        </Div>
      )}
      <Div display="flex" flexDirection="column" justifyContent="center" minWidth={0}>
        <Heading4 id={use(ModalTitleId)} wordWrap="break-word" {...styles?.header?.title}>
          {title}
        </Heading4>
        {description && (
          <P margin={`${xxs} 0 0`} {...styles?.header?.description}>
            {description}
          </P>
        )}
      </Div>
    </>
  )
}
