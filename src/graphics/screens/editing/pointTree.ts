import { toSearchText } from '@/lib/text'
import { collectTreeIds } from '@/lib/trees'
import type { UnitBranch } from '@/unit/graphics/points/parameterTree'
import type { DroppedPoint } from '@/unit/graphics/points/pointRules'

export interface PointTreeItem {
  /** The place in the tree: devices of two units can have one id. */
  id: string
  name: string
  searchText: string
  items: PointTreeItem[]
  /** Of a row that can be dragged: the entry as the unit listed it. */
  point?: DroppedPoint
}

type Entry = DroppedPoint & { items?: unknown }

const UNIT_LEVEL = 0
const KIND_LEVEL = 1
const MAX_OPENED_SECTIONS = 500

/** Leaves out the kinds of which a unit has no point. */
export function toPointTree(units: readonly UnitBranch[]): PointTreeItem[] {
  return toItems(units, '', 0)
}

/** An item whose name holds the text stays whole; any other stays for those below it that do. */
export function filterPointTree(tree: readonly PointTreeItem[], filter: string) {
  const text = toSearchText(filter)
  const keep = (items: readonly PointTreeItem[]): PointTreeItem[] =>
    items.flatMap((item) => {
      if (item.searchText.includes(text)) return item
      const kept = keep(item.items)
      return kept.length > 0 ? { ...item, items: kept } : []
    })
  return keep(tree)
}

export function getSectionsToOpen(found: readonly PointTreeItem[], filter: string): string[] {
  return filter.trim() ? collectTreeIds(found).slice(0, MAX_OPENED_SECTIONS) : []
}

function toItems(entries: readonly Entry[], parentId: string, level: number): PointTreeItem[] {
  return entries.flatMap((entry, position) => {
    // A unit that answers late takes a place before others, whose open sections must stay theirs.
    const id = level === UNIT_LEVEL ? entry.id : `${parentId}/${position}`
    const items = Array.isArray(entry.items) ? toItems(entry.items, id, level + 1) : []
    if (level === KIND_LEVEL && items.length === 0) return []
    const { name = '' } = entry
    const searchText = name.toLowerCase().replace(/\s+/g, ' ')
    // A device whose parameters could not be read is a leaf too, but no point.
    const isPoint = !Array.isArray(entry.items)
    return { id, name, searchText, items, point: isPoint ? entry : undefined }
  })
}
