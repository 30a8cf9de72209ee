/*
 * Copies, cuts and pastes cells of a diagram through the browser's clipboard events. Copying
 * clones the chosen cells into a model of their own and writes that as text; pasting reads such
 * text back and imports it layer by layer. The last text and a running offset are shared between
 * the two, so that repeated pastes do not cover each other. Listeners end with the abort signal
 * given to the constructor.
 */
import { type Cell, Client, cellArrayUtils, GraphDataModel } from '@maxgraph/core'
import { readDrawing } from '@/unit/graphics/drawing/drawing'
import { NOT_AVAILABLE_TEXT } from '@/unit/graphics/model/graphNode'
import { type DiagramGraph, isLayerLocked } from './DiagramGraph'
import { toCellTree, writeCellTree } from './drawingCells'
import { isKeyForCanvas } from './keys'
import { scrollIntoView } from './viewport'

const COMMAND_KEYS = Client.IS_MAC ? [224, 91, 93] : [224, 17]

/**
 * Cells travel as the text of a drawing. A page on plain HTTP reaches the clipboard only through the
 * browser's own copy and paste in a field, so a hidden one has the focus while the command key is down.
 */
export class CellClipboard {
  private readonly field = document.createElement('textarea')
  private lastText = ''
  /**
   * Distance in graph units, to the right and down, at which the latest paste landed. The next
   * paste of the same text adds one grid step first.
   */
  private offset = 0

  constructor(
    private readonly graph: DiagramGraph,
    private readonly signal: AbortSignal,
  ) {
    const { container } = graph
    // Nearly invisible but still rendered, because an element with display none cannot take the
    // focus.
    this.field.style.cssText = 'position:absolute;left:10px;top:10px;width:1px;height:1px;opacity:0'
    this.field.setAttribute('aria-hidden', 'true')
    this.field.tabIndex = -1
    document.addEventListener('keydown', (event) => this.showField(event), { signal })
    document.addEventListener('keyup', (event) => this.hideField(event), { signal })
    // The field sits inside the container while in use, so its clipboard events bubble up to these
    // listeners.
    container.addEventListener('copy', (event) => this.copy(event), { signal })
    container.addEventListener('cut', (event) => this.cut(event), { signal })
    container.addEventListener('paste', (event) => this.paste(event), { signal })
    signal.addEventListener('abort', () => this.field.remove())
  }

  private showField(event: KeyboardEvent) {
    const { graph, field } = this
    if (!COMMAND_KEYS.includes(event.keyCode) || !graph.isEnabled() || graph.isMouseDown) return
    if (!isKeyForCanvas(event, graph.container)) return
    // A held key may repeat its keydown, and appending the field again would move it and cost it
    // the focus.
    if (!field.isConnected) graph.container.append(field)
    // The space gives select() something to select.
    field.value = ' '
    field.focus({ preventScroll: true })
    field.select()
  }

  private hideField({ keyCode }: KeyboardEvent) {
    if (!COMMAND_KEYS.includes(keyCode) || !this.field.isConnected) return
    // Focus goes back before the field is removed; otherwise it would fall to the page body and
    // the canvas would lose its keys.
    if (document.activeElement === this.field) this.graph.container.focus({ preventScroll: true })
    this.field.remove()
  }

  private copy(event: ClipboardEvent) {
    const { graph } = this
    if (!graph.isEnabled() || graph.isSelectionEmpty()) return
    this.hand(event, graph.getSelectionCells())
    // The first paste then lands one grid step away from the original, since pasteText adds the
    // step before importing.
    this.offset = 0
  }

  private cut(event: ClipboardEvent) {
    const { graph } = this
    if (!graph.isEnabled() || graph.isSelectionEmpty()) return
    // Copied first: a removed cell no longer knows where it lay.
    this.hand(event, graph.getDeletableCells(graph.addAllEdges(graph.getSelectionCells())))
    graph.removeCells()
    // One step back, so the first paste adds up to 0 and puts the cells where they were cut.
    this.offset = -graph.gridSize
  }

