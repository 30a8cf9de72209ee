// From the node graph back to the drawing of a stored view.
import { isDeepEqual } from '@/lib/equality'
import { groupBy } from '@/lib/lists'
import {
  cellIdOf,
  createGeometry,
  type DrawingCell,
  toAttributes,
  writeDrawing,
} from '../drawing/drawing'
import { formatXml } from '../drawing/formatXml'
import { givenSizeOf, nodesToGraphCells, toSizeAttributes } from '../drawing/nodeGraphModel'
import { type GraphNode, parseNodeList } from '../model/graphNode'
import type { Rule } from '../model/Rules'
import { type NodeDrawing, originsIn, ownPlaceOf, readNodeCells } from './nodeCells'

/** In canvas units. Adding up the places of a group may miss the last digit. */
const SAME_PLACE = 0.01
const EMPTY_BOX_STYLE = 'fillColor=none;strokeColor=none;'

/** Nothing for a drawing that the node graph shows whole. */
export function readPartlyShown(drawing: string, rules: readonly Rule[]): NodeDrawing | undefined {
  const model = parseNodeList(drawing) ? undefined : readNodeCells(drawing, rules)
  return model && model.hidden.length > 0 ? model : undefined
}

/**
 * The stored drawing with the nodes as they are now. A list of nodes has no room for what the node graph
 * cannot show, so a drawing with such parts stays a graph model, and only what the user has changed is
 * written anew.
 */
export function storeNodes(
  drawing: string,
  rules: readonly Rule[],
  nodes: readonly GraphNode[],
): string {
  const model = readPartlyShown(drawing, rules)
  if (model) return formatXml(writeDrawing({ ...model, cells: updateCells(model, nodes) }))
  return nodes.length > 0 ? JSON.stringify(nodes) : ''
}

function updateCells({ cells, layers, shown, hidden }: NodeDrawing, nodes: readonly GraphNode[]) {
  const nodeById = new Map(nodes.map((node) => [node.id, node]))
  const originOf = originsIn(cells, new Map(nodes.map(({ id, position }) => [id, position])))
  const idOf = new Map(shown.map(({ cell, id }) => [cell, id]))
  const staying = shown.flatMap(({ cell, id }) => (nodeById.has(id) ? cell : []))
  const neededIds = idsNeededBy([...hidden, ...staying], cells)

  const updated = cells.flatMap((cell) => {
    const id = idOf.get(cell)
    if (!id) return cell
    const node = nodeById.get(id)
    if (node) return updateCell(cell, node, originOf(cell))
    return neededIds.has(id) ? toEmptyBox(cell, id) : []
  })

  const formerIds = new Set(idOf.values())
  const added = groupBy(
    nodes.filter(({ id }) => !formerIds.has(id)),
    ({ data }) => data.isBackgroundImage,
  )
  const [ground, above = ground] = layers
  // A picture goes behind all that lies in its layer.
  const start = ground ? updated.indexOf(ground) + 1 : 0
  return updated
    .toSpliced(start, 0, ...toNewCells(added.get(true), ground))
    .concat(toNewCells(added.get(false), above))
}

/** Of all that these cells lie in or end at, however deep. */
function idsNeededBy(kept: readonly DrawingCell[], cells: readonly DrawingCell[]) {
  const byId = new Map(cells.map((cell) => [cellIdOf(cell), cell]))
  const neededIds = new Set<string>()
  function addFor({ attributes: { parent, source, target } }: DrawingCell) {
    for (const id of [parent, source, target]) {
      const cell = byId.get(id)
      if (!id || !cell || neededIds.has(id)) continue
      neededIds.add(id)
      addFor(cell)
    }
  }
  kept.forEach(addFor)
  return neededIds
}

function toNewCells(nodes: readonly GraphNode[] = [], layer: DrawingCell | undefined) {
  const parent = layer && cellIdOf(layer)
  // One by one: together they would get the look of one.
  return nodes.flatMap((node) =>
    nodesToGraphCells([node]).map((cell) => ({
      ...cell,
      attributes: toAttributes({ ...cell.attributes, parent }),
    })),
  )
}

function updateCell(cell: DrawingCell, node: GraphNode, origin = { x: 0, y: 0 }): DrawingCell {
  const { attributes, geometry } = cell
  const { position, style: size, data } = node
  const former = ownPlaceOf(cell)
  const place = { x: position.x - origin.x, y: position.y - origin.y }
  const isMoved = Math.hypot(place.x - former.x, place.y - former.y) > SAME_PLACE
  const hasNewPicture = Boolean(data.base64Image) && data.base64Image !== attributes.style
  if (!isMoved && !hasNewPicture && isDeepEqual(size, givenSizeOf(cell))) return cell

  const { width = 0, height = 0 } = size ?? (hasNewPicture ? node : geometry?.attributes) ?? node
  const style = data.base64Image ?? attributes.style
  return {
    ...cell,
    attributes: toAttributes({ ...attributes, style, ...toSizeAttributes(size) }),
    geometry: createGeometry({ ...place, width, height }),
  }
}

/** Keeps the place of what lies in a deleted label, or of a line that ends at it. */
function toEmptyBox({ attributes: { parent }, geometry }: DrawingCell, id: string): DrawingCell {
  return { attributes: toAttributes({ id, style: EMPTY_BOX_STYLE, parent, vertex: 1 }), geometry }
}
