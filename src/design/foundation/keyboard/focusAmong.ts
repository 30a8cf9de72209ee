export type FocusMove = 'first' | 'previous' | 'next' | 'last'

/**
 * Moves the focus among the members of the nearest group, both known by their `data-component`.
 * At either end the focus stays.
 */
export function focusAmong(from: Element, group: string, member: string, move: FocusMove) {
  const memberSelector = `[data-component=${member}]`
  const container = from.closest(`[data-component=${group}]`)
  const members = Array.from(container?.querySelectorAll<HTMLElement>(memberSelector) ?? [])
  const current = from.closest<HTMLElement>(memberSelector)
  const index = current ? members.indexOf(current) : -1
  const target = { first: 0, previous: index - 1, next: index + 1, last: members.length - 1 }[move]
  members[target]?.focus()
}
