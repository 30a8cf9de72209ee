import { createContext, use, useCallback, useMemo, useRef, useState } from 'react'
import { type DefaultValues, type FieldValues, type Path, useForm } from 'react-hook-form'
import { useKeepSessionAlive } from '@/runtime/session/keepAlive'
import { KEEP_ALIVE_INTERVAL } from '@/unit/session/keepAlive'
import { type RowScrollers, revealField } from './revealField'

/** What the fields and lists of an editor share beside its form. */
interface EditorParts {
  /** The box in which the form scrolls. */
  scroller: HTMLElement | null
  rowScrollers: RowScrollers
  noteEdit: () => void
}

export const EditorContext = createContext<EditorParts>({
  scroller: null,
  rowScrollers: new Map(),
  noteEdit() {},
})

/** While the unit is asked about the description. */
export const IsSubmitting = createContext(false)

export const useEditorParts = () => use(EditorContext)

export type Editor<Values extends FieldValues> = ReturnType<typeof useEditor<Values>>

/** The form of an editor, to be drawn in an `EditorFrame`. */
export function useEditor<Values extends FieldValues>(
  defaultValues: Values & DefaultValues<Values>,
) {
  const form = useForm<Values>({ defaultValues })
  const [scroller, setScroller] = useState<HTMLElement | null>(null)
  const [rowScrollers] = useState<RowScrollers>(new Map())
  const noteEdit = useEditsAsActivity()
  const parts = useMemo(
    () => ({ scroller, rowScrollers, noteEdit }),
    [scroller, rowScrollers, noteEdit],
  )

  return {
    form,
    parts,
    setScroller,

    replaceValues(values: Values) {
      form.reset(values)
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

/** An editor sends nothing else, so the session would end in the middle of a long description. */
function useEditsAsActivity() {
  const keepSessionAlive = useKeepSessionAlive()
  const lastSentAt = useRef(Number.NEGATIVE_INFINITY)
  return useCallback(() => {
    if (Date.now() - lastSentAt.current < KEEP_ALIVE_INTERVAL) return
    lastSentAt.current = Date.now()
    keepSessionAlive()
  }, [keepSessionAlive])
}
