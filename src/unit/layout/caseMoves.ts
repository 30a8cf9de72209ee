import { LayoutDeviceType, LayoutGroupingLevel } from './enumerations'
import { type DiscoveryTableRow, isSuctionRow, type LayoutTreeNode } from './layoutRow'
import {
  type ArrangedLayout,
  arrange,
  caseNode,
  groupingLevelOf,
  pathTo,
  type Tree,
} from './layoutTree'
import type { Rows } from './rowEdits'

/** Whether a node takes a case: a suction group as a case, a case as a further section. */
function takesCase(targetId: number | undefined, caseId: number, tree: Tree): boolean {
  const depth = pathTo(targetId, tree).length
  return targetId !== caseId && (depth === 2 || depth === 3)
}

/** A configured I/O circuit holds the configured cases of its suction group in their places. */
export function canMoveCase(rows: Rows, targetId: number | undefined, tree: Tree, caseId: number) {
  const rowOf = (id: number | undefined) => rows.find(({ deviceId }) => deviceId === id)
  const [, group] = pathTo(caseId, tree)
  if (!group) return true

  const target = rowOf(targetId)
  const isGuarded = [target, ...group.items.map(({ id }) => rowOf(id))].some(
    (row) => row?.deviceType === LayoutDeviceType.CIRCUIT && row.cfg === '1',
  )
  const isFixedTarget = target?.cfg === '1' && !isSuctionRow(target)
  return !isGuarded || !(rowOf(caseId)?.cfg === '1' || isFixedTarget)
}

/** Its sections stay behind, as the last cases of the suction group. */
export function removeCaseFromTree(
  tree: Tree,
  { deviceId }: DiscoveryTableRow,
  rows: Rows,
): ArrangedLayout {
  return arrange(without(deviceId, tree), rows)
}

/** To the end of the target, from wherever it was. A target that cannot take it changes nothing. */
export function assignCaseToTree(
  tree: Tree,
  row: DiscoveryTableRow,
  targetId: number,
  rows: Rows,
): ArrangedLayout {
  if (!takesCase(targetId, row.deviceId, tree)) return arrange([...tree], rows)
  const append = (nodes: Tree): LayoutTreeNode[] =>
    nodes.map((node) => ({
      ...node,
      items: node.id === targetId ? [...node.items, caseNode(row)] : append(node.items),
    }))
  return arrange(append(without(row.deviceId, tree)), rows)
}

/** Where a case stands and where it is to go, each as a path of names. */
export function moveDescription(caseId: number, targetId: number, tree: Tree) {
  const describe = (path: Tree) => path.map(({ name }) => name).join('->')
  return {
    fromDeviceGroup: describe(pathTo(caseId, tree).slice(0, -1)),
    toDeviceGroup: describe(pathTo(targetId, tree)),
  }
}

/** Whether the case list may change what the selected node holds. */
export function isOpenToCases(id: number | undefined, tree: Tree, allowsSections: boolean) {
  const level = groupingLevelOf(id, tree)
  return (
    level === LayoutGroupingLevel.SUCTION || (level === LayoutGroupingLevel.CASE && allowsSections)
  )
}

function without(caseId: number, nodes: Tree): LayoutTreeNode[] {
  const sections = nodes.find(({ id }) => id === caseId)?.items ?? []
  const others = nodes.filter(({ id }) => id !== caseId)
  return [...others.map((node) => ({ ...node, items: without(caseId, node.items) })), ...sections]
}
