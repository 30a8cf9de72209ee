/*
 * Turns the logged points of a unit into a two-level tree of groups and points, and narrows the
 * flat list by a typed text. The labels of node types have to be put on the points before they are
 * grouped, because the grouping takes them as keys. Filtering works on the flat list and so
 * belongs before the grouping, where it can leave a single group that may then take another name.
 */
import { groupBy } from '@/lib/lists'
import type { Translate } from '@/lib/text'
import { NodeType } from '../devices/enumerations'
import type { HistoryPointConfig } from './pointConfig'
import { historySelectionId } from './pointSelection'

export interface HistoryTreeItem {
  id: string
  name: string
  /** What its row shows: the `name` of a device's group is escaped. */
  title: string
  /** Only a group has them. */
  items?: HistoryTreeItem[]
}

type HistoryGroups = Map<string, HistoryPointConfig[]>

const NODE_TYPE_LABELS: Partial<Record<string, string>> = {
  [NodeType.NODETYPE_OI]: 't139',
  [NodeType.NODETYPE_RO]: 't140',
  [NodeType.NODETYPE_SI]: 't141',
  [NodeType.NODETYPE_VO]: 't3838',
  [NodeType.NODETYPE_16]: 't3839',
  [NodeType.NODETYPE_RT]: 't3840',
  [NodeType.NODETYPE_EM]: 't238',
  [NodeType.NODETYPE_LP]: 't239',
  [NodeType.NODETYPE_VL]: 't240',
  [NodeType.NODETYPE_CM]: 't241',
  [NodeType.NODETYPE_VR]: 't3841',
  [NodeType.NODETYPE_DM]: 't3842',
  [NodeType.NODETYPE_CT]: 't3843',
  [NodeType.NODETYPE_DC]: 't3844',
  [NodeType.NODETYPE_CH]: 't244',
  [NodeType.NODETYPE_CR]: 't245',
  [NodeType.NODETYPE_GN]: 't143',
  [NodeType.NODETYPE_RCO]: 't3845',
  [NodeType.NODETYPE_CTRL]: 't242',
  [NodeType.NODETYPE_CALC]: 't243',
}

const ESCAPES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

function getHistoryNodeTypeLabel(nodeType: number, t: Translate) {
  // A type that the table lacks, such as 77, gets the label 't144'.
  return t(NODE_TYPE_LABELS[nodeType] ?? 't144')
}

/** Gives copies: the configurations may be those of the request cache. */
export function assignNodeTypeNames(cfgs: readonly HistoryPointConfig[], t: Translate) {
  const nodeTypes = new Set(cfgs.map(({ nodetype }) => nodetype))
  const labels = new Map([...nodeTypes].map((type) => [type, getHistoryNodeTypeLabel(type, t)]))
  return cfgs.map((cfg): HistoryPointConfig => ({ ...cfg, nodeTypeName: labels.get(cfg.nodetype) }))
}

export function escapeHtmlText(text: string) {
  // All characters are replaced in one pass, so the ampersand of a new entity is not escaped a
  // second time.
  return text.replace(/[&<>"']/g, (character) => ESCAPES[character] ?? character)
}

/** A controller's points by their device, the others by their `nodeTypeName`. */
export function groupHistoryConfigs(
  cfgs: readonly HistoryPointConfig[],
  renameTo?: string,
): HistoryGroups {
  // Points that have had no label assigned share the group ''.
  const groups = groupBy(cfgs, (cfg) =>
    isGenericNode(cfg) ? escapeHtmlText(cfg.deviceName) : (cfg.nodeTypeName ?? ''),
  )
  // The new name is used only when exactly one group is left; with none or several it is ignored,
  // as it could not tell them apart.
  return renameTo && groups.size === 1 ? new Map([[renameTo, [...cfgs]]]) : groups
}

export function buildHistoryTreeItems(groups: HistoryGroups): HistoryTreeItem[] {
  return Array.from(groups, ([name, cfgs]) => {
    const deviceName = cfgs[0]?.deviceName ?? ''
    // The id keeps the escaped key, while the title goes back to the plain device name. A group
    // under a node type or a new name shows its key.
    return {
      id: name,
      name,
      title: name === escapeHtmlText(deviceName) ? deviceName : name,
      items: cfgs.map((cfg) => ({ id: historySelectionId(cfg), name: cfg.name, title: cfg.name })),
    }
  })
}

export function filterHistoryConfigs(cfgs: readonly HistoryPointConfig[], filter: string) {
  const wanted = normalizeSearchText(filter)
  // An empty filter keeps every point, since each text includes ''.
  return cfgs.filter(({ name }) => normalizeSearchText(name).includes(wanted))
}

/** In upper case the four Turkish letters i, ı, İ and I can be made one. */
function normalizeSearchText(text: string) {
  // Lower case would not do: 'ı' would stay apart from 'i', and 'İ' would become an 'i' with a
  // combining dot. Runs of blanks count as one, so 'disch temp' finds 'Disch  temp 1'.
  return text.toUpperCase().replaceAll('İ', 'I').trim().replace(/\s+/g, ' ')
}

function isGenericNode({ nodetype }: HistoryPointConfig) {
  // The type of a point is a number and the enumeration's value a text, so without the conversion
  // the strict comparison would never hold.
  return String(nodetype) === NodeType.NODETYPE_GN
}
