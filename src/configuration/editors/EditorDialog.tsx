import { type FormEvent, type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { DelayedSpinner } from '@/design/components/page-state/DelayedSpinner'
import { Overlay } from '@/design/components/page-state/Overlay'
import { AnimatedCrossIcon } from '@/design/components/progress/AnimatedIcons'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import type { DialogEditor } from './useDialogEditor'

interface EditorDialogProps {
  editor: DialogEditor
  title: string
  description?: string
  /** On a phone the dialog fills the page. */
  width?: number
  isSaveDisabled?: boolean
  onSubmit: () => void
  children: ReactNode
}

/** A form with Cancel and Save. It is mounted while it is open, so each opening starts afresh. */
export function EditorDialog(props: EditorDialogProps) {
  const { editor, title, description, width = 440, isSaveDisabled, onSubmit, children } = props
  const { t } = useTranslation()
  const form = useId()
  const isWriting = editor.status === 'writing'
  const hasFailed = editor.status === 'failed'

  function submit(event: FormEvent) {
    event.preventDefault()
    // The row may stand in a wizard's form, which would take this for its own submit.
    event.stopPropagation()
    if (!isWriting && !isSaveDisabled) onSubmit()
  }

  return (
    <Modal
      isOpen
      onClose={editor.close}
      // The second half of a double click on the row would land there.
      shouldCloseOnOverlayClick={false}
      fillsPhone
      style={{ content: { width, maxWidth: '100%' } }}
      styles={{ contentContainer: { position: 'relative', display: 'flex', padding: 0 } }}
      header={<Modal.Header {...{ title, description }} />}
      actionButtons={[
        { variant: 'secondary', children: t('t45'), disabled: isWriting, onClick: editor.close },
        {
          variant: 'primary',
          children: t('t266'),
          type: 'submit',
          form,
          disabled: isWriting || isSaveDisabled,
          keepsFocus: true,
          onClick: (event) => event.detail > 1 && event.preventDefault(),
        },
      ]}
    >
      <ScrollingForm id={form} noValidate onSubmit={submit}>
        {children}
      </ScrollingForm>
      {(isWriting || hasFailed) && <EditorBusyOverlay hasFailed={hasFailed} />}
    </Modal>
  )
}

/** It scrolls by itself, so that the overlay beside it covers whatever is in view. */
const ScrollingForm = styled('form')`
  flex: 1;
  overflow: auto;
  padding: ${({ theme }) => theme.spacing.md}px;
`

/** Covers the content of a dialog, which has to be positioned. */
export function EditorBusyOverlay({ hasFailed }: { hasFailed?: boolean }) {
  return (
    <Overlay transparent cursor="progress" testId="editor-busy-overlay">
      <Div position="relative" size={64} display="flex" alignItems="center" justifyContent="center">
        {hasFailed ? <AnimatedCrossIcon show /> : <DelayedSpinner />}
      </Div>
    </Overlay>
  )
}
