/*
 * Finds the current page and page size from the owner's settings, the page held here and the
 * defaults, in that order, and passes on page turns.
 */
import { useState } from 'react'
import { DEFAULT_PAGE_SIZE, type PaginationProps } from '../pagination/Pagination'
import type { PagingRecord } from './tableTypes'

export function usePaging(pagination: PaginationProps | false, rowCount: number) {
  const [heldPage, setHeldPage] = useState<number>()
  const { onChange, ...settings } = pagination || {}
  const current = settings.current ?? heldPage ?? settings.defaultCurrent ?? 1
  const pageSize = settings.pageSize ?? settings.defaultPageSize ?? DEFAULT_PAGE_SIZE
  const record: PagingRecord = pagination ? { ...settings, current, pageSize } : {}

  // A `total` of 0 counts as not given, and the number of rows takes its place.
  return {
    record,
    paging: pagination ? { current, pageSize, total: settings.total || rowCount } : undefined,
    /** Returns the record of the chosen page, also where it is for the owner to turn to it. */
    turnTo(page: number): PagingRecord {
      onChange?.(page, pageSize)
      // The presence of `current` decides, even if it is undefined: the page is then not held
      // here.
      if (!('current' in settings)) setHeldPage(page)
      return { ...record, current: page }
    },
  }
}
