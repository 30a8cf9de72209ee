import type { Cell } from '@maxgraph/core'
import type { DiagramGraph } from './DiagramGraph'

const LARGEST_FIT = 3
const FIT_MARGIN = 2

/** Centres the whole drawing. A container without room, as under a phone's open panel, keeps its scale. */
export function fitDrawing({ container, view }: DiagramGraph) {
  const { clientWidth, clientHeight } = container
  const [roomX, roomY] = [clientWidth - 2 * FIT_MARGIN, clientHeight - 2 * FIT_MARGIN]
  if (roomX <= 0 || roomY <= 0) return

  // Worked back from what is shown: going to actual size first would draw every cell twice.
  const shown = view.getGraphBounds()
  const [width, height] = [shown.width / view.scale, shown.height / view.scale]
  const x = shown.x / view.scale - view.translate.x
  const y = shown.y / view.scale - view.translate.y
  const scale = Math.min(LARGEST_FIT, roomX / width, roomY / height)
  view.scaleAndTranslate(
    scale,
    (clientWidth / scale - width) / 2 - x,
    (clientHeight / scale - height) / 2 - y,
  )
}

/** The point of the drawing that lies at (x, y) of the container stays there. */
export function zoomAbout({ view }: DiagramGraph, scale: number, x: number, y: number) {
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
