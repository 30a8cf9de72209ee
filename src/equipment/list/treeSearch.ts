import { toSearchText } from '@/lib/text'
import type { DeviceNode } from '@/unit/devices/deviceRecord'

/** A node that matches keeps all below it; any other is kept only as the way to a match. */
export function filterTree<Node extends Pick<DeviceNode, 'name'> & { items?: readonly Node[] }>(
  nodes: readonly Node[],
  search: string,
): Node[] {
  const text = toSearchText(search)
  return nodes.flatMap((node) => {
    // Units pad their names, and the page shows a run of blanks as one.
    const name = (node.name ?? '').toLowerCase().replace(/\s{2,}/g, ' ')
    if (name.includes(text)) return node
    const items = filterTree(node.items ?? [], text)
    return items.length > 0 ? { ...node, items } : []
  })
}
