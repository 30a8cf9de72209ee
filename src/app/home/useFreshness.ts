import { useEffect, useEffectEvent, useState } from 'react'
import { useUnitPreferences } from '@/runtime/site/UnitProvider'
import { formatTime } from '@/unit/site/preferences'

export interface TileRead<Row> {
  /** Absent until the first reply. */
  data: readonly Row[] | undefined
  error: unknown
  isValidating: boolean
  /** Settles when `data` is fresh, or `error` says that it is not. */
  onRefreshClick: () => Promise<unknown>
}

/** When a tile's rows were last read, and the refresh that its button starts. */
export function useFreshness({ data, error, isValidating, onRefreshClick }: TileRead<unknown>) {
  const { timeFormat } = useUnitPreferences()
  const [time, setTime] = useState<number>()
  // Rows that are there from the start come from the cache, and may be hours old.
  const [isRefreshing, setRefreshing] = useState(data !== undefined)

  const read = useEffectEvent(onRefreshClick)
  useEffect(() => {
    if (isRefreshing) read().finally(() => setRefreshing(false))
  }, [isRefreshing])

  useEffect(() => {
    if (data && !error && !isValidating && !isRefreshing) setTime(Date.now())
  }, [data, error, isValidating, isRefreshing])

  return {
    updatedAt: time ? formatTime(timeFormat, time) : '',
    isRefreshing,
    refresh: () => setRefreshing(true),
  }
}
