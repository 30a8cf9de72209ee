import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import { alpha } from '../theme/colors'

const WIDTH = 30

/** An arrow of a `ScrollMenu` without a glyph: the strip fades out where more items follow. */
export function ShadowAsArrow({ left = false }: { left?: boolean }) {
  return <Glow $left={left} />
}

const Glow = styled(Div)<{ $left: boolean }>`
  position: relative;
  flex: none;
  width: ${WIDTH}px;
  height: 100%;
  min-height: ${({ theme }) => theme.shape.headerBottomHeight}px;
  margin: ${({ $left }) => ($left ? `0 -${WIDTH}px 0 0` : `0 0 0 -${WIDTH}px`)};

  &::before {
    content: '';
    position: absolute;
    top: -50%;
    left: ${({ $left }) => ($left ? -1.3 * WIDTH : 0)}px;
    width: 200%;
    height: 200%;
    border-radius: 50%;
    color: ${({ theme }) => alpha(theme.palette.common.white, 0.9)};
    background: currentColor;
    box-shadow: 0 0 20px 1px;
    pointer-events: none;
  }

  /* At its end of the strip the glow would only veil the outer item and take its clicks. */
  [data-disabled='true'] > & {
    visibility: hidden;
  }
`
