import type { StyleProps } from '../../foundation/styling/styleProps'
import type { VerticalPlace } from './calendarTypes'
import type { Point } from './slotSelector'

/** Pixels. Within `LIMIT` of an edge a tooltip turns to the other side of the pointer. */
export enum TooltipOffset {
  LIMIT = 200,
  LARGE = 175,
  MEDIUM = 125,
  SMALL = 25,
}

/** The place of a tooltip from its block's top left corner; `room` is where the calendar ends. */
export function tooltipPlace(
  pointer: Point,
  block: { top: number; left: number; right: number },
  room: { right: number; bottom: number },
) {
  const { LIMIT, LARGE, MEDIUM, SMALL } = TooltipOffset
  return {
    left: pointer.x - block.left + (room.right - block.right < LIMIT ? -LARGE : SMALL),
    top: pointer.y - block.top + (room.bottom - pointer.y < LIMIT ? -MEDIUM : SMALL),
  }
}

/** The inline style of a block, less what lies before the column's midnight. */
export function blockStyle({ top, height }: VerticalPlace, styles?: StyleProps) {
  const cut = Math.max(-top, 0)
  return unlessStyled({ top: `${top + cut}%`, height: `${Math.max(height - cut, 0)}%` }, styles)
}

/** An inline style would win over the owner's styles, so it leaves out what they set. */
export function unlessStyled(
  place: Record<string, string | number>,
  styles: Record<string, unknown> = {},
) {
  return Object.fromEntries(Object.entries(place).filter(([name]) => styles[name] === undefined))
}
