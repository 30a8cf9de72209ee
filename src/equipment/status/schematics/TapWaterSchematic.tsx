/*
 * Binds a fixed table of eight labels to the tap water diagram and leaves the drawing to
 * `Schematic`. Each row ties a tag of the record to a point in diagram units. Within a side the x
 * values must differ, since they key the cards and divide the width. Rows without a sensor get
 * just a leader and a card.
 */
import { TAP_WATER_DIAGRAM } from '../pictures/heatRecoveryDiagrams'
import { Schematic, type SchematicProps } from './Schematic'
import type { LabelEntry } from './schematicLabel'

export function TapWaterSchematic({ record }: SchematicProps) {
  return <Schematic record={record} diagram={TAP_WATER_DIAGRAM} labels={LABELS} />
}

// biome-ignore format: a table reads best with one row to a line
const LABELS: LabelEntry[] = [
  { textId: 't972', number: 4, tag: 'stw4', card: 'above', at: [156, 112], sensor: 'T', tap: [190, 112] },
  { textId: 't972', number: 3, tag: 'stw3', card: 'above', at: [300, 112], sensor: 'T', tap: [300, 146] },
  { textId: 't973', tag: 'reference', card: 'above', at: [410, 28], sensor: 'TC', tap: [512, 28] },
  { textId: 't972', number: 8, tag: 'stw8', card: 'above', at: [524, 28], sensor: 'T', tap: [524, 64] },
  { textId: 't969', tag: 'sd', card: 'below', at: [62, 310], sensor: 'T', tap: [62, 280] },
  { textId: 't975', tag: 'v3tw', card: 'below', at: [190, 318] },
  { textId: 't972', number: 2, tag: 'stw2', card: 'below', at: [320, 310], sensor: 'T', tap: [320, 280] },
  { textId: 't974', tag: 'pump_status', card: 'below', at: [440, 164] },
]
