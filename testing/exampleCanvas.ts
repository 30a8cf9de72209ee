import { onTestFinished } from 'vitest'
import { type CanvasCell, GraphCanvas } from '@/graphics/core/canvas/GraphCanvas'
import { POINT_LABEL_STYLE } from '@/unit/graphics/drawing/styles'

const LAYERS = '<mxCell id="0"/><mxCell id="1" parent="0"/>'

export function drawingOf(...cells: string[]) {
  return `<mxGraphModel><root>${LAYERS}${cells.join('')}</root></mxGraphModel>`
}

export function shape(
  id: string,
  [x, y, width = 100, height = 40]: number[],
  style = POINT_LABEL_STYLE,
) {
  const geometry = `<mxGeometry x="${x}" y="${y}" width="${width}" height="${height}" as="geometry"/>`
  return `<mxCell id="${id}" value="${id}" style="${style}" vertex="1" parent="1">${geometry}</mxCell>`
}

/** An unlocked canvas of 800 by 500 at actual size, so that the drawing's places are the element's. */
export function openCanvas(xml: string) {
  const container = addToPage(document.createElement('div'))
  container.style.cssText = 'width:800px;height:500px'
  const canvas = new GraphCanvas(container).setContent(xml).lockGraph(false).enableTooltip(true)
  onTestFinished(() => canvas.destroy())
  const cell = (id: string) => canvas.getCell(id) as CanvasCell
  return { canvas, container, cell, placeOf: (id: string) => placeOf(cell(id)) }
}

export function placeOf({ geometry }: CanvasCell) {
  return [geometry?.x, geometry?.y]
}

export function addToPage<Added extends HTMLElement>(element: Added) {
  onTestFinished(() => element.remove())
  return document.body.appendChild(element)
}
