import { HVAC_DIAGRAM } from '../pictures/hvacDiagram'
import { Schematic, type SchematicProps } from './Schematic'
import type { LabelEntry } from './schematicLabel'

export function HvacSchematic({ record }: SchematicProps) {
  const labels = [...LABELS, ...OPTIONAL_LABELS.filter(({ field }) => field && record[field])]
  return <Schematic record={record} diagram={HVAC_DIAGRAM} labels={labels} />
}

// biome-ignore format: a table reads best with one row to a line
const LABELS: LabelEntry[] = [
  { textId: 't954', field: 'ambient', card: 'above', at: [282, 42], sensor: 'T', tap: [240, 42] },
  { textId: 't389', field: 'fanstatus', card: 'above', at: [490, 105] },
]

// Not every unit has these sensors.
// biome-ignore format: a table reads best with one row to a line
const OPTIONAL_LABELS: LabelEntry[] = [
  { textId: 't385', field: 'returnt', card: 'below', at: [62, 190], sensor: 'T', tap: [62, 150] },
  { textId: 't386', field: 'supplyt', card: 'below', at: [578, 190], sensor: 'T', tap: [578, 150] },
]
