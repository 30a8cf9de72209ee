/*
 * Turns a parsed drawing into the library's cell tree and writes such a tree back, so that
 * whatever was not edited comes out as it was read. Each loaded cell carries its source record,
 * and each loaded geometry is tied to its source element. Writing starts from these and lays the
 * cell's present state over them. Cells are all made before they are linked, because a parent or
 * an end of a line may come later in the drawing.
 */
import { Cell, Geometry, Point, Rectangle } from '@maxgraph/core'
import {
  cellIdOf,
  cellValueOf,
  type Drawing,
  type DrawingCell,
  toAttributes,
  writeDrawing,
} from '@/unit/graphics/drawing/drawing'
import { childrenOf, type DrawingElement } from '@/unit/graphics/drawing/elements'
import { isIconCell, styleTextOf, toCellStyle } from './cellStyles'

// The library's own reader and writer lose data: the padding of a picture, the zeros of "007".

/** Keeps what the library has no field for. Its copies get a copy of that too. */
class LoadedCell extends Cell {
  /**
   * Unset for a cell that was made on the canvas; such a cell is written from its present state
   * alone.
   */
  record?: DrawingCell
}

/** A geometry is replaced, never changed, so one that is still here is written as it was read. */
const loadedGeometries = new WeakMap<Geometry, DrawingElement>()

const NAMED_POINTS = ['sourcePoint', 'targetPoint', 'offset'] as const

/** Gives the root, which has at least one layer. */
export function toCellTree({ cells: records }: Drawing): Cell {
  const cells = records.map(toCell)
  // Reversed, because a later entry of a Map replaces an earlier one: where two cells share an id,
  // the first in the drawing is the one that others refer to.
  const byId = new Map(cells.toReversed().map((cell) => [cell.id, cell]))
  const named = (cell: LoadedCell, attribute: string) => {
    const id = cell.record?.attributes[attribute]
    return id === undefined ? undefined : byId.get(id)
  }
  const isContainer = (cell: Cell) => !cell.vertex && !cell.edge
  // The root is the first cell that is neither vertex nor edge and whose parent is missing or
  // unknown. If there is none, an empty one with the id "0" is made.
  const root =
    cells.find((cell) => isContainer(cell) && !named(cell, 'parent')) ??
    toCell({ attributes: { id: '0' } })

  const strays: Cell[] = []
  for (const cell of cells.filter((cell) => cell !== root)) {
    const parent = named(cell, 'parent')
    // `isAncestor` also holds for the cell itself. A cell that names itself or one of its own
    // descendants as parent would close a loop, so it becomes a stray.
    if (parent && !cell.isAncestor(parent)) parent.insert(cell)
    else strays.push(cell)
    // Ends are tied whether or not the cell found its parent. An id that matches no cell leaves
    // that end loose.
    named(cell, 'source')?.insertEdge(cell, true)
    named(cell, 'target')?.insertEdge(cell, false)
  }
  // A cell whose parent is missing is still shown, or the next save would drop it.
  const firstLayer = root.children[0] ?? root.insert(toCell({ attributes: { id: '1' } }))
  for (const cell of strays) firstLayer?.insert(cell)
  return root
}

/** Without the icons: they show a moment's state, and other readers would take one for the background. */
export function writeCellTree(root: Cell, attributes?: Drawing['attributes']): string {
  // Parents come before their children here, and the root is included.
  const cells = root.getDescendants().filter((cell) => !isIconCell(cell))
  return writeDrawing({ attributes, cells: cells.map(toRecord) })
}

export function attributesOf(cell: Cell): Record<string, string | undefined> {
  // Where both have the same attribute, the wrapper's value wins.
  return { ...recordOf(cell)?.attributes, ...wrapperAttributesOf(cell) }
}

export function wrapperAttributesOf(cell: Cell): Record<string, string> {
  return recordOf(cell)?.wrapper?.attributes ?? {}
}

function recordOf(cell: Cell) {
  return cell instanceof LoadedCell ? cell.record : undefined
}

