import { createUuid } from '@/lib/uuid'
import { BACKGROUND_IMAGE_STYLE_PREFIX } from '../drawing/styles'

export const CUSTOM_NODE_TYPE = 'custom'
export const DEFAULT_NODE_FONT_SIZE = '12'
export const DEFAULT_NODE_BACKGROUND_COLOR = '#ffffff'
export const DEFAULT_NODE_FONT_COLOR = '#000000'
export const FONT_SIZE_OPTIONS = ['8', '10', '12', '14', '16', '20', '24', '32', '48', '60']
export const NOT_AVAILABLE_TEXT = 'N/A'
export const EDITOR_GRID_GAP = 40
/** In the style of a cell that is a line, which the node graph cannot show. */
export const EDGE_STYLE_MARKER = 'edgeStyle'
/** In the style of the cell that becomes the background node. */
export const IMAGE_STYLE_MARKER = 'shape=image'
export const NODE_CELL_STYLE =
  'rounded=1;whiteSpace=wrap;html=1;opacity=70;strokeColor=#000;strokeWidth=1'

/** The live facts that a node shows. */
export type PointMetadata = {
  address: string
  /** The point's active alarm, or whatever says that it has one. */
  alarm: unknown
  assetName: string
  defrost: number
  host: string
  name: string
  nodetype: string
  value: string
  valueWithUnits: string
}

// Not an interface: the node-graph canvas takes only data that passes for a plain record.
export type GraphNodeData = Partial<PointMetadata> & {
  label: string
  backgroundColor: string
  color: string
  fontSize: string
  /** The cell's size, as the drawing writes it. */
  width?: string
  height?: string
  isBackgroundImage: boolean
  isNewlyAdded: boolean
  /** Whether the node may be edited. */
  configurable: boolean
  /** Of the background only: a cell's whole style, which holds the picture. */
  base64Image?: string
}

/** A node of the node-graph canvas, and an entry of a drawing that is stored as a node list. */
export interface GraphNode {
  id: string
  type: typeof CUSTOM_NODE_TYPE
  position: { x: number; y: number }
  positionAbsolute?: { x: number; y: number }
  /** The size at which it is drawn. */
  width?: number
  height?: number
  /** Present once the user has resized the node. */
  style?: { width?: number; height?: number }
  zIndex: number
  draggable: boolean
  selectable: boolean
  connectable: boolean
  selected?: boolean
  data: GraphNodeData
}

export function createEmptyPointMetadata(): PointMetadata {
  return {
    address: '',
    alarm: null,
    assetName: '',
    defrost: 0,
    host: '',
    name: '',
    nodetype: '',
    value: '',
    valueWithUnits: '',
  }
}

/** Nothing for a drawing that is no JSON, and so a graph model. JSON that is no list has no nodes. */
export function parseNodeList(drawing: string): GraphNode[] | undefined {
  try {
    const nodes: unknown = JSON.parse(drawing)
    return Array.isArray(nodes) ? nodes : []
  } catch {
    return undefined
  }
}

/** `image` is a short data address (`toShortDataUrl`). */
export function createBackgroundNode(image: string, width: number, height: number): GraphNode {
  return {
    id: createUuid(),
    type: CUSTOM_NODE_TYPE,
    position: { x: 0, y: 0 },
    positionAbsolute: { x: 0, y: 0 },
    width,
    height,
    zIndex: 0,
    draggable: false,
    selectable: true,
    connectable: false,
    data: {
      backgroundColor: '#fff',
      color: '#000',
      fontSize: DEFAULT_NODE_FONT_SIZE,
      isBackgroundImage: true,
      isNewlyAdded: false,
      label: '',
      configurable: true,
      base64Image: BACKGROUND_IMAGE_STYLE_PREFIX + image,
      width: String(width),
      height: String(height),
    },
  }
}
