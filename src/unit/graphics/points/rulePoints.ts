/*
 * Turns the rules of a view, and the places of their shapes on the canvas, back into data point
 * records. The two functions for a node canvas share one path and hand in a callback for the
 * fields in which their records differ. The one for a diagram canvas asks the cells for their
 * positions instead. On both paths the records of the rules come first, in rule order, and the
 * unmatched points that still have a position follow.
 */
import { parseDataPointId, parseDevicePoint } from '../../devices/dataPointIds'
import type { ProjectDataPoint, UnmatchedPoint } from '../formats/projectDataPoint'
import type { GraphNode } from '../model/graphNode'
import type { Rule } from '../model/Rules'
import { getLocalFontSizes } from './localFontSizes'
import { getRuleShapeId } from './pointRules'

// From an edited view back to the records of its file. A label that was deleted gives no record;
// one whose point no unit lists today (`unmatched`) keeps the record that it came with.

interface Position {
  x: number
  y: number
}

interface NodeCanvas {
  rules: readonly Rule[]
  nodes: readonly GraphNode[]
}

interface DiagramCanvas {
  getCell: (cellId: string) => { getGeometry: () => Position | null | undefined } | undefined
}

export function rulesToUnitDataPoints(
  canvas: NodeCanvas,
  unmatched: readonly UnmatchedPoint[] = [],
): ProjectDataPoint[] {
  return nodesToDataPoints(canvas, unmatched, (rule, { data }) => ({
    iAddress: Number(rule.display.address),
    iColor: data.color ?? '',
    iBackgroundColor: data.backgroundColor ?? '',
  }))
}

export function rulesToLocalFileDataPoints(
  canvas: NodeCanvas,
  isHM60A: boolean,
  unmatched: readonly UnmatchedPoint[] = [],
): ProjectDataPoint[] {
  const [, large] = getLocalFontSizes('nodeGraph', isHM60A)
  // Replaces the font size that `toDataPoint` has put into `iSize` by a flag: 1 if the rule has
  // the large size, 0 for any other.
  return nodesToDataPoints(canvas, unmatched, ({ styles }) => ({
    iSize: Number(styles.fontSize === large),
  }))
}

/** For the diagram canvas, whose rules hold the size code as their font size. */
export function rulesToLocalDataPoints(
  rules: readonly Rule[],
  canvas: DiagramCanvas,
  unmatched: readonly UnmatchedPoint[] = [],
): ProjectDataPoint[] {
  const positionOf = (cellId: string) => canvas.getCell(cellId)?.getGeometry()
  const ruled = rules.flatMap((rule) => {
    const position = positionOf(getRuleShapeId(rule) ?? '')
    return position ? toDataPoint(rule, position) : []
  })
  return [...ruled, ...placeUnmatched(unmatched, positionOf)]
}

function nodesToDataPoints(
  { rules, nodes }: NodeCanvas,
  unmatched: readonly UnmatchedPoint[],
  lookOf: (rule: Rule, node: GraphNode) => Partial<ProjectDataPoint>,
): ProjectDataPoint[] {
  // Also takes an undefined id, since a rule without mappings has no first shape.
  const positionOf = (id: string | undefined) => nodes.find((node) => node.id === id)?.position
  const ruled = rules.flatMap((rule) => {
    const shapeIds = rule.mappings.getMappings().map(({ shapeIdentifier }) => shapeIdentifier)
    // One remaining shape is enough to keep the record. With mappings to a and b where a was
    // deleted, b supplies the look, and the position falls back to 0, 0 because it is asked of the
    // first mapping only.
    const node = nodes.find(({ id }) => shapeIds.includes(id))
    if (!node) return []
    // The look is spread last, so its fields win over those of `toDataPoint`.
    return {
      ...toDataPoint(rule, positionOf(shapeIds[0]) ?? { x: 0, y: 0 }),
      ...lookOf(rule, node),
    }
  })
  return [...ruled, ...placeUnmatched(unmatched, positionOf)]
}

function toDataPoint({ dataSource, display, styles }: Rule, { x, y }: Position): ProjectDataPoint {
  // An id that cannot be parsed leaves these undefined, and `Number` then makes NaN of them, not
  // 0.
  const { host, nodetype, node, mod } = parseDataPointId(dataSource.sourceId) ?? {}
  return {
    name: '',
    host: Number(host),
    iPointName: Number(display.assetName),
    iUnits: Number(display.unit),
    iParameterName: Number(display.parameterName),
    iSize: Number(styles.fontSize),
    nodetype: Number(nodetype),
    node: Number(node),
    mod: Number(mod),
    point: Number(parseDevicePoint(dataSource.sourceId)),
    parmIndex: dataSource.paramIndex,
    x,
    y,
    generic_node: Number(node),
  }
}

function placeUnmatched(
  unmatched: readonly UnmatchedPoint[],
  positionOf: (cellId: string) => Position | null | undefined,
): ProjectDataPoint[] {
  return unmatched.flatMap(({ cellId, point }) => {
    const position = positionOf(cellId)
    // The new position has to come after the spread, or the old coordinates of the record would
    // stay.
    return position ? { ...point, x: position.x, y: position.y, generic_node: point.node } : []
  })
}
