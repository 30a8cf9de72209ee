import { Rectangle } from '@maxgraph/core'
import { labelCellOf } from './cellStyles'
import type { CanvasCell, GraphCanvas } from './GraphCanvas'
import { isKeyForCanvas, KeyCode, NUDGES } from './keys'
import { lazyZoomPointer } from './viewport'

const WHEEL_ZOOM = { in: 1.2, out: 0.8, least: 0.01, most: 160 }
const ROOM_AROUND_ZOOMED_CELL = 50

export function listenToKeysAndZoom(canvas: GraphCanvas, signal: AbortSignal) {
  const { container, graph } = canvas
  container.addEventListener('contextmenu', (event) => event.preventDefault(), { signal })
  container.addEventListener('wheel', (event) => eventMouseWheel(canvas, event), {
    signal,
    passive: false,
  })
  document.addEventListener('keydown', (event) => eventKey(canvas, event), { signal })
  graph.dblClick = (_event, cell) => lazyZoomCell(canvas, cell)
}

export function listenToMouseButton(
  container: HTMLElement,
  signal: AbortSignal,
  onChange: (isDown: boolean) => void,
) {
  const early = { signal, capture: true }
  const press = () => {
    if (!container.contains(document.activeElement)) container.focus({ preventScroll: true })
    onChange(true)
  }
  container.addEventListener('pointerdown', press, early)
  // A drag may end anywhere, and the live values wait for its end.
  for (const end of ['pointerup', 'pointercancel']) {
    window.addEventListener(end, () => onChange(false), early)
  }
}

function eventKey(canvas: GraphCanvas, event: KeyboardEvent) {
  if (!isKeyForCanvas(event, canvas.container)) return
  const { keyCode } = event
  if (keyCode === KeyCode.ESCAPE) {
    canvas.cumulativeZoomFactor = 1
    canvas.applyGraph()
  } else if (keyCode === KeyCode.DELETE) canvas.deleteCells()
  else if (keyCode === KeyCode.Z || keyCode === KeyCode.Y) {
    // The browser would also take back what was typed last, in any field of the page, and go there.
    event.preventDefault()
    if (keyCode === KeyCode.Z) canvas.undo()
    else canvas.redo()
  } else if (NUDGES[keyCode] && !canvas.graph.isSelectionEmpty()) {
    event.preventDefault()
    canvas.nudge(keyCode)
  }
}

function eventMouseWheel(canvas: GraphCanvas, event: WheelEvent) {
  event.preventDefault()
  if (event.deltaY === 0) return
  const isUp = event.deltaY < 0
  // A pinch on a touch pad comes as the wheel with Control.
  if (!event.ctrlKey && !event.altKey && !event.metaKey) {
    if (isUp) canvas.zoomIn()
    else canvas.zoomOut()
    return
  }
  const factor = canvas.cumulativeZoomFactor * (isUp ? WHEEL_ZOOM.in : WHEEL_ZOOM.out)
  canvas.cumulativeZoomFactor = Math.min(WHEEL_ZOOM.most, Math.max(WHEEL_ZOOM.least, factor))
  const { left, top } = canvas.container.getBoundingClientRect()
  const scale = Math.round(canvas.cumulativeZoomFactor * 100) / 100
  lazyZoomPointer(canvas.graph, scale, event.clientX - left, event.clientY - top)
}

function lazyZoomCell(canvas: GraphCanvas, cell: CanvasCell | null | undefined) {
  const shown = cell?.isVertex() && canvas.graph.view.getState(labelCellOf(cell))
  if (!shown) return
  const { x, y, width, height } = shown
  const room = ROOM_AROUND_ZOOMED_CELL
  canvas.graph.zoomToRect(new Rectangle(x, y - room, width, height + 2 * room))
  canvas.cumulativeZoomFactor = canvas.graph.view.scale
  // The panel that the first click may have opened must not undo the zoom.
  canvas.fitting.keepView()
}
