/*
 * Three demonstrations of dialogs, each behind a button that opens it. Every component holds the
 * open state itself: the dialog only asks through `onClose`, and the state change is what closes
 * it. The tests find the dialogs by the buttons' names and the titles, and rely on details such as
 * the long log, so these texts and contents are more than decoration.
 */
import { useState } from 'react'
import { Button } from '../buttons/Button'
import { ICON } from '../icons/glyphs'
import { colors } from '../theme/colors'
import { Modal } from './Modal'
import { ModalHeader } from './ModalHeader'

export function Confirmation() {
  const [isOpen, setOpen] = useState(false)
  // Serves the dialog's own requests as well as both buttons, so Cancel and Start do the same
  // here.
  const close = () => setOpen(false)
  return (
    <>
      <Button variant="secondary" onClick={() => setOpen(true)}>
        Start defrost
      </Button>
      <Modal
        isOpen={isOpen}
        onClose={close}
        animationTiming={250}
        header={
          <Modal.Header
            title="Start a defrost?"
            description="Dairy case 3"
            icon={{ glyph: ICON.DEFROST, size: 32 }}
            iconColor={colors.deepBlue[100]}
          />
        }
        actionButtons={[
          { children: 'Cancel', variant: 'secondary', onClick: close },
          { children: 'Start', variant: 'strong', onClick: close },
        ]}
      >
        Cooling stops until the defrost has ended, for at most 45 minutes.
      </Modal>
    </>
  )
}

/**
 * The question is written before the log and yet must lie above it. That works because a dialog
 * enters the page when it opens: the log opens first, the question after it, and the later one is
 * on top.
 */
export function OneOverAnother() {
  // Two separate states, so answering the question leaves the log open underneath.
  const [isLogOpen, setLogOpen] = useState(false)
  const [isAsking, setAsking] = useState(false)
  // A click beside the log does not close it, while Escape and its close button do. Its sixty
  // lines are taller than a small window, which makes the content scroll while the Clear button
  // stays in view.
  return (
    <>
      <Button variant="secondary" onClick={() => setLogOpen(true)}>
        Show log
      </Button>
      <Modal
        isOpen={isAsking}
        onClose={() => setAsking(false)}
        header={<ModalHeader title="Clear the log?" showCloseButton={false} />}
        actions={
          <Button block variant="primary" onClick={() => setAsking(false)}>
            Keep it
          </Button>
        }
      >
        The entries cannot be brought back.
      </Modal>
      <Modal
        isOpen={isLogOpen}
        onClose={() => setLogOpen(false)}
        shouldCloseOnOverlayClick={false}
        header={<ModalHeader title="Event log" compactView icon={{ glyph: ICON.EVENT_LOG }} />}
        actionButtons={[{ children: 'Clear', variant: 'strong', onClick: () => setAsking(true) }]}
      >
        {Array.from({ length: 60 }, (_, minute) => (
          <p key={minute}>Minute {minute}: the suction pressure is within its limits.</p>
        ))}
      </Modal>
    </>
  )
}

export function FullPage() {
  // Starts closed, so the dialog is not in the page until the first click.
  const [isOpen, setOpen] = useState(false)
  // `fullPageSize` fills the window at any width, unlike `fillsPhone`, which does so only in a
  // narrow one.
  return (
    <>
      <Button variant="secondary" onClick={() => setOpen(true)}>
        Open wizard
      </Button>
      <Modal
        fullPageSize
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        header={<ModalHeader title="Refrigeration layout" />}
      >
        A wizard takes the whole window.
      </Modal>
    </>
  )
}
