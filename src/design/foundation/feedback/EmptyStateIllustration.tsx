/*
 * Draws one of a few built-in pictures as an inline SVG. A picture is three path strings, painted
 * in layers: the blurred outline, the white body above it, then the shaded faces and the lines.
 * The order matters, since the body would cover whatever is painted before it.
 */
import { type AriaRole, useId } from 'react'
import { SvgIconBox, SvgIconGraphic } from '../icons/SvgIcon'
import type { PartStyles } from '../styling/styleProps'

export interface EmptyStateIllustrationProps {
  glyph: keyof typeof PICTURES
  size?: number
  rotate?: number
  role?: AriaRole
  /**
   * The paths are drawn for the default of 256 by 256; another value crops or scales them.
   */
  viewBox?: string
  styles?: PartStyles
}

/** `outline` is the white body that casts the blur, `shade` its faint faces, `marks` its lines. */
const PICTURES = {
  'no-places': {
    outline: 'M48 84l53-20 54 20 53-20v108l-53 20-54-20-53 20z',
    shade: `M101 64l54 20v108l-54-20z${[
      star(28, 58),
      star(76, 34),
      star(168, 40),
      star(232, 108),
      star(196, 214),
      star(92, 216),
    ].join('')}`,
    marks: 'M68 158c14-44 38-38 56-24s38 14 52-12M178 96l12 12m0-12-12 12',
  },
  'no-content': {
    outline: 'M76 96h104l46 30-26 14v72H56v-72l-26-14z',
    shade: 'M76 96h104l20 40H56zM114 170a14 14 0 1 0 28 0 14 14 0 1 0-28 0',
    marks: 'M128 42v26M88 54l12 18M168 54l-12 18',
  },
  wait: {
    outline: 'M104 56a86 86 0 1 0 48 0l-6 22h-36z',
    shade: 'M118 38a10 10 0 1 0 20 0 10 10 0 1 0-20 0',
    marks: 'M128 94v45H92M98 80a66 66 0 1 0 60 0',
  },
  'no-power': {
    outline: 'M50 196a96 96 0 1 1 156 0z',
    shade: 'M114 156a14 14 0 1 0 28 0 14 14 0 1 0-28 0',
    marks: 'M128 136V92M62 172a73 73 0 0 1-1-62M71 94a73 73 0 0 1 114 0M195 110a73 73 0 0 1-1 62',
  },
  'no-graph': {
    outline: 'M40 40h176v176H40z',
    shade: 'M133 156a7 7 0 1 0 14 0 7 7 0 1 0-14 0',
    marks: 'M64 62v130h130M118 98a22 22 0 1 1 32 20c-7 4-10 8-10 16',
  },
}

export function EmptyStateIllustration({
  glyph,
  size = 128,
  rotate,
  role,
  viewBox = '0 0 256 256',
  styles,
}: EmptyStateIllustrationProps) {
  // The filter is found by its id in the whole document, so several illustrations on a page need
  // different ones.
  const blurId = useId()
  // An unknown glyph leaves the graphic empty instead of failing.
  const picture = glyph in PICTURES && PICTURES[glyph]
  // The filter's area reaches 20% beyond the outline on every side; a tighter one would cut off
  // the blur.
  return (
    <SvgIconBox testId="icon" {...{ size, rotate, role }} {...styles?.root}>
      <SvgIconGraphic id={glyph} viewBox={viewBox} aria-hidden>
        {picture && (
          <>
            <filter id={blurId} x="-20%" y="-20%" width="140%" height="140%">
              <feGaussianBlur stdDeviation={6} />
            </filter>
            <path d={picture.outline} strokeWidth={8} opacity={0.3} filter={`url(#${blurId})`} />
            <path d={picture.outline} stroke="none" fill="#fff" opacity={0.9} />
            <path d={picture.shade} stroke="none" opacity={0.4} />
            <path
              d={picture.marks}
              fill="none"
              strokeWidth={7}
              strokeLinecap="round"
              strokeLinejoin="round"
              opacity={0.6}
            />
          </>
        )}
      </SvgIconGraphic>
    </SvgIconBox>
  )
}

/**
 * A four-pointed star around x and y, its points 10 units from the centre. star(28, 58) starts at
 * 28 48 and curves through 38 58, 28 68 and 18 58 back to the start.
 */
function star(x: number, y: number) {
  return `M${x} ${y - 10}q1 9 10 10-9 1-10 10-1-9-10-10 9-1 10-10z`
}
