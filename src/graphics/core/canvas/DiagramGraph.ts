import {
  BaseGraph,
  type Cell,
  type CellStateStyle,
  ConnectionHandler,
  constants,
  ImageBox,
  InternalEvent,
  PanningHandler,
  RubberBandHandler,
  registerDefaultEdgeMarkers,
  registerDefaultEdgeStyles,
  registerDefaultPerimeters,
  registerDefaultShapes,
  SelectionCellsHandler,
  SelectionHandler,
} from '@maxgraph/core'
import { isDeepEqual } from '@/lib/equality'
import { createUuid } from '@/lib/uuid'
import { CellTooltips } from './CellTooltips'
import { isIconCell, styleEntryOf, toDrawnStyle, withStyleEntries } from './cellStyles'
import { DEFAULT_CANVAS_FONT_SIZE } from './labelDefaults'
import { MeasuringRenderer } from './measuring'
import { svgAddress } from './svgPictures'
import './canvas.css'

const DEFAULT_VERTEX_STYLE = {
  strokeColor: '#000',
  fillColor: '#FFFFFF',
  fontSize: Number(DEFAULT_CANVAS_FONT_SIZE),
  strokeWidth: 0.5,
}

/** As on the node graph. */
const STALE_STYLE = {
  dashed: true,
  strokeColor: '#FFAA00',
  strokeWidth: 3,
  fontStyle: constants.FONT_STYLE_MASK.ITALIC,
}

const PLUGINS = [
  CellTooltips,
  SelectionCellsHandler,
  ConnectionHandler,
  SelectionHandler,
  PanningHandler,
  RubberBandHandler,
]

/** An editor knows which cells show a point, and gives their copies the same point. */
interface LabelKeeper {
  isLabel: (cellId: string) => boolean
  onPaste: (originalId: string, copyId: string) => void
}

/** The library's graph as our drawings need it. Labels stay plain text: their names come from outside. */
export class DiagramGraph extends BaseGraph {
  labels?: LabelKeeper
  private staleLabels: ReadonlySet<unknown> = new Set()
  private raisedLabels: readonly string[] = []

  constructor(container: HTMLElement) {
    super({ container, plugins: PLUGINS, cellRenderer: new MeasuringRenderer() })
    // A counted id could be that of a deleted cell, which a stored rule may still name.
    this.model.createId = () => createUuid()

    const vertexStyle = Object.assign(this.stylesheet.getDefaultVertexStyle(), DEFAULT_VERTEX_STYLE)
    this.stylesheet.putCellStyle('labelstyle', vertexStyle)

    // Icons are children that lie outside their label.
    this.setConstrainChildren(false)
    this.setExtendParents(false)
    this.options.collapsedImage = foldControl('M2 4.5h5M4.5 2v5')
    this.options.expandedImage = foldControl('M2 4.5h5')

    // A label is taken by its text, just where the library would begin an arrow.
    const connections = this.getPlugin(ConnectionHandler.pluginId) as ConnectionHandler
    connections.isValidSource = (cell) =>
      this.isValidSource(cell) && !this.labels?.isLabel(cell.id ?? '')

    // Otherwise each change would put the raised labels back into the order of the drawing.
    const keepOrder = this.view.stateValidated.bind(this.view)
    this.view.stateValidated = (state) => {
      if (!this.isRaised(state.cell)) keepOrder(state)
    }

    this.rubberBand.setEnabled(false)
    this.setPanning(true)
    this.panning.useLeftButtonForPanning = true
    this.panning.addListener(InternalEvent.PAN_END, () => this.finishStraightPan())
  }

  get panning() {
    return this.getPlugin(PanningHandler.pluginId) as PanningHandler
  }

  get rubberBand() {
    return this.getPlugin(RubberBandHandler.pluginId) as RubberBandHandler
  }

  get layers(): Cell[] {
    return this.model.getRoot()?.children ?? []
  }

  /** In the order of the document. */
  get allCells(): Cell[] {
    return this.model.getRoot()?.getDescendants() ?? []
  }

  setStyleEntries(cell: Cell, entries: Record<string, string>) {
    this.model.setStyle(cell, withStyleEntries(cell, entries))
  }

  /** A screen's effects may still call on a canvas that was just replaced, so it stays usable, unseen. */
  dispose() {
    const { container } = this
    this.clearSelection()
    this.destroy()
    this.view.rendering = false
    this.container = container
    this.sizeDidChange = () => {}
  }

  /** By their cells' ids. A mark of the moment, and so no part of the drawing. */
  markStaleLabels(ids: ReadonlySet<unknown>) {
    const former = this.staleLabels
    this.staleLabels = ids
    const changed = this.allCells.filter(({ id }) => ids.has(id) !== former.has(id))
    if (changed.length === 0) return
    for (const cell of changed) {
      Object.assign(this.view.getState(cell) ?? {}, { invalid: true, invalidStyle: true })
    }
    this.view.validate()
  }

  /** By their cells' ids, the last on top of all. No part of the drawing either. */
  raiseLabels(ids: readonly string[]) {
    if (isDeepEqual(ids, this.raisedLabels)) return
    this.raisedLabels = ids
    this.view.validate()
    const cells = ids.flatMap((id) => this.model.getCell(id)?.getDescendants() ?? [])
    const states = cells.flatMap((cell) => this.view.getState(cell) ?? [])
    for (const shape of states.flatMap((state) => this.cellRenderer.getShapesForState(state))) {
      shape?.node?.parentNode?.append(shape.node)
    }
  }

  override getCellStyle = (cell: Cell): CellStateStyle => {
    const { stylesheet } = this
    const base = cell.isEdge()
      ? stylesheet.getDefaultEdgeStyle()
      : stylesheet.getDefaultVertexStyle()
    const style = { ...toDrawnStyle(cell), ...(this.staleLabels.has(cell.id) && STALE_STYLE) }
    return this.postProcessCellStyle(stylesheet.getCellStyle(style, base))
  }

  override isCellSelectable = (cell: Cell) =>
    styleEntryOf(cell, 'selectable') !== '0' && !isIconCell(cell)

  override isCellFoldable = (cell: Cell) =>
    styleEntryOf(cell, 'foldable') !== '0' && !cell.children.every(isIconCell)

  protected override registerDefaults() {
    registerDefaultShapes()
    registerDefaultPerimeters()
    registerDefaultEdgeStyles()
    registerDefaultEdgeMarkers()
  }

  /** With its label, an icon too. */
  private isRaised({ id, parent }: Cell) {
    return this.raisedLabels.some((raised) => raised === id || raised === parent?.id)
  }

  /** The library leaves a pan along one axis as a preview, and every later click lands beside its mark. */
  private finishStraightPan() {
    const { panDx, panDy, view } = this
    if (panDx === 0 && panDy === 0) return
    this.panGraph(0, 0)
    view.setTranslate(view.translate.x + panDx / view.scale, view.translate.y + panDy / view.scale)
  }
}

export function isLayerLocked(layer: Cell) {
  return styleEntryOf(layer, 'locked') === '1'
}

function foldControl(sign: string) {
  const picture = `<path d="M.5.5h8v8h-8z${sign}" fill="#fff" stroke="#686868"/>`
  return new ImageBox(svgAddress(9, 9, picture), 9, 9)
}
