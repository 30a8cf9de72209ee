import type { TextInputProps } from '../../foundation/inputs/TextInput'
import { SearchInput } from '../fields/SearchInput'

/** The filter field above a tree. Its look is the same everywhere, so it cannot be replaced. */
export function TreeViewSearchInput(
  props: Omit<TextInputProps, 'size' | 'styles' | 'startInputAddon'>,
) {
  return (
    <SearchInput
      testId="treeView-search-input"
      {...props}
      addonProps={{ testId: 'treeView-search-inputAddOn' }}
    />
  )
}
