/*
 * Draws a list of SVG paths stroke by stroke, and withdraws them again when `show` is cleared. One
 * spring per path carries an opacity and a dash offset, and the trail lets each spring follow the
 * one before it. The springs go to plain animated paths or to the caller's own renderer.
 */
import { animated, type SpringValue, useTrail } from '@react-spring/web'
import { Fragment, type ReactNode } from 'react'
import { Svg } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'

export interface AnimatedPathsProps {
  show: boolean
  /** Path descriptions in a box of 84 by 84, each at most 160 long. */
  items: readonly string[]
  color: string
  width?: number
  height?: number
  /**
   * Replaces the default path. Both values are springs, so they must be bound to an animated
   * element to be seen moving.
   */
  onItemRender?: (
    item: string,
    opacity: SpringValue<number>,
    offset: SpringValue<number>,
  ) => ReactNode
  styles?: PartStyles
  testId?: string
}

/**
 * Length of the dash and of the gap after it. At offset 160 the gap covers the path, at 80 its
 * first 80 units are drawn, at 0 the dash covers it.
 */
const DASH_LENGTH = 160
const HIDDEN = { opacity: 0, offset: DASH_LENGTH }
const SHOWN = { opacity: 1, offset: 0 }

/** Strokes that draw themselves, one after another. */
export function AnimatedPaths({
  show,
  items,
  color,
  width = 32,
  height = 32,
  onItemRender,
  styles,
  testId,
}: AnimatedPathsProps) {
  // Starting from HIDDEN makes icons that mount with `show` set draw themselves too.
  const trail = useTrail(items.length, { from: HIDDEN, to: show ? SHOWN : HIDDEN })

  return (
    <Svg
      viewBox="0 0 84 84"
      aria-hidden
      testId={testId}
      position="absolute"
      width={`${width}px`}
      height={`${height}px`}
      {...styles?.root}
    >
      {trail.map(({ opacity, offset }, index) => {
        // The path text is also the React key, so the items of one list must differ.
        const item = items[index] ?? ''
        if (onItemRender)
          return <Fragment key={item}>{onItemRender(item, opacity, offset)}</Fragment>
        return (
          <animated.path
            key={item}
            d={item}
            fill="none"
            stroke={color}
            strokeWidth={4}
            strokeMiterlimit={10}
            strokeDasharray={DASH_LENGTH}
            strokeDashoffset={offset}
            opacity={opacity}
          />
        )
      })}
    </Svg>
  )
}
