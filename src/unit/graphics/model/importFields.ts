/** Zero, false and the empty text are passed over: stored views rely on the defaults for them. */
export function importFields<Target, Key extends keyof Target>(
  target: Target,
  record: Partial<Pick<NoInfer<Target>, NoInfer<Key>>>,
  keys: readonly Key[],
) {
  for (const key of keys) {
    const value = record[key]
    if (value) target[key] = value
  }
}

/** A stored list comes from a file, which may hold anything in its place. */
export function entriesOf<Entry>(list: readonly Entry[] | undefined): Entry[] {
  return Array.isArray(list) ? list.filter((entry) => entry && typeof entry === 'object') : []
}
