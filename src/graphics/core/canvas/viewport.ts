import { type Cell, Rectangle } from '@maxgraph/core'
import { styleEntryOf } from './cellStyles'
import type { DiagramGraph } from './DiagramGraph'
import { DEFAULT_CANVAS_FONT_SIZE } from './labelDefaults'
import { measureText } from './measuring'

const LARGEST_FIT = 3
const FIT_MARGIN = 2
/** In pixels. Every change of the view draws every cell anew, which so little is not worth. */
const FIT_TOLERANCE = 1
/** A panel that opens or closes takes more. A warning must leave the user's zoom alone. */
const TALLEST_WARNING_PX = 100

type Area = Record<'x' | 'y' | 'width' | 'height', number>

/** Decides when a drawing is fitted anew. */
export class Fitting {
  /** The user is at work, and nothing may move away from under the pointer. */
  isSettled = false
  private last = { width: 0, height: 0, view: '' }

  constructor(private readonly graph: DiagramGraph) {}

  fit() {
    fitDrawing(this.graph)
    this.keepView()
  }

  /** From now on only another size of the container calls for a new fit. */
  keepView() {
    this.last = this.look()
  }

  /** When the labels have grown with their first texts. Those of a silent unit may come late. */
  settle() {
    if (!this.isSettled && this.last.view === this.look().view) this.fit()
    this.isSettled = true
  }

  followSize() {
    const { width, height } = this.look()
    const isOtherHeight = Math.abs(height - this.last.height) > TALLEST_WARNING_PX
    if (width !== this.last.width || isOtherHeight) this.fit()
  }

  private look() {
    const { container, view } = this.graph
    const { clientWidth: width, clientHeight: height } = container
    const { x, y } = view.translate
    return { width, height, view: [view.scale, x, y].join() }
  }
}

/** Centres the whole drawing. A container without room, as under a phone's open panel, keeps its scale. */
function fitDrawing(graph: DiagramGraph) {
  const { scale, translate } = graph.view
  // Worked back from what is shown: going to actual size first would draw every cell twice.
  const { x, y, width, height } = graph.view.getGraphBounds()
  fitArea(graph, {
    x: x / scale - translate.x,
    y: y / scale - translate.y,
    width: width / scale,
    height: height / scale,
  })
}

/** Before the cells are drawn, so that the fit after it mostly finds nothing left to do. */
export function fitAhead(graph: DiagramGraph, root: Cell) {
  const [area, ...others] = root.children.flatMap((layer) => layer.children).flatMap(guessArea)
  if (!area) return
  for (const other of others) area.add(other)
  fitArea(graph, area)
}

/** A text may be wider than its shape. */
function guessArea(cell: Cell) {
  const { vertex, geometry, value } = cell
  if (!vertex || !geometry) return []
  const fontSize = Number(styleEntryOf(cell, 'fontSize') ?? DEFAULT_CANVAS_FONT_SIZE)
  const width = Math.max(geometry.width, measureText(String(value ?? ''), { fontSize }).width)
  return new Rectangle(geometry.getCenterX() - width / 2, geometry.y, width, geometry.height)
}

function fitArea({ container, view }: DiagramGraph, { x, y, width, height }: Area) {
  const { clientWidth, clientHeight } = container
  const [roomX, roomY] = [clientWidth - 2 * FIT_MARGIN, clientHeight - 2 * FIT_MARGIN]
  if (roomX <= 0 || roomY <= 0) return

  const scale = Math.min(LARGEST_FIT, roomX / width, roomY / height)
  const dx = (clientWidth / scale - width) / 2 - x
  const dy = (clientHeight / scale - height) / 2 - y
  const shifts = [
    ...[x, x + width].map((at) => (at + dx) * scale - (at + view.translate.x) * view.scale),
    ...[y, y + height].map((at) => (at + dy) * scale - (at + view.translate.y) * view.scale),
  ]
  const isFitted = width > 0 && shifts.every((shift) => Math.abs(shift) <= FIT_TOLERANCE)
  if (!isFitted) view.scaleAndTranslate(scale, dx, dy)
}

/** The point of the drawing that lies at (x, y) of the container stays there. */
export function lazyZoomPointer({ view }: DiagramGraph, scale: number, x: number, y: number) {
  const shift = 1 / scale - 1 / view.scale
  view.scaleAndTranslate(scale, view.translate.x + x * shift, view.translate.y + y * shift)
}

/** The library's own way works only in a container with scroll bars. */
export function scrollIntoView({ container, view }: DiagramGraph, cell: Cell) {
  const shown = view.getState(cell)
  if (!shown) return
  const dx = Math.max(-shown.x, Math.min(0, container.clientWidth - shown.x - shown.width))
  const dy = Math.max(-shown.y, Math.min(0, container.clientHeight - shown.y - shown.height))
  view.setTranslate(view.translate.x + dx / view.scale, view.translate.y + dy / view.scale)
}
