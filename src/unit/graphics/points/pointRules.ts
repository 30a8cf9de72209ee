import { groupBy } from '@/lib/lists'
import { createUuid } from '@/lib/uuid'
import type { PointMapping } from '../drawing/buildGraphModelXml'
import type { ProjectDataPoint } from '../formats/projectDataPoint'
import type { DisplayFlag, DisplayRecord } from '../model/Display'
import {
  DEFAULT_NODE_BACKGROUND_COLOR,
  DEFAULT_NODE_FONT_COLOR,
  DEFAULT_NODE_FONT_SIZE,
  parseNodeList,
} from '../model/graphNode'
import { Rule, type RuleRecord, type RuleStyles, Rules } from '../model/Rules'
import { getLocalFontSizes } from './localFontSizes'

/** An entry of the parameter tree, dropped on a canvas. */
export interface DroppedPoint {
  id: string
  name?: string
  paramIndex?: number
}

export interface Look {
  display: DisplayRecord
  styles: RuleStyles
}

type ViewWithRules = { rules: Rules }

export const DEFAULT_LABEL_STYLES = {
  fontSize: DEFAULT_NODE_FONT_SIZE,
  color: DEFAULT_NODE_FONT_COLOR,
  backgroundColor: DEFAULT_NODE_BACKGROUND_COLOR,
} as const

const NEW_LABEL: Look = {
  display: { unit: true, parameterName: true, address: true },
  styles: DEFAULT_LABEL_STYLES,
}

// Each of these three adds the rule to the view, and gives the id that its label is to have.

export function createRuleForPoint(view: ViewWithRules, { id, name }: DroppedPoint) {
  return addPointRule(view, { id, name }, NEW_LABEL)
}

export function createUnitFileRuleForPoint(view: ViewWithRules, point: DroppedPoint) {
  return addPointRule(view, point, NEW_LABEL)
}

export function createLocalRuleForPoint(
  view: ViewWithRules,
  point: DroppedPoint,
  isHM60A: boolean,
) {
  const [fontSize] = getLocalFontSizes('nodeGraph', isHM60A)
  const display = { assetName: true, unit: true, parameterName: true }
  return addPointRule(view, point, { display, styles: { fontSize } })
}

/** For a unit view file. `points` are those that the matching has seen. */
export function dataPointsToRules(
  mappings: readonly PointMapping[],
  points: readonly ProjectDataPoint[],
): Rule[] {
  return toRules(mappings, points, stylesInViewFile)
}

export function stylesInViewFile(point: ProjectDataPoint): RuleStyles {
  const { iSize, iColor, iBackgroundColor } = point
  return { fontSize: String(iSize), color: iColor, backgroundColor: iBackgroundColor }
}

/** For a local graphic on the node graph, where a rule holds the font size. */
export function dataPointsToLocalRules(
  mappings: readonly PointMapping[],
  points: readonly ProjectDataPoint[],
  isHM60A: boolean,
): Rule[] {
  const sizes = getLocalFontSizes('nodeGraph', isHM60A)
  return toRules(mappings, points, ({ iSize }) => ({ fontSize: sizes[iSize ? 1 : 0] }))
}

/** For a local graphic on the diagram canvas, where a rule holds the size code. */
export function localDataPointsToRules(
  mappings: readonly PointMapping[],
  points: readonly ProjectDataPoint[],
): Rule[] {
  return toRules(mappings, points, ({ iSize }) => ({ fontSize: String(iSize) }))
}

export function buildRules(rules: readonly RuleRecord[]): Rules {
  return new Rules().importRules(rules)
}

/**
 * A view's rules for a screen that changes them. Duplicates of views were long stored without the looks of
 * their rules, which are then only in the list of nodes.
 */
export function copyRules({ xml, rules }: ViewWithRules & { xml: string }): Rules {
  const copy = buildRules(rules.getRules())
  const plain = copy.getRules().filter(({ styles }) => Object.keys(styles).length === 0)
  // The list may hold megabytes of picture.
  const nodes = plain.length > 0 ? parseNodeList(xml) : undefined
  const looks = new Map(nodes?.map(({ id, data }) => [id, data]))
  for (const rule of plain) {
    const look = looks.get(getRuleShapeId(rule) ?? '')
    if (!look) continue
    const { fontSize, color, backgroundColor } = look
    rule.styles = { fontSize, color, backgroundColor }
  }
  return copy
}

export function getRuleShapeId(rule: Rule): string | undefined {
  return rule.mappings.getMappings()[0]?.shapeIdentifier
}

export function findRuleByShapeId(rules: readonly Rule[], id: string): Rule | undefined {
  return rules.find((rule) => getRuleShapeId(rule) === id)
}

export function getRuleSourceIds(rules: readonly Rule[]): string[] {
  return rules.flatMap(({ dataSource }) => dataSource.sourceId || [])
}

export function allRulesShareDisplayFlag(rules: readonly Rule[], flag: DisplayFlag): boolean {
  return new Set(rules.map(({ display }) => display[flag])).size === 1
}

export function allRulesShareStyle(rules: readonly Rule[], key: keyof RuleStyles): boolean {
  return new Set(rules.map(({ styles }) => styles[key])).size === 1
}

/** The diagram canvas makes the label first, and so names its `id`. */
export function addPointRule(
  { rules }: ViewWithRules,
  point: DroppedPoint,
  look: Look,
  id = createUuid(),
) {
  const rule = rules.addRule(point.name ?? '').import(describeRule(point, id, look))
  // Those who heard of the new rule saw it empty.
  rules.notify()
  return { rule, id }
}

function toRules(
  mappings: readonly PointMapping[],
  points: readonly ProjectDataPoint[],
  stylesOf: (point: ProjectDataPoint) => RuleStyles,
): Rule[] {
  // One point may have several labels, each with a look of its own.
  const waiting = groupBy(points, ({ paramId }) => paramId)
  return mappings.flatMap(({ cellId, paramId }) => {
    const point = waiting.get(paramId)?.shift()
    if (!point) return []
    const look = { display: displayOf(point), styles: stylesOf(point) }
    const source = { id: paramId, paramIndex: point.parmIndex }
    return new Rule(paramId).import(describeRule(source, cellId, look))
  })
}

function displayOf(point: ProjectDataPoint): DisplayRecord {
  return {
    assetName: point.iPointName === 1,
    parameterName: point.iParameterName === 1,
    unit: point.iUnits === 1,
    address: point.iAddress === 1,
  }
}

function describeRule({ id, paramIndex }: DroppedPoint, cellId: string, look: Look): RuleRecord {
  return {
    ...look,
    dataSource: { sourceId: id, paramIndex },
    mappings: { mappings: [{ shapeIdentifier: cellId }] },
  }
}
