/*
 * Puts a button in the row that opens the staging pattern in a modal, loaded on demand and mounted
 * only while open. If loading fails, the dialog state is closed again, so the button can be
 * pressed anew.
 */
import { LazyDialog } from '@/runtime/routing/LazyPart'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { ControlLine } from '../../rows/rowLayout'
import type { EditorProps } from '../../rows/rowTypes'
import { RowButton } from '../RowButton'
import { useDialogEditor } from '../useDialogEditor'

const StagingPatternModal = lazyComponent(
  async () => (await import('./StagingPatternModal')).StagingPatternModal,
)

/** Shows a suction group's number of steps, and opens its pattern. */
export function StagingPatternButton({ item, htmlId, getList }: EditorProps) {
  // Only the open state is used, because the modal does its own reading and saving.
  const { isOpen, open, close } = useDialogEditor()
  return (
    <ControlLine>
      <RowButton id={htmlId} onClick={open}>
        {item.value}
      </RowButton>
      {isOpen && (
        <LazyDialog onFailure={close}>
          <StagingPatternModal item={item} unit={getList().unit} onClose={close} />
        </LazyDialog>
      )}
    </ControlLine>
  )
}
