/*
 * Turns a view's drawing into nodes for the node-graph canvas, and tracks and steps what the user
 * can change on them. A stored node list has its mode-dependent flags reset, while the cells of a
 * graph model are sorted first, and those to be shown go through `buildGraphNode` with the rule
 * found for their id. Nodes, the change signature and the font steps all read styles through
 * `getLabelStyles`, so they agree on the defaults.
 */
import { groupBy } from '@/lib/lists'
import type { Translate } from '@/lib/text'
import { createUuid } from '@/lib/uuid'
import { cellValueOf } from '../drawing/drawing'
import { givenSizeOf } from '../drawing/nodeGraphModel'
import {
  CUSTOM_NODE_TYPE,
  createEmptyPointMetadata,
  FONT_SIZE_OPTIONS,
  type GraphNode,
  IMAGE_STYLE_MARKER,
  type PointMetadata,
  parseNodeList,
} from '../model/graphNode'
import type { Rule, RuleStyles } from '../model/Rules'
import { DEFAULT_LABEL_STYLES, findRuleByShapeId, getRuleShapeId } from '../points/pointRules'
import { buildNodeLabel } from './labels'
import { readNodeCells } from './nodeCells'

export interface GraphCell {
  id?: string
  mxGeometry?: { x?: string | number; y?: string | number; width?: string; height?: string }
  style?: string
  value?: string
  /** Its own value stands in for the label until the first live one comes. */
  isNewlyAdded?: boolean
}

interface NodeSource {
  cell: GraphCell
  rule?: Rule
  metadata?: Partial<PointMetadata>
  isEditMode: boolean
  t: Translate
}

/** A selected node is raised by 1000, and a selected picture must stay behind the labels. */
const LABEL_Z_INDEX = 1001
const FONT_STEP = 2

export function buildGraphNode({ cell, rule, metadata, isEditMode, t }: NodeSource): GraphNode {
  const { style, value = '', mxGeometry: geometry, isNewlyAdded = false } = cell
  const isBackgroundImage = style?.includes(IMAGE_STYLE_MARKER) ?? false
  // Empty facts lie beneath the given ones, so a fact missing from `metadata` is still there as an
  // empty one. `valueWithUnits` is taken out again and serves the label alone.
  const { valueWithUnits: _, ...facts } = { ...createEmptyPointMetadata(), ...metadata }
  const liveLabel = isBackgroundImage ? '' : buildNodeLabel(rule, metadata, t) || value

  return {
    id: cell.id || createUuid(),
    type: CUSTOM_NODE_TYPE,
    position: { x: Number(geometry?.x) || 0, y: Number(geometry?.y) || 0 },
    connectable: false,
    selected: false,
    selectable: !isNewlyAdded,
    draggable: isEditMode && !isBackgroundImage,
    zIndex: isBackgroundImage ? 0 : LABEL_Z_INDEX,
    data: {
      ...facts,
      ...getLabelStyles(rule),
      height: geometry?.height,
      width: geometry?.width,
      isBackgroundImage,
      isNewlyAdded,
      label: isNewlyAdded ? value : liveLabel,
      configurable: isEditMode,
      ...(isBackgroundImage && { base64Image: style }),
    },
  }
}

/** The nodes of a view's drawing, in either of its forms. Fails for one that cannot be read. */
export function drawingToNodes(
  drawing: string,
  rules: readonly Rule[],
  isEditMode: boolean,
  t: Translate,
): GraphNode[] {
  // Only a drawing that is no JSON falls through to the graph model. JSON that is no list gives an
  // empty list here, and so no nodes.
  const nodes =
    parseNodeList(drawing)?.map((node) => reopenNode(node, isEditMode)) ??
    readNodeCells(drawing, rules).shown.map(({ id, cell, position }) => {
      const rule = findRuleByShapeId(rules, id)
      const { style } = cell.attributes
      // The position replaces the cell's own x and y, which count from its group: a cell at 10, 5
      // in a top-level group at 100, 50 lands at 110, 55.
      const mxGeometry = { ...cell.geometry?.attributes, ...position }
      const shown = { id, value: cellValueOf(cell), style, mxGeometry, isNewlyAdded: Boolean(rule) }
      const node = buildGraphNode({ cell: shown, rule, isEditMode, t })
      return { ...node, style: givenSizeOf(cell) }
    })
  // Has to come last, since `reopenNode` makes its nodes unselectable; a picture stays selectable
  // but cannot be dragged.
  return nodes.map((node) =>
    node.data.base64Image ? { ...node, draggable: false, selectable: true } : node,
  )
}

/** Differs exactly when the user has changed something that a save keeps; live texts are left out. */
export function getNodesSignature(
  nodes: readonly GraphNode[],
  rules: readonly Rule[],
  countsSize: boolean,
): string {
  const rulesByShape = groupBy(rules, getRuleShapeId)
  return JSON.stringify(
    nodes.map(({ id, position, style }) => {
      const [rule] = rulesByShape.get(id) ?? []
      // Without `countsSize` this is a constant false, so a resize leaves the signature as it was.
      const size = countsSize && [style?.width, style?.height]
      return [getLabelStyles(rule), rule?.display, position?.x, position?.y, size]
    }),
  )
}

/** A label whose size would leave the range on offer keeps it. */
export function stepFontSizes(rules: readonly Rule[], isLarger: boolean) {
  for (const rule of rules) {
    // From 58 a step up gives 60 and is stored; from 60 it gives 62 and is dropped, without
    // holding back the other labels.
    const size = Number(getLabelStyles(rule).fontSize) + (isLarger ? FONT_STEP : -FONT_STEP)
    const isOffered =
      size >= Number(FONT_SIZE_OPTIONS[0]) && size <= Number(FONT_SIZE_OPTIONS.at(-1))
    if (isOffered) rule.setStyles('fontSize', String(size))
  }
}

/**
 * Fills in defaults for missing and empty styles, and for a font size that is no positive number.
 * A default set explicitly therefore gives the same signature as none at all.
 */
export function getLabelStyles(rule: Rule | undefined): Required<RuleStyles> {
  const { backgroundColor, color, fontSize = '' } = rule?.getStyles() ?? {}
  return {
    backgroundColor: backgroundColor || DEFAULT_LABEL_STYLES.backgroundColor,
    color: color || DEFAULT_LABEL_STYLES.color,
    fontSize: Number(fontSize) > 0 ? fontSize : DEFAULT_LABEL_STYLES.fontSize,
  }
}

function reopenNode(node: GraphNode, isEditMode: boolean): GraphNode {
  return {
    ...node,
    draggable: isEditMode,
    connectable: false,
    selectable: false,
    selected: false,
    data: { ...node.data, configurable: isEditMode, isNewlyAdded: false },
  }
}
