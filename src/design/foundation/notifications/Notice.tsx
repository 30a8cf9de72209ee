import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { keyframes } from 'styled-components'
import { ICON } from '../icons/glyphs'
import { Icon } from '../icons/Icon'
import { raiseShield } from '../modal/useDoubleClickShield'
import { ButtonElement, Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import { Heading5 } from '../text/Headings'
import { bodyText } from '../theme/bodyText'
import { spacingPx } from '../theme/theme'
import type { NotificationOptions } from './notificationTypes'

export const SLIDE_MILLISECONDS = 300

const GLYPHS = {
  success: ICON.SUCCESS_BUBBLE_FILLED,
  info: ICON.INFO_BUBBLE_FILLED,
  warning: ICON.WARNING_FILLED,
  error: ICON.ERROR_BUBBLE_FILLED,
}

interface NoticeProps {
  options: NotificationOptions
  isLeaving: boolean
  onClose: () => void
}

export function Notice({ options, isLeaving, onClose }: NoticeProps) {
  const { type, className, style } = options
  const { t } = useTranslation()
  const [isBeingRead, setBeingRead] = useState(false)
  const expire = useEffectEvent(onClose)

  useEffect(() => {
    if (!options.duration || isBeingRead) return
    const timer = setTimeout(() => expire(), options.duration * 1000)
    return () => clearTimeout(timer)
  }, [options, isBeingRead])

  return (
    <NoticeBox
      role={type === 'error' || type === 'warning' ? 'alert' : 'status'}
      className={['notification-notice', className, type].filter(Boolean).join(' ')}
      style={style}
      $isLeaving={isLeaving}
      onMouseEnter={() => setBeingRead(true)}
      onMouseLeave={() => setBeingRead(false)}
    >
      <NoticeContent options={options} />
      <CloseControl
        type="button"
        aria-label={t('t3236')}
        onClick={() => {
          // Several are closed one after the other, each at the place of the former.
          raiseShield('.notification-notice')
          onClose()
        }}
      >
        <Icon glyph={ICON.CLOSE} size={24} />
      </CloseControl>
    </NoticeBox>
  )
}

function NoticeContent({ options }: Pick<NoticeProps, 'options'>) {
  const { type, message, description, theme, testId } = options
  const { palette } = theme
  const { md, lg } = spacingPx(theme)
  return (
    <Div testId={testId} display="flex" {...bodyText(theme)} color={palette.text.primary}>
      {type && (
        <Div
          id={type}
          testId={testId}
          display="flex"
          alignItems="center"
          color={palette[type].main}
        >
          <Icon glyph={GLYPHS[type]} size={48} />
        </Div>
      )}
      <Div alignSelf="center" minWidth={0} pl={type && md} wordWrap="break-word">
        {message && (
          <Heading5
            testId={testId && `title-${testId}`}
            display="inline-block"
            boxSizing="border-box"
            maxWidth="100%"
            pr={lg}
          >
            {message}
          </Heading5>
        )}
        {description && (
          <Div
            testId={testId && `description-${testId}`}
            color={palette.text.secondary}
            pr={!message && lg}
          >
            {description}
          </Div>
        )}
      </Div>
    </Div>
  )
}

const slideIn = keyframes`from { transform: translateX(110%); }`
const slideOut = keyframes`to { transform: translateX(110%); }`

const NoticeBox = styled(Div).attrs<{ $isLeaving: boolean }>(({ theme, $isLeaving }) => ({
  position: 'relative',
  p: spacingPx(theme).md,
  my: spacingPx(theme).md,
  bg: theme.palette.common.white,
  boxShadow: 10,
  borderRadius: theme.shape.borderRadius,
  lineHeight: 1.5,
  // On its way out it still covers the header.
  pointerEvents: $isLeaving ? 'none' : 'auto',
}))`
  animation: ${({ $isLeaving }) => ($isLeaving ? slideOut : slideIn)} ${SLIDE_MILLISECONDS}ms
    cubic-bezier(0.55, 0, 0.55, 0.2) both;
`

const CloseControl = styled(ButtonElement).attrs(({ theme }) => ({
  position: 'absolute',
  top: spacingPx(theme).xs,
  right: spacingPx(theme).xs,
  display: 'flex',
  p: 0,
  border: 'none',
  bg: 'transparent',
  color: theme.palette.black[60],
  fontSize: '16px',
  fontWeight: 700,
  textShadow: `0 1px 0 ${theme.palette.common.white}`,
  cursor: 'pointer',
  transition: 'filter 0.2s',
}))`
  &:hover {
    filter: brightness(60%);
  }
`
