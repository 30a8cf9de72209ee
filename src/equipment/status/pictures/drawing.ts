import type { ReactNode } from 'react'
import type { Medium } from './media'

/** All diagrams share one width, so that a symbol has the same size in each. */
export const DIAGRAM_WIDTH = 640

/** A piping or duct diagram without its sensors, which come with their labels. */
export interface Diagram {
  height: number
  /** For its legend. */
  media: readonly Medium[]
  drawing: ReactNode
}

export type Point = readonly [x: number, y: number]

export type Direction = keyof typeof DEGREES

const DEGREES = { right: 0, down: 90, left: 180, up: 270 }

export interface Placed {
  /** Its centre. */
  at: Point
  to?: Direction
}

/** Symbols are drawn around the origin, facing right. This moves and turns one. */
export function place({ at: [x, y], to = 'right' }: Placed): string {
  return `translate(${x} ${y}) rotate(${DEGREES[to]})`
}

/** `count` positions, `step` apart and centred on 0. */
export function spread(count: number, step: number): number[] {
  return Array.from({ length: count }, (_, index) => (index - (count - 1) / 2) * step)
}

/** One of five around a hub at the origin. */
export const FAN_BLADE = 'M-3-5C-11-11-13-20-8-26 0-29 8-28 13-23 6-19 3-13 4-5Z'
