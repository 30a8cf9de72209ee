import { createContext, use, useMemo, useState } from 'react'
import { type DefaultValues, type FieldValues, type Path, useForm } from 'react-hook-form'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { type RowScrollers, revealField } from './revealField'

/** What the fields and lists of an editor share beside its form. */
interface EditorParts {
  /** The box in which the form scrolls. */
  scroller: HTMLElement | null
  rowScrollers: RowScrollers
  /** To be called after every edit: the fields learn of it in no other way. */
  noteEdit: () => void
  watchValues: (onChange: () => void) => () => void
}

export const EditorContext = createContext<EditorParts>({
  scroller: null,
  rowScrollers: new Map(),
  noteEdit() {},
  watchValues: () => () => {},
})

/** While the unit is asked about the description. */
export const IsSubmitting = createContext(false)

export const useEditorParts = () => use(EditorContext)

export type Editor<Values extends FieldValues> = ReturnType<typeof useEditor<Values>>

/** The form of an editor, to be drawn in an `EditorFrame`. It is not left unsaved without a question. */
export function useEditor<Values extends FieldValues>(
  defaultValues: Values & DefaultValues<Values>,
) {
  const form = useForm<Values>({ defaultValues })
  const [scroller, setScroller] = useState<HTMLElement | null>(null)
  const [rowScrollers] = useState<RowScrollers>(new Map())
  const [{ watchValues, tellWatchers }] = useState(createWatchers)
  const [hasChanges, setHasChanges] = useState(false)
  const [heldStep, setHeldStep] = useState<{ take: () => void }>()
  useLeaveGuard(hasChanges && 'ask')
  const parts = useMemo(() => {
    function noteEdit() {
      tellWatchers()
      setHasChanges(true)
    }
    return { scroller, rowScrollers, noteEdit, watchValues }
  }, [scroller, rowScrollers, watchValues, tellWatchers])

  return {
    form,
    parts,
    setScroller,
    /** Waits for the user's answer. */
    heldStep,
    dropHeldStep: () => setHeldStep(undefined),

    /** For a step that replaces the values. With unsaved changes, it is taken after a question. */
    askBefore(take: () => void) {
      if (hasChanges) setHeldStep({ take })
      else take()
    },

    noteSaved: () => setHasChanges(false),

    replaceValues(values: Values) {
      setHasChanges(false)
      form.reset(values)
      tellWatchers()
      scroller?.scrollTo(0, 0)
    },

    submit(act: (values: Values) => unknown) {
      form.clearErrors()
      act(form.getValues())
    },

    /** Marks the fields, named as in "alarms[2].bit", and goes to the first. */
    showErrors(errors: readonly { name: string; message: string }[]) {
      const dotted = (name: string) => name.replace(/\[(\d+)]/, '.$1') as Path<Values>
      for (const { name, message } of errors) {
        form.setError(dotted(name), { type: 'custom', message })
      }
      if (errors[0]) revealField(dotted(errors[0].name), rowScrollers)
    },
  }
}

function createWatchers() {
  const watchers = new Set<() => void>()
  return {
    watchValues(onChange: () => void) {
      watchers.add(onChange)
      return () => void watchers.delete(onChange)
    },
    tellWatchers() {
      for (const onChange of watchers) onChange()
    },
  }
}
