import { useCallback } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { followRemoval, type ReferenceField } from '../description/edfDocument'
import type { Option } from '../description/enumerations'

/** One option for each row of a list, following the rows while they are renamed. */
export function useRowOptions(list: 'parameters' | 'dynlists' | 'groups'): Option<string>[] {
  return useWatch({
    name: list,
    compute: (rows: { name?: string; description?: string }[]) =>
      rows.map(({ name, description }, position) => ({
        value: String(position),
        // A row that has no name yet must still be told from the others.
        label: name || description || `#${position + 1}`,
      })),
  })
}

/** Gives what a list calls after a removal, so that `field` in the rows of `list` stays true. */
export function useFollowRemoval(list: 'parameters' | 'alarms', field: ReferenceField) {
  const { getValues, setValue } = useFormContext()
  return useCallback(
    (removed: number) => setValue(list, followRemoval(getValues(list), field, removed)),
    [list, field, getValues, setValue],
  )
}
