// What of a graph model the node graph shows, and where it lies there.
import { cellIdOf, type Drawing, type DrawingCell, readDrawing } from '../drawing/drawing'
import { POINT_LABEL_START, SVG_IMAGE_STYLE_PREFIX } from '../drawing/styles'
import { EDGE_STYLE_MARKER, type GraphNode, IMAGE_STYLE_MARKER } from '../model/graphNode'
import type { Rule } from '../model/Rules'
import { getRuleShapeId } from '../points/pointRules'

type Point = GraphNode['position']

interface NodeCell {
  id: string
  cell: DrawingCell
  position: Point
}

/** Every cell but the root is in one of the three lists. */
export interface NodeDrawing extends Drawing {
  layers: DrawingCell[]
  /** The labels and the pictures. */
  shown: NodeCell[]
  /** Lines, shapes, groups and plain texts. */
  hidden: DrawingCell[]
}

/** Fails for a drawing that cannot be read. */
export function readNodeCells(drawing: string, rules: readonly Rule[]): NodeDrawing {
  const { attributes, cells: all } = readDrawing(drawing)
  const cells = withoutIcons(all)
  const originOf = originsIn(cells)
  const labelIds = new Set(rules.map(getRuleShapeId))
  const root = cells.find((cell) => !cell.attributes.parent)
  const rootId = root && cellIdOf(root)

  const sorted: NodeDrawing = { attributes, cells, layers: [], shown: [], hidden: [] }
  for (const [index, cell] of cells.entries()) {
    if (cell === root) continue
    const { style = '', parent } = cell.attributes
    const id = cellIdOf(cell) || `cell-${index}`
    // A label whose point is not known has no rule.
    const isLabel = labelIds.has(id) || style.startsWith(POINT_LABEL_START)
    const isNode = !isLine(cell) && (isLabel || style.includes(IMAGE_STYLE_MARKER))
    const origin = isNode && originOf(cell)
    if (origin) sorted.shown.push({ id, cell, position: add(origin, ownPlaceOf(cell)) })
    else if (parent === rootId && !isVertex(cell) && !isLine(cell)) sorted.layers.push(cell)
    else sorted.hidden.push(cell)
  }
  return sorted
}

/**
 * Gives the point from which a cell is placed: the corner of the drawing, or of the cell's group. Nothing
 * for a cell on a line, whose course only the diagram canvas knows. `moved` has new places by cell id.
 */
export function originsIn(cells: readonly DrawingCell[], moved?: ReadonlyMap<string, Point>) {
  const byId = new Map(cells.map((cell) => [cellIdOf(cell), cell]))

  return function originOf({ attributes: { parent = '' } }: DrawingCell): Point | undefined {
    const group = byId.get(parent)
    if (!group) return { x: 0, y: 0 }
    if (isLine(group)) return undefined
    const origin = originOf(group)
    return moved?.get(parent) ?? (origin && add(origin, ownPlaceOf(group)))
  }
}

export function ownPlaceOf({ geometry }: DrawingCell): Point {
  const { x, y } = geometry?.attributes ?? {}
  return { x: Number(x) || 0, y: Number(y) || 0 }
}

/** Icons show a moment's state. Earlier programs stored them, each in its label and left of it. */
function withoutIcons(cells: readonly DrawingCell[]): DrawingCell[] {
  const vertexIds = new Set(cells.filter(isVertex).map(cellIdOf))
  const isIcon = (cell: DrawingCell) =>
    cell.attributes.style?.startsWith(SVG_IMAGE_STYLE_PREFIX) &&
    vertexIds.has(cell.attributes.parent) &&
    ownPlaceOf(cell).x < 0
  return cells.filter((cell) => !isIcon(cell))
}

function add(a: Point, b: Point): Point {
  return { x: a.x + b.x, y: a.y + b.y }
}

function isVertex({ attributes }: DrawingCell) {
  return attributes.vertex === '1'
}

function isLine({ attributes: { edge, style } }: DrawingCell) {
  return edge === '1' || Boolean(style?.includes(EDGE_STYLE_MARKER))
}
