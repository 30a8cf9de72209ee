export interface RowRange {
  first: number
  last: number
}

interface ListState {
  loadedCount: number
  totalCount: number
  minimumBatchSize?: number
}

/**
 * The rows to ask for while these are in view, if any. The loaded rows are the start of the list,
 * so the missing ones are always one run.
 */
export function loadRange(
  visible: RowRange,
  { loadedCount, totalCount, minimumBatchSize }: ListState,
): RowRange | undefined {
  const ahead = minimumBatchSize ?? 15
  const batchSize = minimumBatchSize ?? 10
  const first = Math.max(loadedCount, visible.first - ahead)
  const needed = Math.min(totalCount - 1, visible.last + ahead)
  if (first > needed) return undefined
  const last = Math.min(totalCount - 1, Math.max(needed, first + batchSize - 1))
  return { first: Math.max(loadedCount, Math.min(first, last - batchSize + 1)), last }
}
