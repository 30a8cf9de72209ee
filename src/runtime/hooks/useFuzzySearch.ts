import { matchSorter } from 'match-sorter'
import { useCallback, useMemo, useState } from 'react'
import { useDebounce } from '@/design/foundation/hooks/useDebounce'
import { compareLocaleInsensitive } from '@/lib/text'

const TYPING_PAUSE = 500

/** For those that match equally well. */
const baseSort = (a: { rankedValue: string }, b: { rankedValue: string }) =>
  compareLocaleInsensitive(a.rankedValue, b.rankedValue)

/**
 * Ranks the items by a search text, best match first. The hook works on its own copy, which follows
 * `items` only when their number changes (so a list built anew at each render costs nothing);
 * after any other change, hand the list to `updateInitData`.
 */
export function useFuzzySearch<Item>(items: Item[] = [], keys: readonly (keyof Item & string)[]) {
  const [copy, updateInitData] = useState(items)
  const [itemCount, setItemCount] = useState(items.length)
  if (items.length !== itemCount) {
    setItemCount(items.length)
    updateInitData(items)
  }

  const [searchValue, setSearchValue] = useState('')
  const onSearchInputChange = useCallback(
    (event: { target: { value: string } }) => setSearchValue(event.target.value),
    [],
  )

  // Phones add a blank behind a suggested word.
  const wanted = searchValue.trim()
  const query = useDebounce(wanted, TYPING_PAUSE)
  const keyList = keys.join()
  const ranked = useMemo(
    () => (query ? matchSorter(copy, query, { keys: keyList.split(','), baseSort }) : copy),
    [copy, query, keyList],
  )

  return { data: wanted ? ranked : copy, searchValue, onSearchInputChange, updateInitData }
}
