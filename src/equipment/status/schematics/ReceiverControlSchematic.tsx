/*
 * Draws the receiver picture with a fixed set of labels and hands the record on to `Schematic`.
 */
import { RECEIVER_DIAGRAM } from '../pictures/receiverDiagram'
import { Schematic, type SchematicProps } from './Schematic'
import type { LabelEntry } from './schematicLabel'

/**
 * The last label has two message keys but names only the tag `prec`; its card shows `prec` and
 * `trec` side by side.
 */
export function ReceiverControlSchematic({ record }: SchematicProps) {
  return <Schematic record={record} diagram={RECEIVER_DIAGRAM} labels={LABELS} />
}

// biome-ignore format: a table reads best with one row to a line
const LABELS: LabelEntry[] = [
  { textId: 't978', tag: 'vrec', card: 'above', at: [180, 24] },
  { textId: 't983', tag: 'vhp', card: 'above', at: [350, 24] },
  { textId: 't987', tag: 'shp', card: 'above', at: [466, 28], sensor: 'T', tap: [466, 62] },
  { textId: 't986', tag: 'pgc', card: 'above', at: [586, 28], sensor: 'P', tap: [586, 62] },
  { textId: ['t977', 't976'], tag: 'prec', card: 'below', at: [358, 140], sensor: 'P', tap: [324, 140] },
]
