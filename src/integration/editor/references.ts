import { useCallback } from 'react'
import { useFormContext } from 'react-hook-form'
import { followRemoval, type ReferenceField } from '../description/edfDocument'

/** Gives what a list calls after a removal, so that `field` in the rows of `list` stays true. */
export function useFollowRemoval(list: 'parameters' | 'alarms', field: ReferenceField) {
  const { getValues, setValue } = useFormContext()
  return useCallback(
    (removed: number) => setValue(list, followRemoval(getValues(list), field, removed)),
    [list, field, getValues, setValue],
  )
}
