import { Cell, Geometry } from '@maxgraph/core'
import { SVG_IMAGE_STYLE_PREFIX } from '@/unit/graphics/drawing/styles'
import { isIconCell, styleEntryOf, styleTextOf, toCellStyle } from './cellStyles'
import type { DiagramGraph } from './DiagramGraph'
import {
  DEFAULT_CANVAS_FILL_COLOR,
  DEFAULT_CANVAS_FONT_COLOR,
  DEFAULT_CANVAS_FONT_SIZE,
} from './labelDefaults'
import { measureText } from './measuring'

// Each function here leaves the model alone where the cell already is as wanted, so that a poll
// redraws only the labels that changed.

export interface CellTextUpdate {
  cellId: string
  value: string
  /** Of the text and the border. */
  color?: string
  backgroundColor?: string
  isCellSelected?: boolean
  fontSize: string
  /** Base64 SVG texts. */
  svgIcons?: readonly string[]
}

const ICON_SIZE = 20
const ICON_STEP = 25
const EMPTY_LABEL_SIZE = 40
const TEXT_PADDING = 6

export function fontColorEntries(color?: string) {
  const fontColor = color || DEFAULT_CANVAS_FONT_COLOR
  return { fontColor, strokeColor: fontColor, strokeWidth: '1' }
}

export function fillEntries(isSelected?: boolean, color?: string) {
  return { fillColor: isSelected ? 'white' : color || DEFAULT_CANVAS_FILL_COLOR }
}

export function showLiveText(graph: DiagramGraph, cell: Cell, update: CellTextUpdate) {
  graph.setStyleEntries(cell, {
    ...fontColorEntries(update.color),
    ...fillEntries(update.isCellSelected, update.backgroundColor),
    fontSize: update.fontSize,
  })
  showIcons(graph, cell, update.svgIcons)
  showLabel(graph, cell, update.value)
}

export function showLabel(graph: DiagramGraph, cell: Cell, text: string) {
  if (cell.value !== text) graph.model.setValue(cell, text)
}

/** Gives the new size. */
export function stepFontSize(graph: DiagramGraph, cell: Cell, step: number) {
  const size = Number.parseInt(styleEntryOf(cell, 'fontSize') ?? '', 10)
  const from = Number.isNaN(size) ? Number(DEFAULT_CANVAS_FONT_SIZE) : size
  const fontSize = String(Math.max(1, from + step))
  graph.setStyleEntries(cell, { fontSize })
  fitToLabel(graph, cell)
  fitIcons(graph, cell)
  return fontSize
}

export function showIcons(graph: DiagramGraph, label: Cell, svgs: readonly string[] = []) {
  const { model } = graph
  const styles = svgs.map((svg) => `${SVG_IMAGE_STYLE_PREFIX}${svg};`)
  const shown = label.children.filter(isIconCell)
  if (shown.map(styleTextOf).join() === styles.join()) return fitIcons(graph, label)

  for (const icon of shown) model.remove(icon)
  styles.forEach((style, index) => {
    const icon = new Cell('', iconPlace(label, index), toCellStyle(style))
    icon.setId(`${label.id}-svg_icon`)
    icon.setVertex(true)
    icon.setConnectable(false)
    model.add(label, icon)
  })
}

/** Right to left, before the label. On a large drawing, which is shown small, they grow with its text. */
function iconPlace(label: Cell, index: number) {
  const fontSize = Number(styleEntryOf(label, 'fontSize')) || 0
  const scale = Math.max(1, fontSize / Number(DEFAULT_CANVAS_FONT_SIZE))
  const size = ICON_SIZE * scale
  return new Geometry(-ICON_STEP * scale * index - size, 0, size, size)
}

function fitIcons({ model }: DiagramGraph, label: Cell) {
  for (const [index, icon] of label.children.filter(isIconCell).entries()) {
    const place = iconPlace(label, index)
    if (icon.geometry?.width !== place.width) model.setGeometry(icon, place)
  }
}

/** From the top-left corner: the library keeps the centre, and by its rounding a label would wander. */
export function fitToLabel(graph: DiagramGraph, cell: Cell) {
  const { geometry } = cell
  if (!geometry || !cell.isVertex()) return
  const onGrid = (size: number) =>
    Math.ceil((size + TEXT_PADDING) / graph.gridSize) * graph.gridSize
  const text = cell.value ? measureText(String(cell.value), graph.getCellStyle(cell)) : undefined
  const width = text ? onGrid(text.width) : EMPTY_LABEL_SIZE
  const height = text ? onGrid(text.height) : EMPTY_LABEL_SIZE
  if (geometry.width === width && geometry.height === height) return
  graph.model.setGeometry(cell, Object.assign(geometry.clone(), { width, height }))
}
