import type { TFunction } from 'i18next'
import { EMPTY_VALUE } from '@/lib/text'
import type { Point } from '../pictures/drawing'
import type { SensorKind } from '../pictures/piping'
import { readSchematicValue } from '../rules/lookups'
import type { StatusRecord } from '../rules/statusRecord'

export type SchematicRecord = Pick<
  StatusRecord,
  | 'parameters'
  | 'type'
  | 'stype'
  | 'value'
  | 'cntlByTemp'
  | 'ambient'
  | 'returnt'
  | 'supplyt'
  | 'fanstatus'
>

type Field = Exclude<keyof SchematicRecord, 'parameters'>

/** A line of a schematic's table: one value, and the place in the diagram that it belongs to. */
export interface LabelEntry {
  /** A message key, or several whose texts are joined. */
  textId: string | string[]
  /** Fills the message's `number`. */
  number?: number
  tag?: string
  /** Stands in when the tag has no value. Without a tag it is shown as the unit wrote it. */
  field?: Field
  card: 'above' | 'below'
  /** Where the card's leader ends. */
  at: Point
  /** Drawn at `at`, and joined to its pipe or vessel at `tap`. */
  sensor?: SensorKind
  tap?: Point
}

const JOINT = ' , '

/** What the card of an entry says. */
export function schematicLabel(record: SchematicRecord, entry: LabelEntry, t: TFunction) {
  const { textId, number, tag, field } = entry
  const label = [textId]
    .flat()
    .map((key) => t(key, { number }))
    .join(JOINT)
  const fieldText = field && record[field]
  if (!tag) return { label, value: fieldText }

  const [value, ...words] = readSchematicValue(tag, record, fieldText)?.trim().split(' ') ?? []
  const symbol = words.join(' ')
  if (record.type !== 'RECE' || tag !== 'prec') return { label, value, symbol }

  const temperature = readSchematicValue('trec', record) || EMPTY_VALUE
  return { label, value: `${value || EMPTY_VALUE}${symbol}${JOINT}${temperature}` }
}
