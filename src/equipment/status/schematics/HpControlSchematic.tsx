/*
 * Draws the HP control picture with five fixed labels, handing the record on to `Schematic`.
 */
import { HP_CONTROL_DIAGRAM } from '../pictures/hpControlDiagram'
import { Schematic, type SchematicProps } from './Schematic'
import type { LabelEntry } from './schematicLabel'

/**
 * No label depends on the record, so the shared `LABELS` array is passed as it is; a tag that the
 * device lacks still gets its card.
 */
export function HpControlSchematic({ record }: SchematicProps) {
  return <Schematic record={record} diagram={HP_CONTROL_DIAGRAM} labels={LABELS} />
}

// biome-ignore format: a table reads best with one row to a line
const LABELS: LabelEntry[] = [
  { textId: 't983', tag: 'vhp', card: 'above', at: [170, 38] },
  { textId: 't987', tag: 'shp', card: 'above', at: [290, 42], sensor: 'T', tap: [290, 76] },
  { textId: 't988', tag: 'sgc', card: 'above', at: [410, 42], sensor: 'T', tap: [410, 76] },
  { textId: 't977', tag: 'prec', card: 'below', at: [170, 150], sensor: 'P', tap: [138, 150] },
  { textId: 't986', tag: 'pgc', card: 'below', at: [290, 110], sensor: 'P', tap: [290, 76] },
]
