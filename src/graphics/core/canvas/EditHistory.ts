import {
  type EventObject,
  type GraphDataModel,
  InternalEvent,
  type UndoableEdit,
  UndoManager,
} from '@maxgraph/core'

const LONGEST_REST_MS = 1000

/** What the user did to the drawing. What the program does to it, such as a poll's texts, is left out. */
export class EditHistory {
  private readonly manager = new UndoManager()
  private isRecording = true
  private gesture?: string
  private latest?: { gesture?: string; at: number }

  constructor(
    private readonly model: GraphDataModel,
    onEdit: () => void,
  ) {
    model.addListener(InternalEvent.UNDO, (_: unknown, event: EventObject) => {
      if (!this.isRecording) return
      this.add(event.getProperty('edit'))
      onEdit()
    })
  }

  /** Makes one step of the changes of a gesture, such as the many colours of a moving chooser. */
  duringGesture(name: string, change: () => void) {
    this.gesture = name
    try {
      this.model.batchUpdate(change)
    } finally {
      this.gesture = undefined
    }
  }

  private add(edit: UndoableEdit) {
    const { gesture, latest, manager } = this
    const goesOn =
      gesture && latest?.gesture === gesture && Date.now() - latest.at < LONGEST_REST_MS
    if (goesOn) manager.history.at(-1)?.changes.push(...edit.changes)
    else manager.undoableEditHappened(edit)
    this.latest = { gesture, at: Date.now() }
  }

  /** One model update that undo passes over. */
  unrecorded(change: () => void) {
    const wasRecording = this.isRecording
    this.isRecording = false
    try {
      this.model.batchUpdate(change)
    } finally {
      this.isRecording = wasRecording
    }
  }

  /** A step outside the drawing. `swap` runs now, and at each undo and redo. */
  record(swap: () => void) {
    this.model.execute({ execute: swap })
  }

  undo() {
    this.latest = undefined
    this.manager.undo()
  }

  redo() {
    this.latest = undefined
    this.manager.redo()
  }

  clear() {
    this.latest = undefined
    this.manager.clear()
  }
}
