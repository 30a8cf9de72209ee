import type { Translate } from '@/lib/text'
import type { XmlItem } from '../wire/buildXml'
import type { DiscoveryTableRow } from './layoutRow'

interface Branch {
  /** The `deviceId` of its row. */
  id: number
  items: readonly Branch[]
}

interface Place {
  rk: number
  sg: number
  rel_sg: number
  dims: readonly [number, number, number]
}

/**
 * The device elements of a refrigeration layout. Their numbers follow from the tree alone, and the
 * rows keep theirs, so that the user can go on editing after a failure.
 */
export function buildConfigureItems(
  rows: readonly DiscoveryTableRow[],
  tree: readonly Branch[],
  t: Translate,
) {
  const rowsById = new Map(rows.map((row) => [row.deviceId, row]))
  const items = { suction: [] as XmlItem[], circuit: [] as XmlItem[] }

  function add(tag: keyof typeof items, { id }: Branch, { rk, sg, rel_sg, dims }: Place) {
    const row = rowsById.get(id)
    // Sending the rest would take a device out of the plant that the screen still showed.
    if (!row) throw new Error(`The layout has no row ${id}`)
    const [arg1, arg2, arg3] = dims
    const attributes = {
      name: row.name || t('t492'),
      type: row.deviceType,
      ...{ arg1, arg2, arg3, rk, sg, rel_sg },
      index: row.model_idx,
      model: row.model,
      filename: row.file ?? '',
      version: row.version ?? '',
      device: row.device ?? '',
      addr: row.address,
      num_sg: tag === 'suction' ? row.num_sg : '',
      ip: row.ip && row.ip.length > 2 ? row.ip : '',
    }
    items[tag].push({ tag, attributes })
  }

  let firstSg = 1
  for (const [packAt, pack] of tree.entries()) {
    const rk = packAt + 1
    add('suction', pack, { rk, sg: firstSg, rel_sg: 1, dims: [0, 0, 0] })
    for (const [groupAt, group] of pack.items.entries()) {
      const place = { rk, sg: firstSg + groupAt, rel_sg: groupAt + 1 }
      add('suction', group, { ...place, dims: [place.sg, 0, 0] })
      for (const [caseAt, node] of group.items.entries()) {
        for (const [sectionAt, section] of [node, ...node.items].entries()) {
          add('circuit', section, { ...place, dims: [place.sg, caseAt + 1, sectionAt + 1] })
        }
      }
    }
    // A pack without suction groups uses up a number itself.
    firstSg += Math.max(pack.items.length, 1)
  }
  return items
}
