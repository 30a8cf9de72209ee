import { type Cell, InternalEvent } from '@maxgraph/core'
import { type Drawing, readDrawing } from '@/unit/graphics/drawing/drawing'
import { decodeGraphXml, isEncodedGraphXml } from '@/unit/graphics/drawing/encoding'
import { writeNodeGraphModelXml } from '@/unit/graphics/drawing/nodeGraphModel'
import { parseNodeList } from '@/unit/graphics/model/graphNode'
import type { Rule } from '@/unit/graphics/model/Rules'
import { findRuleByShapeId } from '@/unit/graphics/points/pointRules'
import { getLoadingIconSvg } from '../viewer/statusIcons'
import { findBackground, showBackground, showGrid } from './background'
import { CellClipboard } from './CellClipboard'
import { CellPointer, type MappingHandler } from './CellPointer'
import { DiagramGraph, isLayerLocked } from './DiagramGraph'
import { attributesOf, toCellTree, writeCellTree } from './drawingCells'
import { makePointDropSource, ShapeSidebar } from './dropSources'
import { EditHistory } from './EditHistory'
import { KeyedTimers } from './KeyedTimers'
import { NUDGES } from './keys'
import { listenToKeysAndZoom, listenToMouseButton } from './keysAndZoom'
import {
  type CellTextUpdate,
  fillEntries,
  fitToLabel,
  fontColorEntries,
  showIcons,
  showLabel,
  showLiveText,
  stepFontSize,
} from './liveLabels'
import { Fitting, fitAhead } from './viewport'

/** The screens take the library's types from here. */
export type CanvasCell = Cell

/** "edit" is each step of the history: done, undone or redone. */
type CanvasEvent = 'edit' | 'selection' | 'mouseButton'

interface PointDrop {
  /** The element that is dragged. */
  container: HTMLElement
  value: string
  createRule: (label: Cell) => void
}

/** One drawing on one element of the page, and all that the screens do with it. */
export class GraphCanvas {
  /** As plain graph-model XML. */
  xml = ''
  /** Why `xml` could not be drawn. */
  drawError: unknown
  /** `applyGraph` applies these three. */
  lock = true
  tooltip = true
  grid = true
  /** Where the count of the zoom buttons starts. */
  zoomFactor = 1.2
  /** The scale that zoom gestures go on from. */
  cumulativeZoomFactor = 1
  isMouseDown = false

  readonly graph: DiagramGraph
  readonly history: EditHistory
  readonly pointer: CellPointer
  readonly fitting: Fitting
  /** They end with the drawing. */
  readonly timers = new KeyedTimers()

  private readonly lifetime = new AbortController()
  private readonly events = new EventTarget()
  private readonly fittedLabels = new WeakSet<Cell>()
  private modelAttributes: Drawing['attributes']
  private sbGraph?: ShapeSidebar
  private onDeleteCells: (cells: Cell[]) => void = () => {}

  /** Draws nothing yet. Fails for a text that cannot be decoded. */
  constructor(
    readonly container: HTMLElement,
    xml = '',
  ) {
    this.xml = toPlainModel(xml)
    // It takes the focus from a field on a click, and after the clipboard's own field.
    container.tabIndex = -1
    Object.assign(container.style, { overflow: 'hidden', outline: 'none', userSelect: 'none' })
    this.graph = new DiagramGraph(container)
    this.history = new EditHistory(this.graph.model, () => this.tell('edit'))
    this.pointer = new CellPointer(this.graph)
    this.fitting = new Fitting(this.graph)
    new CellClipboard(this.graph, this.lifetime.signal)
    this.listen()
  }

  destroy() {
    this.lifetime.abort()
    this.timers.stopAll()
    this.pointer.clearHighlights()
    this.sbGraph?.destroy()
    this.graph.dispose()
  }

  /** Gives the call that ends it. */
  watch(event: CanvasEvent, listener: () => void) {
    this.events.addEventListener(event, listener, { signal: this.lifetime.signal })
    return () => this.events.removeEventListener(event, listener)
  }

  // Loading and showing

  /** Takes every form that a view's drawing can have. Fails for a text that cannot be decoded. */
  setContent(text: string, { isFitted = false } = {}) {
    this.xml = toPlainModel(text)
    return this.draw(isFitted)
  }

