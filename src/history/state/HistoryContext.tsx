import { createContext, type PropsWithChildren, use, useCallback, useMemo, useState } from 'react'
import { isJsonEqual } from '@/lib/equality'
import { useQueryParams } from '@/runtime/hooks/useQueryParams'
import { useUnitPreferences } from '@/runtime/site/UnitProvider'
import { getSelectedPointIds } from '@/unit/history/pointSelection'
import type { HistoryDateRange } from '@/unit/history/samples'
import { convertDrawing, type Drawing, type HistoryFormats } from './drawing'
import { lastDay, parseAddressRange } from './initialRange'

interface HistoryViewState {
  /** Of the fields. The chart has the range of its `drawing`. */
  dateRange: HistoryDateRange
  /** Ids of groups and points. */
  checkedItems: readonly string[]
  openSections: readonly string[]
  filterValue: string
  drawing: Drawing | undefined
}

/** One of the two sets of state that layout, panel and charts work on. */
export interface HistoryView extends HistoryViewState {
  /** The points among `checkedItems`, also when they are too many. */
  selectedItemsToDraw: string[]
  /** Stays the same function. */
  update: (changes: Partial<HistoryViewState>) => void
}

interface HistoryContextValue {
  formats: HistoryFormats
  setFormats: (formats: HistoryFormats) => void
  live: HistoryView
  imported: HistoryView
}

/** For `update`, when the points are no longer those that were ticked and drawn. */
export const NOTHING_CHOSEN = { checkedItems: [], openSections: [], drawing: undefined } as const

const HistoryContext = createContext<HistoryContextValue | null>(null)

export function HistoryContextProvider({ children }: PropsWithChildren) {
  const preferences = useUnitPreferences()
  const [choice, setChoice] = useState({ preferences, formats: preferences })
  if (!isJsonEqual(choice.preferences, preferences))
    setChoice({ preferences, formats: preferences })
  const { formats } = choice
  const setFormats = useCallback(
    (formats: HistoryFormats) => setChoice((choice) => ({ ...choice, formats })),
    [],
  )

  const query = useQueryParams()
  const [s, e] = [query.get('s'), query.get('e')]
  const addressRange = useMemo(() => parseAddressRange(s, e), [s, e])
  const live = useHistoryView(addressRange, formats)
  const imported = useHistoryView(addressRange, formats)

  // A link that is opened in the same tab changes the address without a new start.
  const [followedRange, setFollowedRange] = useState(addressRange)
  if (followedRange !== addressRange) {
    setFollowedRange(addressRange)
    if (addressRange) live.update({ dateRange: addressRange })
  }

  const value = useMemo(
    () => ({ formats, setFormats, live, imported }),
    [formats, setFormats, live, imported],
  )
  return <HistoryContext value={value}>{children}</HistoryContext>
}

export function useHistoryContext() {
  const context = use(HistoryContext)
  if (!context) throw new Error('useHistoryContext must be used within a HistoryContextProvider')
  return context
}

function useHistoryView(firstRange: HistoryDateRange | undefined, formats: HistoryFormats) {
  const [state, setState] = useState<HistoryViewState>(() => ({
    ...NOTHING_CHOSEN,
    dateRange: firstRange ?? lastDay(),
    filterValue: '',
  }))
  const update = useCallback<HistoryView['update']>(
    (changes) => setState((state) => ({ ...state, ...changes })),
    [],
  )
  const { drawing: drawn, checkedItems } = state
  const drawing = useMemo(() => drawn && convertDrawing(drawn, formats), [drawn, formats])
  const selectedItemsToDraw = useMemo(() => getSelectedPointIds(checkedItems), [checkedItems])

  return useMemo(
    (): HistoryView => ({ ...state, drawing, selectedItemsToDraw, update }),
    [state, drawing, selectedItemsToDraw, update],
  )
}
