/** A field of the record, or a callback that is given the record and the fallback. */
export type RecordAccessor<Row, Fallback, Value = unknown> =
  PropertyKey | ((record: Row, fallback: Fallback) => Value | null | undefined)

export function getRecordValue<Row, Fallback, Value = Fallback>(
  record: Row,
  fallback: Fallback,
  accessor: RecordAccessor<Row, Fallback, Value>,
): Value | Fallback {
  const value =
    typeof accessor === 'function' ? accessor(record, fallback) : fieldOf(record, accessor)
  return (value as Value | null | undefined) ?? fallback
}

/** All rows, depth first. A row with children is listed as a copy without them. */
export function flattenTree<Row extends object>(
  rows: readonly Row[],
  childrenKey = 'children',
): Row[] {
  // Most lists are flat, and some are long and come anew with every poll.
  if (!rows.some((row) => childrenKey in row)) return [...rows]
  return rows.flatMap((row) => {
    if (!(childrenKey in row)) return [row]
    const { [childrenKey]: _, ...own } = row as Record<string, unknown>
    return [own as Row, ...flattenTree(childrenOf(row, childrenKey), childrenKey)]
  })
}

export function childrenOf<Row>(record: Row, childrenKey: string): readonly Row[] {
  const children = fieldOf(record, childrenKey)
  return Array.isArray(children) ? children : []
}

export function fieldOf(record: unknown, field: PropertyKey | undefined): unknown {
  return field === undefined ? undefined : (record as Record<PropertyKey, unknown>)?.[field]
}

/** Keys for React: a key that repeats would leave stale elements in the page. */
export function uniqueIds(keys: readonly (string | number)[]): string[] {
  const counts = new Map<string, number>()
  return keys.map(String).map((key) => {
    const count = counts.get(key) ?? 0
    counts.set(key, count + 1)
    return count === 0 ? key : `${key}#${count}`
  })
}
