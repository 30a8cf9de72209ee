import type { NumberEntry } from './enumerations'

const NUMBER_FIELDS = ['address', 'min', 'def', 'max'] as const

type NumberRow = Partial<Record<(typeof NUMBER_FIELDS)[number], NumberEntry>>

export function isWrongNumber(entry: NumberEntry | undefined) {
  return typeof entry === 'string' && entry !== ''
}

/** The paths of the fields in which no number was typed. No file may be written of them. */
export function findWrongNumbers(lists: Record<string, readonly NumberRow[]>) {
  return Object.entries(lists).flatMap(([name, rows]) =>
    rows.flatMap((row, position) =>
      NUMBER_FIELDS.filter((field) => isWrongNumber(row[field])).map(
        (field) => `${name}[${position}].${field}`,
      ),
    ),
  )
}
