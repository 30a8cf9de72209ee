import { CONDENSER_DIAGRAM } from '../pictures/condenserDiagram'
import { Schematic, type SchematicProps } from './Schematic'
import type { LabelEntry } from './schematicLabel'

export function CondenserSchematic({ record }: SchematicProps) {
  const labels = [...LABELS, record.cntlByTemp === '1' ? OUTLET_TEMPERATURE : OUTLET_PRESSURE]
  return <Schematic record={record} diagram={CONDENSER_DIAGRAM} labels={labels} />
}

// biome-ignore format: a table reads best with one row to a line
const LABELS: LabelEntry[] = [
  { textId: 't981', tag: 'pc', card: 'above', at: [70, 70], sensor: 'P', tap: [70, 104] },
  { textId: 't991', tag: 'running_cap', card: 'above', at: [240, 52] },
  { textId: 't983', tag: 'vhp', card: 'above', at: [548, 66] },
  { textId: 't989', tag: 'sc3', field: 'ambient', card: 'below', at: [240, 166], sensor: 'T' },
  { textId: 't987', tag: 'shp', card: 'below', at: [506, 138], sensor: 'T', tap: [506, 104] },
]

// Only the one that the fans are controlled by is shown, and it is the record's main value.
const OUTLET_TEMPERATURE: LabelEntry = {
  textId: 't988',
  tag: 'sgc',
  field: 'value',
  card: 'below',
  at: [376, 138],
  sensor: 'T',
  tap: [376, 104],
}
const OUTLET_PRESSURE: LabelEntry = {
  textId: 't986',
  tag: 'pgc',
  field: 'value',
  card: 'above',
  at: [410, 70],
  sensor: 'P',
  tap: [410, 104],
}
