import { type EventObject, type GraphDataModel, InternalEvent, UndoManager } from '@maxgraph/core'

/** What the user did to the drawing. What the program does to it, such as a poll's texts, is left out. */
export class EditHistory {
  private readonly manager = new UndoManager()
  private isRecording = true

  constructor(
    private readonly model: GraphDataModel,
    onEdit: () => void,
  ) {
    model.addListener(InternalEvent.UNDO, (_: unknown, event: EventObject) => {
      if (!this.isRecording) return
      this.manager.undoableEditHappened(event.getProperty('edit'))
      onEdit()
    })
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
    this.manager.undo()
  }

  redo() {
    this.manager.redo()
  }

  clear() {
    this.manager.clear()
  }
}
