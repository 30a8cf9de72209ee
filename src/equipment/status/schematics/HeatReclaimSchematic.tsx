/*
 * Draws the heat reclaim picture with a fixed set of labels, whose values `Schematic` takes from
 * the record.
 */
import { HEAT_RECLAIM_DIAGRAM } from '../pictures/heatRecoveryDiagrams'
import { Schematic, type SchematicProps } from './Schematic'
import type { LabelEntry } from './schematicLabel'

/**
 * `LABELS` may stand below because it is read at render, after the module has loaded. Four labels
 * share the text `t967` and differ by `number`, which has to agree with the digit in the tag: 4
 * belongs to `shr4`.
 */
export function HeatReclaimSchematic({ record }: SchematicProps) {
  return <Schematic record={record} diagram={HEAT_RECLAIM_DIAGRAM} labels={LABELS} />
}

// biome-ignore format: a table reads best with one row to a line
const LABELS: LabelEntry[] = [
  { textId: 't967', number: 4, tag: 'shr4', card: 'above', at: [156, 112], sensor: 'T', tap: [190, 112] },
  { textId: 't967', number: 3, tag: 'shr3', card: 'above', at: [300, 112], sensor: 'T', tap: [300, 146] },
  { textId: 't971', tag: 'reference', card: 'above', at: [410, 28], sensor: 'TC', tap: [512, 28] },
  { textId: 't967', number: 8, tag: 'shr8', card: 'above', at: [524, 28], sensor: 'T', tap: [524, 64] },
  { textId: 't969', tag: 'sd', card: 'below', at: [62, 310], sensor: 'T', tap: [62, 280] },
  { textId: 't970', tag: 'v3hr', card: 'below', at: [190, 318] },
  { textId: 't967', number: 2, tag: 'shr2', card: 'below', at: [320, 310], sensor: 'T', tap: [320, 280] },
  { textId: 't968', tag: 'pump_status', card: 'below', at: [440, 164] },
]
