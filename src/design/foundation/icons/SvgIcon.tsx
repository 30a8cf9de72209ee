import { Div, Svg } from '../styling/primitives'
import { styled } from '../styling/styled'

export const SvgIconBox = styled(Div).attrs<{ rotate?: number }>(({ size, rotate }) => {
  const side = typeof size === 'string' ? size : `${size || 32}px`
  return {
    // First, so that a caller's `width` or `height` wins over `size`.
    size: side,
    display: 'inline-block',
    lineHeight: 0,
    fontSize: '0px',
    width: side,
    height: side,
    flex: `0 0 ${side}`,
    position: 'relative',
    transform: rotation(rotate),
    transition: 'all 0.2s',
  }
})``

export const SvgIconGraphic = styled(Svg).attrs(() => ({
  width: '100%',
  maxWidth: '100%',
  maxHeight: '100%',
  fill: 'currentColor',
  stroke: 'currentColor',
  color: 'inherit',
  overflow: 'visible',
}))``

export function rotation(degrees?: number) {
  return degrees ? `rotate(${degrees}deg)` : undefined
}