  private hand(event: ClipboardEvent, cells: Cell[]) {
    const { graph } = this
    const topmost = new Set(cellArrayUtils.getTopmostCells(cells))
    // Filtering allCells gives the copies the order of the drawing, not the order in which they
    // were selected. Descendants of a chosen cell are left out, as they come along with its clone.
    const originals = graph.allCells.filter((cell) => topmost.has(cell))
    const model = new GraphDataModel()
    const root = model.getRoot() as Cell
    graph.cloneCells(originals).forEach((copy, index) => {
      const original = originals[index] as Cell
      this.makeAbsolute(copy, original)
      // The original id travels in the text, so that importLayers can tell the labels which cell
      // each copy came from.
      copy.id = original.id
      // Pasted into another view it has no point, and would show this moment's value for ever.
      if (graph.labels?.isLabel(original.id ?? '')) copy.value = NOT_AVAILABLE_TEXT
      model.add(root.getChildAt(0), copy)
    })
    this.lastText = writeCellTree(root)
    event.clipboardData?.setData('text/plain', this.lastText)
    // Without this the browser would go on to copy the field's own selection over the drawing.
    event.preventDefault()
  }

  /** A shape that is placed relative to its parent leaves that parent behind. */
  private makeAbsolute({ geometry, vertex }: Cell, original: Cell) {
    const { view } = this.graph
    const shown = view.getState(original)
    if (!vertex || !geometry?.relative || !shown) return
    geometry.relative = false
    geometry.offset = null
    // Turns screen position back into graph units. With shown.x at 300, a scale of 2 and a
    // translate of 50, x becomes 300 / 2 - 50 = 100.
    geometry.x = shown.x / view.scale - view.translate.x
    geometry.y = shown.y / view.scale - view.translate.y
  }

  private paste(event: ClipboardEvent) {
    if (!this.graph.isEnabled()) return
    // Removes the space set by showField, so that the delayed reading below finds pasted text
    // alone.
    this.field.value = ''
    const text = event.clipboardData?.getData('text/plain')
    if (text) {
      event.preventDefault()
      this.pasteText(text.trim())
    } else {
      // Some browsers keep the text from the event, and only put it into the field after it.
      setTimeout(() => this.signal.aborted || this.pasteText(this.field.value.trim()))
    }
  }

  private pasteText(text: string) {
    if (!text) return
    const { graph } = this
    // With a grid of 10, a copy followed by three pastes gives offsets 10, 20 and 30. Text from
    // elsewhere starts at 0.
    this.offset = text === this.lastText ? this.offset + graph.gridSize : 0
    this.lastText = text
    // Other text is ignored, but has already replaced lastText, so the offset run starts anew
    // after it.
    if (!text.startsWith('<mxGraphModel>')) return
    try {
      const cells = this.importLayers(toCellTree(readDrawing(text)).children)
      graph.setSelectionCells(cells)
      if (cells[0]) scrollIntoView(graph, cells[0])
    } catch (error) {
      console.error('Error in paste', error)
    }
  }

  private importLayers(layers: Cell[]) {
    const { graph, offset } = this
    const imported: Cell[] = []
    // A single batch groups the changes to all layers into one update of the model.
    graph.batchUpdate(() => {
      layers.forEach((layer, index) => {
        // Cells from a single layer go to the current default parent. With several, each goes to
        // the layer at the same index, and one with no counterpart is added as a new layer.
        const own = layers.length === 1 ? graph.getDefaultParent() : graph.layers[index]
        const target = own ?? graph.model.add(graph.model.getRoot(), layer.clone())
        if (own && isLayerLocked(own)) return
        const copies = graph.importCells(layer.children, offset, offset, target)
        // Relies on importCells returning the copies in the order of the children, as the two are
        // matched by index.
        layer.children.forEach(({ id }, at) => {
          const copyId = copies[at]?.id
          if (id && copyId) graph.labels?.onPaste(id, copyId)
        })
        imported.push(...copies)
      })
    })
    return imported
  }
}
