import type { MouseEvent, ReactNode } from 'react'
import { css } from 'styled-components'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon, type IconProps } from '../../foundation/icons/Icon'
import { Div, type DivProps } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'

export interface BrandLogoProps {
  showSlogan?: boolean
  shadow?: boolean
  onClick?: (event: MouseEvent) => void
  /** Replaces the built slogan. */
  renderSlogan?: () => ReactNode
  icon?: IconProps
  props?: { root?: DivProps }
}

export function BrandLogo({
  showSlogan,
  shadow = false,
  onClick,
  renderSlogan,
  icon,
  props,
}: BrandLogoProps) {
  const theme = useTheme()
  const { palette, shape, typography } = theme
  const heights = [shape.headerBottomHeight, shape.headerTopHeight]

  function handleClick(event: MouseEvent) {
    event.preventDefault()
    onClick?.(event)
  }

  return (
    <Div
      display="flex"
      alignItems="center"
      flex="none"
      height={heights}
      bg={palette.brand.light}
      color={palette.common.white}
      onClick={handleClick}
      {...(onClick && {
        as: 'button',
        'aria-label': 'Veltrona',
        p: 0,
        border: 'none',
        cursor: 'pointer',
      })}
      {...props?.root}
    >
      <Div position="relative" zIndex={0} overflow="hidden" px={shadow && spacingPx(theme).xs}>
        <BrandArea width={heights.map((height) => 2 * height)} height={heights} $shadow={shadow}>
          <Icon
            glyph={ICON.VELTRONA}
            size={80}
            viewBox="40 10 310 150"
            styles={{ root: { height: [35, 40], width: [70, 80], flex: 'none' } }}
            {...icon}
          />
        </BrandArea>
      </Div>
      {showSlogan && (
        <Slogan>
          {renderSlogan?.() ?? (
            <>
              <Div fontWeight={typography.fontWeightRegular}>Building</Div>
              <Div fontWeight={typography.fontWeightExtraBold} letterSpacing="1.75px">
                Forward
              </Div>
            </>
          )}
        </Slogan>
      )}
    </Div>
  )
}

const shadowBands = css`
  &::before,
  &::after {
    content: '';
    position: absolute;
    z-index: -1;
    top: -5px;
    bottom: -36px;
    width: 50%;
    max-width: 300px;
  }
  &::before {
    left: 8px;
    box-shadow: -5px 0 5px rgb(0 0 0 / 40%);
    transform: rotate(-7deg);
  }
  &::after {
    right: 8px;
    box-shadow: 5px 0 5px rgb(0 0 0 / 40%);
    transform: rotate(7deg);
  }
`

const BrandArea = styled(Div)<{ $shadow: boolean }>`
  position: relative;
  display: flex;
  align-items: center;
  justify-content: center;
  background: ${({ theme }) => theme.palette.brand.light};
  transition: width 0.2s;
  ${({ $shadow }) => $shadow && shadowBands}
`

const Slogan = styled(Div).attrs(({ theme }) => ({
  fontFamily: theme.typography.fontFamily,
  fontSize: theme.typography.pxToRem(12),
  letterSpacing: '1px',
  lineHeight: 1,
  textAlign: 'left',
  textTransform: 'uppercase',
  userSelect: 'none',
  ml: spacingPx(theme).xxs,
  mr: spacingPx(theme).xs,
}))``