  draw(isFitted = false) {
    this.timers.stopAll()
    this.pointer.clearHighlights()
    this.drawError = undefined
    try {
      this.load(readDrawing(this.xml), isFitted)
    } catch (error) {
      console.error('Error in draw', error)
      this.drawError = error
      this.load({ cells: [] })
    }
    return this
  }

  applyGraph() {
    return this.enableTooltip(this.tooltip)
      .lockGraph(this.lock)
      .sendBackgroundImageToBackward()
      .fitGraph()
      .gridGraph(this.grid)
  }

  /** Draws every cell anew. No change of the model needs it. */
  refresh() {
    this.graph.refresh()
    return this
  }

  lockGraph(isLocked: boolean) {
    this.lock = isLocked
    this.graph.setEnabled(!isLocked)
    this.graph.panning.ignoreCell = isLocked
    if (isLocked) this.graph.clearSelection()
    return this
  }

  enableTooltip(isOn: boolean) {
    this.tooltip = isOn
    this.graph.setTooltips(isOn)
    return this
  }

  gridGraph(isOn: boolean) {
    this.grid = isOn
    showGrid(this.container, isOn)
    return this
  }

  fitGraph() {
    this.fitting.fit()
    return this
  }

  zoomIn() {
    this.graph.zoomIn()
    return this
  }

  zoomOut() {
    this.graph.zoomOut()
    return this
  }

  getGraph() {
    return this.graph
  }

  getCell(id: string): Cell | undefined {
    return this.graph.model.getCell(id) ?? undefined
  }

  /** As they were loaded. The label of a unit's file has the address of its point among them. */
  getCellAttributes(cell: Cell) {
    return attributesOf(cell)
  }

  getMxCells(): Record<string, Cell> {
    return this.graph.model.cells ?? {}
  }

  /** On one line, and without the status icons. */
  getGraphXml() {
    return writeCellTree(this.graph.model.getRoot() as Cell, this.modelAttributes)
  }

  // Editing

  undo() {
    this.history.undo()
    return this.finishStep()
  }

  redo() {
    this.history.redo()
    return this.finishStep()
  }

  nudge(keyCode: number) {
    const [dx, dy] = NUDGES[keyCode] ?? []
    const cells = this.graph.getMovableCells(this.graph.getSelectionCells())
    if (cells.length > 0) this.graph.moveCells(cells, dx, dy)
    return this
  }

  deleteCells() {
    const cells = this.graph.getDeletableCells(this.graph.getSelectionCells())
    if (cells.length === 0) return this
    this.graph.removeCells(cells)
    this.onDeleteCells(cells)
    return this
  }

  /** Also from a locked drawing, and no step of the history. */
  removeCell(cell: Cell) {
    this.history.unrecorded(() => this.graph.model.remove(cell))
    return this
  }

  setOnDeleteHandler(handler: (cells: Cell[]) => void) {
    this.onDeleteCells = handler
    return this
  }

  /** Gives the call that ends it. */
  createSelectHandler(handler: (selected: Cell[]) => void) {
    return this.watch('selection', () => handler(this.graph.getSelectionCells()))
  }

  setFillColor(fillColor: string) {
    const { graph } = this
    this.history.duringGesture('fill', () => {
      for (const cell of graph.getSelectionCells()) graph.setStyleEntries(cell, { fillColor })
    })
    return this
  }

  /** Puts the basic shapes into the element, in place of an earlier strip. */
  sidebar(element: HTMLElement) {
    if (this.graph.destroyed) return this
    this.sbGraph?.destroy()
    this.sbGraph = new ShapeSidebar(this.graph, element)
    return this
  }

  /** Makes an element a source of labels. Gives the call that ends it. */
  createRule({ container, value, createRule }: PointDrop) {
    return makePointDropSource(this.graph, container, value, (label) => {
      this.setSvgIconsInCell(label, [getLoadingIconSvg()])
      createRule(label)
    })
  }

  // Labels. Texts and icons follow the live values, so they are no steps of the history.

  setTextsInGraph(updates: readonly CellTextUpdate[], { keepsSizes = false } = {}) {
    this.history.unrecorded(() => {
      for (const update of updates) {
        const cell = this.getCell(update.cellId)
        if (!cell) continue
        showLiveText(this.graph, cell, update)
        if (keepsSizes) continue
        this.fittedLabels.add(cell)
        fitToLabel(this.graph, cell)
      }
    })
    return this
  }

