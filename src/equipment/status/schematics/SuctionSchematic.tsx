import { SUCTION_DIAGRAM } from '../pictures/suctionDiagram'
import { Schematic, type SchematicProps } from './Schematic'
import type { LabelEntry } from './schematicLabel'

export function SuctionSchematic({ record }: SchematicProps) {
  const labels = record.stype === '4' ? STYPE_4_LABELS : LABELS
  return <Schematic record={record} diagram={SUCTION_DIAGRAM} labels={labels} />
}

// biome-ignore format: a table reads best with one row to a line
const LABELS: LabelEntry[] = [
  { textId: 't993', tag: 'ss', card: 'above', at: [68, 32], sensor: 'T', tap: [68, 66] },
  { textId: 't992', tag: 'po', card: 'above', at: [212, 32], sensor: 'P', tap: [212, 66] },
  { textId: 't981', tag: 'pc', card: 'above', at: [428, 32], sensor: 'P', tap: [428, 66] },
  { textId: 't994', tag: 'sd', card: 'above', at: [572, 32], sensor: 'T', tap: [572, 66] },
  { textId: 't996', tag: 'running_cap', card: 'below', at: [320, 232] },
]

/** A group of `stype` 4 gives the same values under tags of its own. */
const STYPE_4_TAGS: Record<string, string> = {
  ss: 'sctntemp',
  po: 'sctn',
  pc: 'dsch',
  running_cap: 'cap',
}

const STYPE_4_LABELS = LABELS.map((entry) => ({
  ...entry,
  tag: STYPE_4_TAGS[entry.tag ?? ''] ?? entry.tag,
}))
