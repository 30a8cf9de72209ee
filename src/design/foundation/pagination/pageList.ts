export type PageListItem = number | 'jumpPrev' | 'jumpNext'

/** The buttons between "previous" and "next". */
export function pageList(current: number, count: number, showLessItems = false): PageListItem[] {
  const neighbours = showLessItems ? 1 : 2
  const span = 2 * neighbours
  if (count <= 5 + span) return pagesBetween(1, count)

  const first = Math.max(1, Math.min(current - neighbours, count - span))
  const last = first + span
  const items: PageListItem[] = pagesBetween(first, last)
  if (current - 1 >= span && current !== 3) items.unshift('jumpPrev')
  if (count - current >= span && current !== count - 2) items.push('jumpNext')
  if (first > 1) items.unshift(1)
  if (last < count) items.push(count)
  return items
}

export function pageCount(total: number, pageSize: number) {
  return Math.ceil(total / pageSize)
}

/** The nearest page that exists; page 1 of an empty list. */
export function clampPage(page: number, total: number, pageSize: number) {
  return Math.max(1, Math.min(page, pageCount(total, pageSize)))
}

function pagesBetween(first: number, last: number) {
  return Array.from({ length: last - first + 1 }, (_, offset) => first + offset)
}
