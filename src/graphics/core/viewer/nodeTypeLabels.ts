import { NodeType } from '@/unit/devices/enumerations'

const LABEL_KEYS = new Map<string | undefined, string>([
  [NodeType.NODETYPE_OI, 't2244'],
  [NodeType.NODETYPE_RO, 't2245'],
  [NodeType.NODETYPE_SI, 't2246'],
  [NodeType.NODETYPE_VO, 't2247'],
  [NodeType.NODETYPE_EM, 't3781'],
  [NodeType.NODETYPE_GN, 't2248'],
  [NodeType.NODETYPE_NA, 't2249'],
])

/** The fallback has no message, and so shows as it is. */
export function getNodeTypeLabelKey(nodetype: string | undefined, fallback = '-') {
  return LABEL_KEYS.get(nodetype) ?? fallback
}
