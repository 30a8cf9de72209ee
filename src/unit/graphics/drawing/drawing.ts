import { childrenOf, type DrawingElement, readElement, writeElement } from './elements'
import { decodeGraphXml, isEncodedGraphXml, MODEL_TAG } from './encoding'
import { BACKGROUND_IMAGE_MARKER } from './styles'

/** A graph model. Every value stays the text that it was, so that writing it back loses nothing. */
export interface Drawing {
  attributes?: Record<string, string>
  /** Flat, a parent before its children: the nesting is in each cell's `parent`. */
  cells: DrawingCell[]
}

export interface DrawingCell {
  attributes: Record<string, string>
  geometry?: DrawingElement
  /** Further children, which only other editors write. */
  others?: DrawingElement[]
  /** Other editors wrap a cell that has data of its own; the wrapper then has its id and label. */
  wrapper?: DrawingElement
}

const CELL_TAG = 'mxCell'
const GEOMETRY_TAG = 'mxGeometry'

/** Takes a plain, file-wrapped or compressed model, and the empty text. Fails for anything else. */
export function readDrawing(text: string): Drawing {
  const isEncoded = isEncodedGraphXml(text)
  const plain = decodeGraphXml(text, isEncoded, isEncoded, isEncoded)
  if (!plain) return { cells: [] }

  const model = readElement(plain)
  if (model.tag !== MODEL_TAG) throw new Error('The drawing is no graph model')
  const [root] = childrenOf(model, 'root')
  return { attributes: model.attributes, cells: childrenOf(root).flatMap(readCell) }
}

/** On one line; `formatXml` makes it readable. */
export function writeDrawing({ attributes = {}, cells }: Drawing): string {
  const root = { tag: 'root', attributes: {}, children: cells.map(toElement) }
  return writeElement({ tag: MODEL_TAG, attributes, children: [root] })
}

export function cellIdOf({ attributes, wrapper }: DrawingCell): string | undefined {
  return wrapper?.attributes.id ?? attributes.id
}

export function cellValueOf({ attributes, wrapper }: DrawingCell): string | undefined {
  return wrapper?.attributes.label ?? attributes.value
}

export function findBackgroundCell({ cells }: Drawing): DrawingCell | undefined {
  return cells.find((cell) => cell.attributes.style?.includes(BACKGROUND_IMAGE_MARKER))
}

/** The attributes are written in the order of `bounds`. */
export function createGeometry(
  bounds: Record<'x' | 'y' | 'width' | 'height', number | string>,
): DrawingElement {
  return {
    tag: GEOMETRY_TAG,
    attributes: toAttributes({ ...bounds, as: 'geometry' }),
    children: [],
  }
}

/** Every field as a text; one without a value gives no attribute. */
export function toAttributes(fields: object): Record<string, string> {
  return Object.fromEntries(
    Object.entries(fields).flatMap(([name, value]) => (value == null ? [] : [[name, `${value}`]])),
  )
}

function readCell(element: DrawingElement): DrawingCell[] {
  const [cell] = element.tag === CELL_TAG ? [element] : childrenOf(element, CELL_TAG)
  if (!cell) return []

  const [geometry] = childrenOf(cell, GEOMETRY_TAG)
  const others = childrenOf(cell).filter((child) => child !== geometry)
  const siblings = element.children.filter((child) => child !== cell)
  return [
    {
      attributes: cell.attributes,
      ...(geometry && { geometry }),
      ...(others.length > 0 && { others }),
      ...(cell !== element && { wrapper: { ...element, children: siblings } }),
    },
  ]
}

function toElement({ attributes, geometry, others = [], wrapper }: DrawingCell): DrawingElement {
  const cell = { tag: CELL_TAG, attributes, children: geometry ? [geometry, ...others] : others }
  return wrapper ? { ...wrapper, children: [...wrapper.children, cell] } : cell
}
