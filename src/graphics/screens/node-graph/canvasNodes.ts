import { type GraphNode, NOT_AVAILABLE_TEXT } from '@/unit/graphics/model/graphNode'

/** A node as the canvas holds it: `width` and `height` fix its size, and `measured` is what it has. */
export type CanvasNode = Omit<GraphNode, 'style'> & { measured?: Partial<Size>; className?: string }

type Point = GraphNode['position']
type Size = { width: number; height: number }

/** Of a label that has not been drawn yet. */
export const DEFAULT_NODE_SIZE: Size = { width: 70, height: 80 }
const PICTURE_MARGIN = 1
/** Above the other labels, and below a selected one. */
export const ALARM_Z_INDEX = 1500
/** Of a label that shows the last value of a unit that no longer answers. */
export const STALE_NODE_CLASS = 'stale-node'

/** To a viewer the picture is the ground: a click on it ends the selection. */
const GROUND = { selectable: false, focusable: false, style: { pointerEvents: 'none' } }

/** A label grows with its text, unless the user has resized it. */
export function toCanvasNode({ style, width, height, ...node }: GraphNode): CanvasNode {
  const { data } = node
  const size = data.isBackgroundImage
    ? { width: Number(data.width) || width, height: Number(data.height) || height }
    : { width: style?.width, height: style?.height }
  const isGround = data.isBackgroundImage && !data.configurable
  return { ...node, ...size, ...(isGround && GROUND), data: { ...data, isNewlyAdded: false } }
}

/** Every stored node has a size, and none has an alarm or a defrost. */
export function toStoredNode(node: CanvasNode): GraphNode {
  const { id, type, position, zIndex, draggable, connectable, data } = node
  const isResized = !data.isBackgroundImage && Boolean(node.width || node.height)
  return {
    ...{ id, type, position, zIndex, draggable, connectable, selectable: true },
    ...sizeOf(node),
    ...(isResized && { style: { width: node.width, height: node.height } }),
    data: {
      ...data,
      // The diagram canvas takes a cell without a text for a mere shape.
      label: data.isBackgroundImage ? data.label : data.label || NOT_AVAILABLE_TEXT,
      alarm: null,
      defrost: 0,
      isNewlyAdded: false,
    },
  }
}

export function sizeOf({ width, height, measured }: CanvasNode): Size {
  return {
    width: width || measured?.width || DEFAULT_NODE_SIZE.width,
    height: height || measured?.height || DEFAULT_NODE_SIZE.height,
  }
}

export function findBackground(nodes: readonly CanvasNode[]) {
  return nodes.find(({ data }) => data.isBackgroundImage)
}

/** The nearest place at which a box of this size lies on the picture. */
export function clampIntoBackground({ x, y }: Point, size: Size, background: CanvasNode): Point {
  const { position, width = 0, height = 0 } = background
  const clamp = (value: number, start: number, room: number) =>
    Math.min(Math.max(value, start + PICTURE_MARGIN), start + room - PICTURE_MARGIN)
  return {
    x: clamp(x, position.x, width - size.width),
    y: clamp(y, position.y, height - size.height),
  }
}

export function touchesBackground({ x, y }: Point, size: Size, background: CanvasNode) {
  const { position, width = 0, height = 0 } = background
  const [left, top] = [x - position.x, y - position.y]
  return left >= -size.width && left <= width && top >= -size.height && top <= height
}

/** The picture in a cell's style, which has no room for the ";base64" of a data address. */
export function pictureOf(style = ''): string | undefined {
  const start = style.indexOf('data:image/')
  const comma = style.indexOf(',', start)
  if (start < 0 || comma < 0) return undefined
  const [mediaType] = style.slice(start, comma).split(';')
  const end = style.indexOf(';', comma)
  return `${mediaType};base64${style.slice(comma, end < 0 ? undefined : end)}`
}
