import { LayoutGroupingLevel } from './enumerations'
import {
  type DiscoveryTableRow,
  isCircuitRow,
  isPackRow,
  type LayoutTreeNode,
  toCount,
  UNASSIGNED,
} from './layoutRow'
import type { Rows } from './rowEdits'
import { isCaseOfSuction, suctionGroupsOf } from './suctionGroups'

export type Tree = readonly LayoutTreeNode[]

/** A tree, and the rows whose numbers say the same. */
export interface ArrangedLayout {
  compressorControlData: LayoutTreeNode[]
  discoveryTableData: DiscoveryTableRow[]
}

/**
 * Packs and suction groups are always those of the rows. Without a former tree the cases stand
 * where the scan found them; with one, where they stood in it.
 */
export function buildCompressorControlTree(rows: Rows, former: Tree): ArrangedLayout {
  const taken = new Set<DiscoveryTableRow>()
  const take = (row: DiscoveryTableRow) => !taken.has(row) && Boolean(taken.add(row))

  function scannedCases(group: DiscoveryTableRow) {
    const cases = rows.filter((row) => isCaseOfSuction(row, group)).sort(byNumbers('dim2', 'dim3'))
    return cases.flatMap((row) => {
      if (!take(row)) return []
      const sections = cases.filter((other) => isSectionOfCase(row, other) && take(other))
      return caseNode(row, sections.map(toLeaf))
    })
  }

  function keptCases(group: DiscoveryTableRow) {
    // A new row may have got the id of a deleted one, but it is not assigned.
    const cases = rows.filter((row) => row.assigned && isCaseOfSuction(row, group))
    const follow = (nodes: Tree): LayoutTreeNode[] =>
      nodes.flatMap(({ id, items }) => {
        const row = cases.find(({ deviceId }) => deviceId === id)
        return row ? caseNode(row, follow(items)) : follow(items)
      })
    return follow(pathTo(group.deviceId, former).at(-1)?.items ?? [])
  }

  const casesOf = former.length > 0 ? keptCases : scannedCases
  const packs = rows.filter(isPackRow).sort(byNumbers('rk'))
  const tree = packs.map((pack) => {
    const groups = suctionGroupsOf(pack, rows).filter(take)
    const items = groups.map((group) => ({
      ...toNode(group, 'suction_group', casesOf(group)),
      model: undefined,
    }))
    return toNode(pack, 'pack_rack', items)
  })
  return arrange(tree, rows)
}

/** Where a device stands is told by its numbers. The unit may list it anywhere. */
function byNumbers(...fields: ('rk' | 'dim2' | 'dim3')[]) {
  return (a: DiscoveryTableRow, b: DiscoveryTableRow) =>
    fields.map((field) => Number(a[field] ?? 0) - Number(b[field] ?? 0)).find(Boolean) ?? 0
}

/** Gives each case row the numbers of its place in the tree, or none. */
export function arrange(tree: LayoutTreeNode[], rows: Rows): ArrangedLayout {
  const places = new Map<number, Partial<DiscoveryTableRow>>()
  for (const group of tree.flatMap(({ items }) => items)) {
    const { rk, sg } = rows.find(({ deviceId }) => deviceId === group.id) ?? NO_PLACE
    group.items.forEach((node, position) => {
      const place = { assigned: true, rk, sg, dim1: String(rk), dim2: String(position + 1) }
      idsOf([node]).forEach((id, section) => {
        places.set(id, { ...place, dim3: String(section + 1) })
      })
    })
  }
  return {
    compressorControlData: tree,
    discoveryTableData: rows.map((row) => {
      if (!isCircuitRow(row)) return row
      const place = places.get(row.deviceId)
      // A copy that was never placed keeps its number, by which its own copies are named.
      if (!place && !row.assigned) return { ...row, rk: UNASSIGNED, sg: UNASSIGNED }
      return { ...row, ...(place ?? NO_PLACE) }
    }),
  }
}

const NO_PLACE = {
  assigned: false,
  rk: UNASSIGNED,
  sg: UNASSIGNED,
  dim1: '0',
  dim2: '0',
  dim3: '0',
}

/** The nodes from the pack down to the one with this id; none when it is not in the tree. */
export function pathTo(id: number | undefined, tree: Tree): LayoutTreeNode[] {
  for (const node of tree) {
    if (node.id === id) return [node]
    const rest = pathTo(id, node.items)
    if (rest.length > 0) return [node, ...rest]
  }
  return []
}

const { PACK_RACK_NOCOMP, SUCTION, CASE, MULTI_CASE } = LayoutGroupingLevel
const LEVELS = [PACK_RACK_NOCOMP, SUCTION, CASE, MULTI_CASE]

export function groupingLevelOf(id: number | undefined, tree: Tree): LayoutGroupingLevel {
  return id === undefined ? PACK_RACK_NOCOMP : (LEVELS[pathTo(id, tree).length - 1] ?? CASE)
}

/** The cases and sections that a node covers. A case covers itself only together with sections. */
export function caseIdsUnder(tree: Tree, id: number | undefined): number[] {
  const [pack, group, head, section] = pathTo(id, tree)
  if (head) return head.items.length > 0 && !section ? idsOf([head]) : []
  return (group ? [group] : (pack?.items ?? [])).flatMap(({ items }) => idsOf(items))
}

/** Sections count as cases. */
export function countPackCases(groups: Tree): number {
  return groups.flatMap(({ items }) => idsOf(items)).length
}

/** The ids of the nodes that have to be open for the case to show. */
export function pathToCase({ deviceId }: DiscoveryTableRow, tree: Tree): number[] {
  const parents = pathTo(deviceId, tree).slice(0, -1)
  return parents.map(({ id }) => id)
}

/** Only a node that has something in it, under parents that are open, stays open. */
export function keepOpenable(openIds: readonly number[], tree: Tree): number[] {
  return tree.flatMap(({ id, items }) =>
    items.length > 0 && openIds.includes(id) ? [id, ...keepOpenable(openIds, items)] : [],
  )
}

export function caseNode(row: DiscoveryTableRow, sections: LayoutTreeNode[] = []) {
  return toNode(row, 'case_evaporator', sections)
}

function toLeaf(row: DiscoveryTableRow) {
  return caseNode(row)
}

function toNode(row: DiscoveryTableRow, icon: string, items: LayoutTreeNode[]): LayoutTreeNode {
  const { deviceId: id, name, address, model } = row
  return { id, icon, name, address, model, items, allowRowSelection: true }
}

function isSectionOfCase(head: DiscoveryTableRow, other: DiscoveryTableRow) {
  return other.dim2 === head.dim2 && toCount(other.dim3) >= 2
}

function idsOf(nodes: Tree): number[] {
  return nodes.flatMap(({ id, items }) => [id, ...idsOf(items)])
}
