/*
 * Draws a tile that stacks an icon over a title of at most two lines, with an optional banner
 * across a corner. The tile itself is the button, unless it is drawn as a span inside a link. Its
 * hover colours travel as properties beside the ordinary styles and are read by the rule for
 * hover, focus and press, which leaves a disabled tile out.
 */
import type { MouseEventHandler, ReactNode } from 'react'
import { Icon, type IconProps } from '../icons/Icon'
import { ButtonElement, Span } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { StyleProps } from '../styling/styleProps'
import { titleCutParts } from '../text/titleCutText'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'

/**
 * A style property cannot express a hover state, so these two are handed on to the rule in `Tile`.
 */
interface HoverLook {
  hoverBorderColor?: string
  hoverBoxShadow?: string
}

export interface TileButtonProps {
  /** "span" inside a link, which is then the control. */
  as?: 'span'
  icon?: IconProps
  title?: ReactNode
  onClick?: MouseEventHandler<HTMLButtonElement>
  isDisabled?: boolean
  /** The banner lies in the corner of the nearest positioned container. */
  showBanner?: boolean
  /**
   * Drawn only together with `showBanner`.
   */
  bannerText?: string
  styles?: { root?: StyleProps & HoverLook; title?: StyleProps }
}

/**
 * The icon's bottom margin comes before the owner's icon props, so an icon with `styles` of its
 * own replaces the margin instead of adding to it.
 */
export function TileButton({
  as,
  icon,
  title,
  onClick,
  isDisabled = false,
  showBanner = false,
  bannerText = '',
  styles,
}: TileButtonProps) {
  const theme = useTheme()
  return (
    <Tile as={as} testId="tile-button" disabled={isDisabled} onClick={onClick} {...styles?.root}>
      {showBanner && (
        <Banner>
          <BannerText>{bannerText}</BannerText>
        </Banner>
      )}
      {icon && <Icon styles={{ root: { mb: spacingPx(theme).sm } }} {...icon} />}
      <Title onMouseOver={titleCutParts} {...styles?.title}>
        {title}
      </Title>
    </Tile>
  )
}

/**
 * The type is set because a button without one submits the form around it. The border is there at
 * rest, so hovering changes its colour and moves nothing.
 */
const Tile = styled(ButtonElement).attrs<HoverLook>(({ theme, disabled }) => ({
  type: 'button',
  boxSizing: 'border-box',
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  justifyContent: 'center',
  width: '100%',
  height: 'inherit',
  padding: spacingPx(theme).sm,
  border: `1px solid ${theme.palette.divider}`,
  borderRadius: 2,
  backgroundColor: 'transparent',
  color: 'inherit',
  fontFamily: theme.typography.fontFamily,
  fontSize: theme.typography.pxToRem(13),
  fontWeight: theme.typography.button.fontWeight,
  letterSpacing: theme.typography.button.letterSpacing,
  lineHeight: 'inherit',
  textAlign: 'center',
  cursor: 'pointer',
  opacity: disabled ? 0.4 : 1,
  pointerEvents: disabled && 'none',
  transition: 'box-shadow 0.2s, background-color 0.2s, border-color 0.2s',
  hoverBorderColor: theme.palette.action.hoverBorder,
  hoverBoxShadow: theme.shadows[2],
}))`
  user-select: none;
  &:not([disabled]):is(:hover, :focus, :active) {
    border-color: ${({ hoverBorderColor }) => hoverBorderColor};
    box-shadow: ${({ hoverBoxShadow }) => hoverBoxShadow};
  }
`

/**
 * The two-line cut needs the `-webkit-box` display, the vertical orientation and the hidden
 * overflow together; without one of them the whole title would show.
 */
const Title = styled(Span).attrs(() => ({
  display: '-webkit-box',
  width: '100%',
  overflow: 'hidden',
  whiteSpace: 'normal',
  textOverflow: 'ellipsis',
}))`
  /* Only a word that may be wider than the tile. Without a dictionary it ends in an ellipsis. */
  hyphens: auto;
  hyphenate-limit-chars: 12 4 3;
  -webkit-box-orient: vertical;
  -webkit-line-clamp: 2;
`

/**
 * The triangle is made of borders around an empty box: 70px at the left, right and bottom and none
 * at the top, with only the right one coloured, which fills the top right corner. Content that
 * took up room would break the shape, so the text is positioned absolutely.
 */
const Banner = styled(Span)`
  position: absolute;
  top: 0;
  right: 0;
  z-index: 2;
  border: 70px solid transparent;
  border-top: none;
  border-right-color: #7d8182;
  pointer-events: none;
`

// The triangle's box has no width, so the text is centred on this point and overflows both ways.
const BannerText = styled(Span)`
  position: absolute;
  top: 13px;
  left: 25px;
  display: flex;
  justify-content: center;
  width: 100%;
  translate: 21px;
  transform: rotate(45deg);
  white-space: nowrap;
  font-size: ${({ theme }) => theme.typography.fontSizeSmall};
  color: ${({ theme }) => theme.palette.common.white};
`
