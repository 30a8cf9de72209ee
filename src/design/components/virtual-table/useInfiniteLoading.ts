import { useRef } from 'react'
import { loadRange, type RowRange } from './loadRange'

export interface InfiniteLoading {
  /** The rows of the whole list, of which `dataSource` holds the first. */
  totalCount: number
  hasNextPage?: boolean
  isNextPageLoading?: boolean
  /** The least that is asked for, and how many rows ahead loading starts. */
  minimumBatchSize?: number
  onLoadNextPage?: (firstIndex: number, lastIndex: number) => unknown
}

/** Returns the callback to be told which rows are in view. */
export function useInfiniteLoading(settings: InfiniteLoading, loadedCount: number) {
  const lastRequest = useRef('')

  return (visible: RowRange) => {
    if (settings.isNextPageLoading) return
    const range = settings.hasNextPage
      ? loadRange(visible, { ...settings, loadedCount })
      : undefined
    // After a long jump, an owner that loads page by page must be asked again for the same rows.
    const request = range ? `${range.first}-${range.last} of ${loadedCount}` : ''
    if (request === lastRequest.current) return
    lastRequest.current = request
    if (range) settings.onLoadNextPage?.(range.first, range.last)
  }
}
