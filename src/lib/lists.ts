/** A field that holds nothing, one value, or a list of them. */
export type OneOrMany<T> = T | T[] | '' | null | undefined

export function toArray<T>(value: OneOrMany<T>): T[] {
  if (!value) return []
  return Array.isArray(value) ? value : [value]
}

export function getFirstEntry<T>(record: Readonly<Record<string, T>> | null | undefined): {
  key: string | undefined
  value: T | undefined
} {
  const [key, value] = Object.entries(record ?? {})[0] ?? []
  return { key, value }
}

export function getFirstItemKey(list: readonly object[] | null | undefined): string | undefined {
  return Object.keys(list?.[0] ?? {})[0]
}

/** The items under their keys; keys and items keep the order of the list. */
export function groupBy<T, Key>(items: Iterable<T>, getKey: (item: T) => Key): Map<Key, T[]> {
  const groups = new Map<Key, T[]>()
  for (const item of items) {
    const key = getKey(item)
    const group = groups.get(key)
    if (group) group.push(item)
    else groups.set(key, [item])
  }
  return groups
}

/** Consecutive slices of `size` items; the last one may be shorter. */
export function chunkArray<T>(list: readonly T[], size: number): T[][] {
  return Array.from({ length: Math.ceil(list.length / size) }, (_, index) =>
    list.slice(index * size, (index + 1) * size),
  )
}
