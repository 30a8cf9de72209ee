/*
 * Shows a small coloured label, either alone or pinned to the top right corner of its children.
 * The size and shape are computed from the props, and the caller's root styles are spread over
 * them. An attached badge also pops in when it is mounted, unless that is disabled.
 */
import type { ReactNode } from 'react'
import { css, keyframes } from 'styled-components'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles, StyleProps } from '../styling/styleProps'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx, type Theme } from '../theme/theme'

export interface BadgeProps {
  text?: ReactNode
  /** The element to whose top right corner the badge is attached. */
  children?: ReactNode
  size?: 'sm' | 'md'
  isRound?: boolean
  /** The children are a bare icon, which the badge overlaps more. */
  iconOnly?: boolean
  animationDisabled?: boolean
  styles?: PartStyles
}

export function Badge(props: BadgeProps) {
  const { text, children, iconOnly, animationDisabled, styles } = props
  const look = { ...lookOf(props, useTheme()), ...styles?.root }
  return (
    <Div testId="badge" display="inline-block" position="relative">
      {children ? (
        <>
          <Div position="relative">{children}</Div>
          <AttachedBox $iconOnly={iconOnly} $popsIn={!animationDisabled} {...look}>
            {text}
          </AttachedBox>
        </>
      ) : (
        <BadgeBox {...look}>{text}</BadgeBox>
      )}
    </Div>
  )
}

/**
 * A round badge has a fixed diameter and centres its text; any other grows with its text.
 */
function lookOf({ text, size, isRound }: BadgeProps, theme: Theme): StyleProps {
  const { xxs, xs } = spacingPx(theme)
  // "sm" is the smaller circle, yet it has the larger font.
  const fontSize = size === 'sm' ? theme.typography.fontSizeSmall : theme.typography.fontSizeXSmall
  // Zero is a real count and gets the padding of a text. Without text, equal padding on four sides
  // leaves a plain dot.
  if (!isRound) return { fontSize, padding: text || text === 0 ? `${xxs} ${xs}` : xxs }
  const diameter = size === 'sm' ? 14 : 18
  return {
    fontSize,
    width: diameter,
    height: diameter,
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'center',
  }
}

const BadgeBox = styled(Div).attrs(({ theme }) => ({
  bg: theme.palette.brand.light,
  color: theme.palette.common.white,
  fontFamily: theme.typography.fontFamily,
  textAlign: 'center',
  whiteSpace: 'nowrap',
  lineHeight: 1,
  borderRadius: spacingPx(theme).lg,
  transition: 'all 0.5s cubic-bezier(0.7, 0.3, 0.3, 1.55)',
}))``

/**
 * There is no end frame: the animation runs to the element's normal style.
 */
const popIn = css`
  animation: ${keyframes`from { opacity: 0; transform: scale(0); }`} 100ms linear;
`

/**
 * The offset uses translate because the animation sets transform; sharing one property would lose
 * the offset while the badge pops in. 50% -50% puts the badge's centre on the corner, and 20% 0
 * keeps it lower, over the icon.
 */
const AttachedBox = styled(BadgeBox).attrs<{ $iconOnly?: boolean; $popsIn: boolean }>(() => ({
  position: 'absolute',
  top: 0,
  right: 0,
}))`
  translate: ${({ $iconOnly }) => ($iconOnly ? '20% 0' : '50% -50%')};
  ${({ $popsIn }) => $popsIn && popIn}
`
