import { useState } from 'react'
import { useFuzzySearch } from '@/runtime/hooks/useFuzzySearch'
import type { AddressBookEntry } from '@/unit/address-book/entries'

/** Stored sites behind a search field. The store tells of no change: call `reload` after one. */
export function useSiteList(
  readSites: () => AddressBookEntry[],
  searchedFields: readonly (keyof AddressBookEntry)[],
) {
  const [sites, setSites] = useState(readSites)
  const search = useFuzzySearch(sites, searchedFields)
  const isEmpty = sites.length === 0

  return {
    isEmpty,
    matches: search.data,
    searchProps: {
      value: search.searchValue,
      onChange: search.onSearchInputChange,
      disabled: isEmpty,
    },
    reload() {
      const stored = readSites()
      setSites(stored)
      search.updateInitData(stored)
    },
  }
}
