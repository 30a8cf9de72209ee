/*
 * Draws what lies behind the cells: a grid as the CSS background of an element, and a picture as a
 * cell of the drawing. That cell is known by its style alone, so finding it scans the cells each
 * time, and replacing a picture changes the same cell instead of adding a second.
 */
import { Geometry } from '@maxgraph/core'
import { BACKGROUND_IMAGE_STYLE_PREFIX } from '@/unit/graphics/drawing/styles'
import { isBackgroundCandidate, toCellStyle } from './cellStyles'
import type { DiagramGraph } from './DiagramGraph'
import { svgAddress } from './svgPictures'

const CANVAS_GRID_IMAGE = svgAddress(
  40,
  40,
  '<g fill="none" stroke="#d0d0d0"><path d="M0 .5h40M.5 0v40"/>' +
    '<path d="M0 10.5h40M0 20.5h40M0 30.5h40M10.5 0v40M20.5 0v40M30.5 0v40" opacity=".2"/></g>',
)

export function showGrid({ style }: HTMLElement, isOn: boolean) {
  style.backgroundImage = isOn ? `url("${CANVAS_GRID_IMAGE}")` : 'none'
  style.backgroundPosition = '-1px -1px'
}

export function findBackground(graph: DiagramGraph) {
  return graph.allCells.find(isBackgroundCandidate)
}

export function showBackground(
  graph: DiagramGraph,
  image: string,
  size: [width: number, height: number],
  keepsGeometry: boolean,
) {
  // One batch, so that a new cell, its style and its size are undone in a single step.
  graph.batchUpdate(() => {
    const cell = findBackground(graph) ?? graph.insertVertex({ size })
    cell.setConnectable(false)
    graph.model.setStyle(cell, toCellStyle(BACKGROUND_IMAGE_STYLE_PREFIX + image))
    // With `keepsGeometry`, a cell that was just inserted still has the size given to
    // `insertVertex`; an existing one keeps its place.
    if (!keepsGeometry) graph.model.setGeometry(cell, new Geometry(0, 0, ...size))
  })
}