function toCell(record: DrawingCell): LoadedCell {
  const { style, vertex, edge, visible, collapsed, connectable } = record.attributes
  const geometry = record.geometry && toGeometry(record.geometry)
  // The fields are set directly, as there is no model yet that would have to hear of a change.
  return Object.assign(new LoadedCell(cellValueOf(record), geometry, toCellStyle(style)), {
    record,
    id: cellIdOf(record) ?? null,
    vertex: vertex === '1',
    edge: edge === '1',
    visible: visible !== '0',
    collapsed: collapsed === '1',
    connectable: connectable !== '0' && !/(^|;)connectable=0/.test(style ?? ''),
  })
}

function toRecord(cell: Cell): DrawingCell {
  const { attributes, wrapper, others } = recordOf(cell) ?? {}
  const { id, value } = cell
  // Loaded attributes come first and the present state after them, so edits win and unfamiliar
  // attributes survive.
  return {
    attributes: toAttributes({
      ...attributes,
      ...(!wrapper && { id, value }),
      style: styleTextOf(cell) || (attributes?.style === '' ? '' : null),
      parent: cell.parent?.id,
      source: cell.source?.id,
      target: cell.target?.id,
      ...(cell.vertex && { vertex: 1 }),
      ...(cell.edge && { edge: 1 }),
      ...((!cell.visible || attributes?.visible) && { visible: Number(cell.visible) }),
      ...((cell.collapsed || attributes?.collapsed) && { collapsed: Number(cell.collapsed) }),
    }),
    geometry: cell.geometry ? toElement(cell.geometry) : undefined,
    others,
    wrapper: wrapper && {
      ...wrapper,
      attributes: toAttributes({ ...wrapper.attributes, id, label: value }),
    },
  }
}

function toGeometry(element: DrawingElement): Geometry {
  const geometry = new Geometry(...numbersOf(element))
  geometry.relative = element.attributes.relative === '1'
  const toPoint = (point: DrawingElement) => {
    const [x, y] = numbersOf(point)
    return new Point(x, y)
  }
  for (const child of childrenOf(element)) {
    const role = child.attributes.as
    // The role is compared with a fixed list, so a name from the drawing cannot set some other
    // field of the geometry.
    const pointName = NAMED_POINTS.find((name) => name === role)
    if (pointName) geometry[pointName] = toPoint(child)
    if (role === 'points') geometry.points = childrenOf(child).map(toPoint)
    if (role === 'alternateBounds') geometry.alternateBounds = new Rectangle(...numbersOf(child))
  }
  loadedGeometries.set(geometry, element)
  return geometry
}

function numbersOf({ attributes }: DrawingElement) {
  // A missing or unreadable number counts as 0; "20.50" is read as 20.5.
  const read = (name: string) => Number.parseFloat(attributes[name] ?? '') || 0
  return [read('x'), read('y'), read('width'), read('height')] as const
}

function toElement(geometry: Geometry): DrawingElement {
  const loaded = loadedGeometries.get(geometry)
  // Gives back the very element that was read, with its number spelling and any children that are
  // not understood here.
  if (loaded) return loaded

  const { points, alternateBounds, relative } = geometry
  const point = ({ x, y }: Point, as?: string) => element('mxPoint', { x, y, as })
  const bounds = ({ x, y, width, height }: Rectangle) => ({ x, y, width, height })
  const wayPoints = points?.map((one) => point(one)) ?? []
  const children = [
    ...NAMED_POINTS.map((name) => geometry[name] && point(geometry[name], name)),
    wayPoints.length > 0 && element('Array', { as: 'points' }, wayPoints),
    alternateBounds &&
      element('mxRectangle', { ...bounds(alternateBounds), as: 'alternateBounds' }),
  ].flatMap((child) => child || [])
  const fields = { ...bounds(geometry), relative: relative ? 1 : null, as: 'geometry' }
  return element('mxGeometry', fields, children)
}

function element(tag: string, fields: object, children: DrawingElement[] = []): DrawingElement {
  return { tag, attributes: toAttributes(fields), children }
}
