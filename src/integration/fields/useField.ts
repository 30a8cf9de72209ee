import { useCallback, useSyncExternalStore } from 'react'
import { useFormContext } from 'react-hook-form'
import { useEditorParts } from './useEditor'

/**
 * What the form around it holds under a name: the caller is drawn again when that is replaced. Not
 * `useWatch`: while anything watches, the library copies the whole form twice for every key.
 */
export function useFormValue<Value>(name: string): Value | undefined {
  const { getValues } = useFormContext()
  return useSyncExternalStore(useEditorParts().watchValues, () => getValues(name))
}

/**
 * The value and the error of one field of the form around it. Not `useController`: that copies the
 * whole form for each field that is drawn, and shows the first value again in one that is emptied.
 */
export function useField<Value>(name: string) {
  const { subscribe, getFieldState } = useFormContext()
  const setField = useSetField()
  const value = useFormValue<Value>(name)
  const watchError = useCallback(
    (callback: () => void) =>
      subscribe({ name, exact: true, formState: { errors: true }, callback }),
    [subscribe, name],
  )
  const message = useSyncExternalStore(watchError, () => getFieldState(name).error?.message)

  return { value, message, change: (changed: Value) => setField(name, changed) }
}

/** Gives the one way to edit a field. The edit takes the field's error away. */
export function useSetField() {
  const { setValue, getFieldState, clearErrors } = useFormContext()
  const { noteEdit } = useEditorParts()
  return (name: string, value: unknown) => {
    setValue(name, value)
    if (getFieldState(name).error) clearErrors(name)
    noteEdit()
  }
}
