import { type GraphNode, NODE_CELL_STYLE } from '../model/graphNode'
import { createGeometry, type DrawingCell, toAttributes, writeDrawing } from './drawing'
import { formatXml } from './formatXml'

const PICTURE_LAYER = '1'
const TEXT_LAYER = '3'

const STYLE_KEY_OF_FIELD = new Map([
  ['backgroundColor', 'fillColor'],
  ['color', 'fontColor'],
  ['fontSize', 'fontSize'],
])

export function writeNodeGraphModelXml(nodes: readonly GraphNode[]): string {
  const cells: DrawingCell[] = [
    { attributes: { id: '0' } },
    { attributes: { id: PICTURE_LAYER, parent: '0' } },
    { attributes: { id: TEXT_LAYER, parent: '0' } },
    ...nodesToGraphCells(nodes),
  ]
  return formatXml(writeDrawing({ cells }))
}

export function nodesToGraphCells(nodes: readonly GraphNode[]): DrawingCell[] {
  // One look for all texts, from the node after the picture: readers take a label's own from its rule.
  const textStyle = textStyleOf(nodes[1] ?? nodes[0])

  return nodes.map((node) => {
    const { base64Image, label } = node.data
    const place = base64Image
      ? { style: base64Image, parent: PICTURE_LAYER }
      : { parent: TEXT_LAYER, style: textStyle }
    return {
      attributes: toAttributes({
        ...{ id: node.id, vertex: 1, ...place, value: label || undefined },
        ...toSizeAttributes(node.style),
      }),
      geometry: geometryOf(node),
    }
  })
}

/** The size that the user gave a label. The geometry will not do: the diagram canvas fits it to the text. */
export function toSizeAttributes({ width, height }: GraphNode['style'] = {}) {
  return { labelWidth: width, labelHeight: height }
}

export function givenSizeOf({ attributes }: DrawingCell): GraphNode['style'] {
  const { labelWidth, labelHeight } = attributes
  if (!labelWidth || !labelHeight) return undefined
  return { width: Number(labelWidth), height: Number(labelHeight) }
}

function textStyleOf(node: GraphNode | undefined): string {
  const entries = Object.entries(node?.data ?? {}).flatMap(([field, value]) => {
    const key = STYLE_KEY_OF_FIELD.get(field)
    return key ? [`${key}=${value}`] : []
  })
  return `${NODE_CELL_STYLE};${entries.join(';')}`
}

function geometryOf({ width, height, position }: GraphNode) {
  // A stored node list may lack the position, or hold null for a number that was none.
  const { x, y } = position ?? {}
  const isPlaced = Number.isFinite(x) && Number.isFinite(y)
  return width && height && isPlaced ? createGeometry({ width, height, x, y }) : undefined
}