  setLabelCell(cell: Cell, text: string) {
    this.history.unrecorded(() => showLabel(this.graph, cell, text))
    return this
  }

  setSvgIconsInCell(cell: Cell | null | undefined, svgs?: readonly string[]) {
    if (cell) this.history.unrecorded(() => showIcons(this.graph, cell, svgs))
    return this
  }

  setCellFontSize(cell: Cell, fontSize: string | number) {
    this.graph.setStyleEntries(cell, { fontSize: String(fontSize) })
    return this
  }

  setFontColor(cell: Cell, color?: string) {
    this.graph.setStyleEntries(cell, fontColorEntries(color))
    return this
  }

  setBackgroundColor(cell: Cell, isSelected: boolean, color?: string) {
    this.graph.setStyleEntries(cell, fillEntries(isSelected, color))
    return this
  }

  /** The size also goes into each label's rule, or the next poll would take it back. */
  changeFontSize(isIncrease: boolean, rules: readonly Rule[]) {
    const { graph } = this
    this.history.unrecorded(() => {
      for (const cell of graph.allCells) {
        // Its label may have no text yet.
        const rule = findRuleByShapeId(rules, cell.id ?? '')
        if (!rule && !cell.value) continue
        const fontSize = stepFontSize(graph, cell, isIncrease ? 1 : -1)
        rule?.setStyles('fontSize', fontSize)
      }
    })
    return this
  }

  // Background

  getBackgroundCell() {
    return findBackground(this.graph)
  }

  /** `image` is a short data address. */
  setBackgroundImage(
    image: string | null | undefined,
    width: number,
    height: number,
    keepsGeometry = false,
  ) {
    if (image) showBackground(this.graph, image, [width, height], keepsGeometry)
    return this
  }

  sendBackgroundImageToBackward() {
    const cell = this.getBackgroundCell()
    if (cell && cell.parent?.getIndex(cell) !== 0) {
      this.history.unrecorded(() => this.graph.model.add(cell.parent, cell, 0))
    }
    return this
  }

  // Mapping mode: the pointer outlines the cell under it, and a click hands that cell over.

  setGraphMap(handler: MappingHandler, once = true) {
    this.pointer.startMapping(handler, once)
    return this
  }

  unsetGraphMap() {
    this.pointer.endMapping()
    return this
  }

  /** Leaves an outline that the cell has already as it is. */
  highlightMxCell(cell: Cell, color?: string) {
    this.pointer.highlight(cell, color)
    return this
  }

  unHighlightMxCell(cell: Cell) {
    this.pointer.unHighlight(cell)
    return this
  }

  private load(drawing: Drawing, isFitted = false) {
    const { graph } = this
    const root = toCellTree(drawing)
    graph.resetViewOnRootChange = !isFitted
    if (isFitted) fitAhead(graph, root)
    this.history.unrecorded(() => graph.model.setRoot(root))
    this.history.clear()
    this.modelAttributes = drawing.attributes
    graph.setDefaultParent(graph.layers.find((layer) => !isLayerLocked(layer)) ?? null)
  }

  /** A step brings back a label's size of that time, while its text has moved on. */
  private finishStep() {
    const { graph } = this
    this.history.unrecorded(() => {
      for (const cell of graph.allCells) if (this.fittedLabels.has(cell)) fitToLabel(graph, cell)
    })
    this.tell('edit')
    return this
  }

  private tell(event: CanvasEvent) {
    this.events.dispatchEvent(new Event(event))
  }

  private listen() {
    const { container, graph } = this
    const { signal } = this.lifetime
    listenToMouseButton(container, signal, (isDown) => {
      if (this.isMouseDown === isDown) return
      this.isMouseDown = isDown
      this.fitting.isSettled = true
      this.tell('mouseButton')
    })
    listenToKeysAndZoom(this, signal)
    graph.getSelectionModel().addListener(InternalEvent.CHANGE, () => this.tell('selection'))
  }
}

function toPlainModel(text: string) {
  const nodes = parseNodeList(text)
  if (nodes) return writeNodeGraphModelXml(nodes)
  const isEncoded = isEncodedGraphXml(text)
  return decodeGraphXml(text, isEncoded, isEncoded, isEncoded)
}
