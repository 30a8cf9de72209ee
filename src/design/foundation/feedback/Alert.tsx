/*
 * Shows a framed message whose colour, glyph and role follow from its type, with an optional close
 * button. The alert keeps its own closed state: a click hides it first and then informs the
 * caller. The caller's root and icon settings are spread after the defaults, and styles.root after
 * props.root.
 */
import { type MouseEvent, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '../icons/glyphs'
import { Icon, type IconProps } from '../icons/Icon'
import { ButtonElement, Div, type DivProps } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles } from '../styling/styleProps'
import { bodyText } from '../theme/bodyText'
import { darken, lighten } from '../theme/colors'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'

export type AlertType = keyof typeof GLYPHS

export interface AlertProps {
  type?: AlertType
  message?: ReactNode
  closable?: boolean
  /** Replaces the type's glyph. */
  icon?: string
  showIcon?: boolean
  /**
   * Runs after the alert has been told to hide, so it can't keep it open.
   */
  onClose?: (event: MouseEvent<HTMLButtonElement>) => void
  props?: { root?: DivProps; icon?: IconProps }
  styles?: PartStyles<'root' | 'iconContainer'>
  testId?: string
}

/**
 * AlertType is derived from these keys, so a new type needs a glyph here and a palette entry of
 * the same name.
 */
const GLYPHS = {
  success: ICON.CHECK_CIRCLE,
  info: ICON.INFO_CIRCLE,
  error: ICON.ERROR_CIRCLE,
  warning: ICON.WARNING,
}

export function Alert({
  type,
  message,
  closable = false,
  icon,
  showIcon = true,
  onClose,
  props,
  styles,
  testId,
}: AlertProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  // Nothing sets this back to false: a closed alert reappears only when it is mounted anew, for
  // instance under another key.
  const [isClosed, setClosed] = useState(false)
  // Hooks have to stay above this return, as React needs the same ones on every render.
  if (isClosed) return null

  const { palette } = theme
  // A missing or unknown type gets no colour of its own; the frame then turns grey.
  const typeColor = type && type in GLYPHS ? palette[type].main : undefined
  const frameColor = typeColor ?? palette.grey[80]
  // With neither icon nor type there is no glyph, and the icon's box is left out.
  const glyph = icon ?? (type && GLYPHS[type])

  function close(event: MouseEvent<HTMLButtonElement>) {
    event.preventDefault()
    setClosed(true)
    onClose?.(event)
  }

  // The alert role makes screen readers interrupt for errors and warnings, while status waits its
  // turn. The message box has a minimum width of 0 so that it can shrink and break long words
  // instead of pushing the close button out.
  return (
    <AlertBox
      role={type === 'error' || type === 'warning' ? 'alert' : 'status'}
      testId={testId}
      bg={lighten(frameColor, 0.9)}
      border={`1px solid ${frameColor}`}
      {...props?.root}
      {...styles?.root}
    >
      {showIcon && glyph && (
        <Div
          pr={spacingPx(theme).sm}
          lineHeight="1px"
          color={typeColor ?? palette.grey[100]}
          {...styles?.iconContainer}
        >
          <Icon glyph={glyph} size={32} {...props?.icon} />
        </Div>
      )}
      <Div flex="1 1 auto" minWidth={0} wordWrap="break-word">
        {message}
      </Div>
      {closable && (
        <CloseButton type="button" aria-label={t('t3236')} onClick={close}>
          <Icon glyph={ICON.CLOSE} />
        </CloseButton>
      )}
    </AlertBox>
  )
}

const AlertBox = styled(Div).attrs(({ theme }) => ({
  ...bodyText(theme),
  display: 'flex',
  alignItems: 'center',
  position: 'relative',
  boxSizing: 'border-box',
  width: '100%',
  minHeight: 50,
  color: theme.palette.text.primary,
  padding: `${theme.spacing.xs}px ${theme.spacing.sm}px`,
  mb: spacingPx(theme).md,
  borderRadius: theme.shape.borderRadius,
}))``

const CloseButton = styled(ButtonElement)`
  display: flex;
  margin: 0;
  padding: 0;
  border: none;
  background: transparent;
  line-height: 1;
  cursor: pointer;
  color: ${({ theme }) => darken(theme.palette.primary.main, 0.2)};
  &:hover {
    color: ${({ theme }) => darken(theme.palette.primary.main, 0.3)};
  }
`
