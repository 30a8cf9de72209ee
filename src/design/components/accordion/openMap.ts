/** Section name to open flag. A section that goes away is remembered, in case it comes back. */
export type OpenMap = ReadonlyMap<string, boolean>

/** The same map when it knows every section already. */
export function withNewSections(
  map: OpenMap,
  sections: readonly { name: string; defaultOpen?: boolean }[],
): OpenMap {
  const added = sections
    .filter(({ name }) => !map.has(name))
    .map(({ name, defaultOpen = false }) => [name, defaultOpen] as const)
  return added.length > 0 ? new Map([...map, ...added]) : map
}

export function withToggled(map: OpenMap, name: string, closeOthers = false): OpenMap {
  const others = [...map].map(([other, isOpen]) => [other, isOpen && !closeOthers] as const)
  return new Map(others).set(name, !map.get(name))
}
