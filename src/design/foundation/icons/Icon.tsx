import type { AriaRole, ComponentProps, CSSProperties, ReactNode } from 'react'
import { Div, type DivProps, Span } from '../styling/primitives'
import { styled } from '../styling/styled'
import { useGlyphComponent } from './glyphSet'
import { rotation, SvgIconBox, SvgIconGraphic } from './SvgIcon'
import './symbols.css'

export interface IconProps {
  /** A value of `ICON`; any other text draws an empty box. */
  glyph?: string
  /** A ligature name of the symbol font; wins over `glyph`. */
  symbol?: string
  size?: number
  rotate?: number
  color?: string
  weight?: string
  viewBox?: string
  title?: string
  role?: AriaRole
  /** Leaves room for a caption under the glyph. */
  isIconLabel?: boolean
  styles?: {
    root?: DivProps
    svg?: ComponentProps<typeof SvgIconGraphic>
    symbol?: { root?: CSSProperties; span?: CSSProperties }
  }
  onRender?: () => ReactNode
}

export function Icon(props: IconProps) {
  const Artwork = useGlyphComponent(props.glyph)
  if (props.onRender) return props.onRender()
  if (props.symbol) return <SymbolIcon {...props} />
  if (props.glyph === undefined) return null

  const { glyph, size = 24, rotate, color, role, title, viewBox, isIconLabel, styles } = props
  return (
    <SvgIconBox testId="icon" {...{ size, rotate, role, color }} {...styles?.root}>
      <SvgIconGraphic
        id={title ?? glyph}
        viewBox={viewBox ?? '0 0 84 84'}
        xmlSpace="preserve"
        aria-labelledby={title && 'title'}
        aria-hidden={title ? undefined : true}
        mb={isIconLabel && '10px'}
        {...styles?.svg}
      >
        {title && <title>{glyph}</title>}
        {Artwork && <Artwork />}
      </SvgIconGraphic>
    </SvgIconBox>
  )
}

function SymbolIcon({ symbol, size = 20, rotate, color, role, weight = '300', styles }: IconProps) {
  return (
    <Div
      testId={symbol}
      role={role}
      display="flex"
      alignItems="center"
      justifyContent="center"
      position="relative"
      size={size}
      transform={rotation(rotate)}
      style={styles?.symbol?.root}
    >
      <Ligature
        aria-hidden
        fontFamily={`pelo-symbols-${weight}`}
        fontSize={`${size}px`}
        color={color}
        $axes={`'FILL' 0, 'wght' ${weight}, 'GRAD' 0, 'opsz' ${size}`}
        style={styles?.symbol?.span}
      >
        {symbol}
      </Ligature>
    </Div>
  )
}

const Ligature = styled(Span)<{ $axes: string }>`
  display: inline-block;
  font-weight: normal;
  font-style: normal;
  font-variation-settings: ${({ $axes }) => $axes};
  font-feature-settings: 'liga';
  line-height: 1;
  letter-spacing: normal;
  text-transform: none;
  white-space: nowrap;
  direction: ltr;
  user-select: none;
`
