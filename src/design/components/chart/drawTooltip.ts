/*
 * Builds the tooltip's element: a title taken from the first point, then one row for each point
 * with a round colour marker, its name and its value. Without points the result is an empty string
 * instead of an element.
 */
import { EMPTY_VALUE } from '@/lib/text'
import type { ChartPoint, TooltipSettings } from './chartConfiguration'

/** Built from elements, never from markup: the names come from the units. */
export function drawTooltip(
  points: ChartPoint[],
  { title = ({ x }) => String(x), formatter = describePoint }: TooltipSettings = {},
  colorOf: (groupName: string) => string | undefined,
) {
  const rows = points.map((point) => {
    const { name, value } = formatter(point)
    const marker = box('flex: none; width: 8px; height: 8px; border-radius: 50%')
    marker.style.background = colorOf(point.groupName) ?? ''
    return box(
      'display: flex; align-items: center; gap: 8px',
      marker,
      box('flex: 1', name),
      box('margin-left: 16px; font-weight: 600', String(value)),
    )
  })
  return points[0] ? box('font-size: 12px', title(points[0]), ...rows) : ''
}

function describePoint({ groupName, y }: ChartPoint) {
  return { name: groupName, value: Number.isFinite(y) ? String(y) : EMPTY_VALUE }
}

/**
 * Strings passed to `append` become text nodes, so a name with angle brackets is shown as written.
 */
function box(style: string, ...content: (Node | string)[]) {
  const element = document.createElement('div')
  element.style.cssText = style
  element.append(...content)
  return element
}
