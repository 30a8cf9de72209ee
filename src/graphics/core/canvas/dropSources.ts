import { Cell, Geometry, gestureUtils, InternalEvent, Point } from '@maxgraph/core'
import { i18nInstance } from '@/runtime/messages/i18n'
import { POINT_LABEL_STYLE } from '@/unit/graphics/drawing/styles'
import { toCellStyle } from './cellStyles'
import type { DiagramGraph } from './DiagramGraph'
import { svgAddress } from './svgPictures'
import { scrollIntoView } from './viewport'

const OUTLINE = 'fill="#fff" stroke="#000"'

const SIDEBAR_SHAPES = [
  {
    nameKey: 't4753',
    style: 'rounded=0;whiteSpace=wrap;html=1;',
    size: [100, 40],
    icon: svgAddress(90, 50, `<rect x="5" y="5" width="80" height="40" ${OUTLINE}/>`),
  },
  {
    nameKey: 't4754',
    style: 'shape=ellipse;whiteSpace=wrap;html=1;',
    size: [40, 40],
    icon: svgAddress(50, 50, `<circle cx="25" cy="25" r="20" ${OUTLINE}/>`),
  },
  {
    nameKey: 't4755',
    isLine: true,
    style: 'edgeStyle=loopEdgeStyle;endArrow=none;html=1;',
    size: [50, 50],
    icon: svgAddress(32, 30, `<path d="M2 29 30 1" ${OUTLINE}/>`),
  },
] satisfies Shape[]

interface Shape {
  nameKey: string
  style: string
  size: [width: number, height: number]
  icon: string
  isLine?: boolean
}

/** A strip of basic shapes to drag into the drawing's first layer. */
export class ShapeSidebar {
  private readonly strip = document.createElement('div')

  constructor(graph: DiagramGraph, element: HTMLElement) {
    this.strip.style.cssText = 'display:flex;flex-wrap:wrap;align-items:center;gap:8px'
    for (const shape of SIDEBAR_SHAPES) {
      const name = i18nInstance.t(shape.nameKey)
      const entry = Object.assign(new Image(), { src: shape.icon, alt: name, title: name })
      entry.style.cssText = 'cursor:grab;touch-action:none'
      this.strip.append(entry)
      makeDropSource(graph, entry, (x, y) => {
        const cell = createShape(shape, x, y)
        cell.setId(`cell-${Date.now()}`)
        graph.setSelectionCell(graph.addCell(cell, graph.layers[0] ?? null))
      })
    }
    element.append(this.strip)
  }

  destroy() {
    this.strip.remove()
  }
}

/** Labels go into the second layer, above all shapes. Gives the call that ends it. */
export function makePointDropSource(
  graph: DiagramGraph,
  element: HTMLElement,
  text: string,
  onDrop: (label: Cell) => void,
) {
  // A finger scrolls the list up and down, and drags a row out of it sideways.
  element.style.touchAction = 'pan-y'
  return makeDropSource(graph, element, (x, y) => {
    const { model } = graph
    const label = new Cell(text, new Geometry(x, y, 120, 40), toCellStyle(POINT_LABEL_STYLE))
    label.setVertex(true)
    model.batchUpdate(() => {
      model.add(graph.layers[1] ?? model.add(model.getRoot(), new Cell()), label)
    })
    scrollIntoView(graph, label)
    // Before the selection, whose listeners look for the rule that this call makes.
    onDrop(label)
    graph.setSelectionCell(label)
  })
}

function makeDropSource(
  graph: DiagramGraph,
  element: HTMLElement,
  drop: (x: number, y: number) => void,
) {
  graph.rubberBand.setEnabled(true)
  graph.setConnectable(true)
  // The library's drag is not the browser's, which would select the text on its way.
  element.style.userSelect = 'none'
  const source = gestureUtils.makeDraggable(
    element,
    // The element may outlive the canvas.
    () => (graph.destroyed || !graph.isEnabled() ? null : graph),
    (_graph, _event, _target, x = 0, y = 0) => {
      // So that the next key is for what was dropped, not for the search field that found it.
      graph.container.focus({ preventScroll: true })
      drop(Math.round(x), Math.round(y))
    },
  )
  // The finger scrolls the list instead. Without this, the next one on the canvas would drop the row.
  InternalEvent.addListener(element, 'pointercancel', () => source.reset())
  return () => {
    source.reset()
    InternalEvent.removeAllListeners(element)
  }
}

function createShape({ style, size: [width, height], isLine }: Shape, x: number, y: number) {
  const geometry = new Geometry(isLine ? 0 : x, isLine ? 0 : y, width, height)
  const cell = new Cell(null, geometry, toCellStyle(style))
  cell.setVertex(!isLine)
  cell.setEdge(Boolean(isLine))
  if (isLine) {
    geometry.relative = true
    geometry.sourcePoint = new Point(x, y + height)
    geometry.targetPoint = new Point(x + width, y)
  }
  return cell
}
