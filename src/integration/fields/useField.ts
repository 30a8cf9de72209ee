import { useCallback, useSyncExternalStore } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { useEditorParts } from './useEditor'

/**
 * The value and the error of one field of the form around it. Not `useController`: that copies the
 * whole form for each field that is drawn, and shows the first value again in one that is emptied.
 */
export function useField<Value>(name: string) {
  const { subscribe, getFieldState, setValue, clearErrors } = useFormContext()
  const { noteEdit } = useEditorParts()
  // Each edit hands a whole row fresh copies of its values; only computed ones are compared.
  const value = useWatch({ name, exact: true, compute: (held: Value | undefined) => held })
  const watchError = useCallback(
    (callback: () => void) =>
      subscribe({ name, exact: true, formState: { errors: true }, callback }),
    [subscribe, name],
  )
  const message = useSyncExternalStore(watchError, () => getFieldState(name).error?.message)

  return {
    value,
    message,
    change(changed: Value) {
      setValue(name, changed)
      if (message) clearErrors(name)
      noteEdit()
    },
  }
}
