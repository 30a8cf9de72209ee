/*
 * Shows a row's date and time as a box that opens a dialog for changing it. The row's text is
 * parsed on each render, and the result goes to the dialog as its starting clock.
 */
import { LazyDialog } from '@/runtime/routing/LazyPart'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { getWallClock } from '@/unit/menus/wallClock'
import { StatusMark } from '../rows/ListEditInputAddOn'
import { ControlLine } from '../rows/rowLayout'
import type { EditorProps } from '../rows/rowTypes'
import { ConfigurationValueBox, ValueText } from '../rows/ValueBox'
import { useDialogEditor } from './useDialogEditor'

const DateTimeDialog = lazyComponent(async () => (await import('./DateTimeDialog')).DateTimeDialog)

export function ConfigurationDateTimeEditor(props: EditorProps) {
  const { item, htmlId } = props
  // Called before the early return below, since hooks have to run in the same order on each
  // render.
  const editor = useDialogEditor()
  const stored = getWallClock(item)
  // Without a parsed clock there is nothing to edit, so the row stays plain text.
  if (!stored) return <ValueText value={item.value} />

  return (
    <ControlLine>
      <ConfigurationValueBox id={htmlId} value={item.value} onClick={editor.open} />
      <StatusMark status={editor.status} />
      {editor.isOpen && (
        <LazyDialog onFailure={editor.close}>
          <DateTimeDialog {...props} {...{ editor, stored }} />
        </LazyDialog>
      )}
    </ControlLine>
  )
}
