import {
  type Cell,
  CellHighlight,
  type CellState,
  InternalEvent,
  type InternalMouseEvent,
} from '@maxgraph/core'
import { styleEntryOf } from './cellStyles'
import type { DiagramGraph } from './DiagramGraph'

export type MappingHandler = (state: CellState) => void

const HOVER_COLOR = '#99ff33'

/** What the pointer does over cells: highlight and choice in mapping mode, and the opening of links. */
export class CellPointer {
  mapping?: { handler: MappingHandler; once: boolean }
  isMouseOnParameterCell = false
  readonly links = new WeakMap<Cell, string>()
  private readonly highlights = new Map<Cell, CellHighlight>()
  private hovered: Cell | null = null
  private pressed: Cell | null = null
  private hasPanned = false

  constructor(private readonly graph: DiagramGraph) {
    graph.addMouseListener({
      mouseMove: (_, event) => this.mapping && !graph.isMouseDown && this.hover(event.getCell()),
      mouseDown: (_, event) => {
        this.pressed = event.getCell()
        this.hasPanned = false
        this.leave()
      },
      mouseUp: (_, event) => this.openLink(event.getCell()),
    })
    InternalEvent.addListener(graph.container, 'pointerleave', () => this.leave())
    graph.panning.addListener(InternalEvent.PAN, () => {
      const { dx, dy } = graph.panning
      this.hasPanned ||= Math.hypot(dx, dy) > graph.tolerance
    })

    // A finger has not hovered before it presses, and the library decides on panning at the press.
    const forcesPanning = graph.panning.isForcePanningEvent.bind(graph.panning)
    graph.panning.isForcePanningEvent = (event) => {
      if (this.mapping) this.applyCursorRule(event.getCell())
      return forcesPanning(event)
    }
    const plainClick = graph.click.bind(graph)
    graph.click = (event) => (this.mapping ? this.choose(event) : plainClick(event))
  }

  startMapping(handler: MappingHandler, once: boolean) {
    this.mapping = { handler, once }
    this.graph.container.style.cursor = this.isMouseOnParameterCell ? 'crosshair' : 'grab'
  }

  endMapping() {
    const { container, panning } = this.graph
    this.mapping = undefined
    this.leave()
    container.style.cursor = 'auto'
    panning.useLeftButtonForPanning = true
    panning.ignoreCell = !this.graph.isEnabled()
  }

  highlight(cell: Cell, color?: string) {
    const state = this.graph.view.getState(cell)
    if (!state || this.highlights.has(cell)) return
    const outline = new CellHighlight(this.graph, color || HOVER_COLOR, 1, false)
    outline.opacity = 100
    outline.highlight(state)
    this.highlights.set(cell, outline)
  }

  unHighlight(cell: Cell) {
    this.highlights.get(cell)?.destroy()
    this.highlights.delete(cell)
  }

  clearHighlights() {
    for (const cell of this.highlights.keys()) this.unHighlight(cell)
  }

  private hover(cell: Cell | null) {
    if (cell === this.hovered) return
    this.leave()
    this.hovered = cell
    if (cell) this.highlight(cell)
    this.applyCursorRule(cell)
  }

  private leave() {
    if (this.hovered) this.unHighlight(this.hovered)
    this.hovered = null
  }

  /** Pictures and empty space are there to be dragged around, everything else to be chosen. */
  private applyCursorRule(cell: Cell | null) {
    const { container, panning } = this.graph
    const isPicture = cell !== null && styleEntryOf(cell, 'shape') === 'image'
    this.isMouseOnParameterCell = cell !== null && !isPicture
    container.style.cursor = this.isMouseOnParameterCell ? 'crosshair' : 'grab'
    panning.useLeftButtonForPanning = !this.isMouseOnParameterCell
    panning.ignoreCell = isPicture
  }

  private choose(event: InternalMouseEvent) {
    const { mapping, pressed } = this
    const state = event.getState()
    this.pressed = null
    // The end of a drag from the point tree comes here too, without a press.
    if (!mapping || !state || !pressed || this.hasPanned) return false
    if (mapping.once) this.endMapping()
    mapping.handler(state)
    return false
  }

  /** The address comes from an imported file or a live value, so it may be a script. */
  private openLink(cell: Cell | null) {
    const address = cell === this.pressed && cell && !this.hasPanned && this.links.get(cell)
    if (address && /^https?:\/\//i.test(address)) window.open(address, '_blank', 'noopener')
  }
}
