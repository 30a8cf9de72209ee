import {
  type AbstractCanvas2D,
  CellRenderer,
  type CellState,
  type CellStateStyle,
  constants,
  Rectangle,
  StyleDefaultsConfig,
  TextShape,
} from '@maxgraph/core'

// The library measures each shape and text by laying the page out, so its time grows with the square
// of the number of labels. A bitmap's context measures without the page.
const ruler = document.createElement('canvas').getContext('2d')
let rulerFont = ''

// A text is measured for its label's size, and again each time that it is drawn.
const widths = new Map<string, number>()
const MOST_KEPT_WIDTHS = 2000

function widthOf(line: string, font: string) {
  const key = `${font}\n${line}`
  const known = widths.get(key)
  if (known !== undefined || !ruler) return known ?? 0
  if (font !== rulerFont) ruler.font = font
  rulerFont = font
  if (widths.size >= MOST_KEPT_WIDTHS) widths.clear()
  const { width } = ruler.measureText(line)
  widths.set(key, width)
  return width
}

export function measureText(text: string, style: CellStateStyle) {
  const size = Number(style.fontSize) || StyleDefaultsConfig.fontSize
  const weight = (style.fontStyle ?? 0) & constants.FONT_STYLE_MASK.BOLD ? 'bold' : ''
  const font = `${weight} ${size}px ${style.fontFamily ?? StyleDefaultsConfig.fontFamily}`
  const lines = text.split('\n')
  return {
    width: Math.max(...lines.map((line) => widthOf(line.trim(), font))),
    height: lines.length * Math.round(size * constants.LINE_HEIGHT),
  }
}

class MeasuredTextShape extends TextShape {
  override configureCanvas(pen: AbstractCanvas2D, x: number, y: number, w: number, h: number) {
    super.configureCanvas(pen, x, y, w, h)
    // For the colour "none" the library would measure the text, to lay an unseen box behind it.
    if (this.background === constants.NONE && this.border === constants.NONE) {
      Object.assign(pen.state, { fontBackgroundColor: null, fontBorderColor: null })
    }
  }

  override updateBoundingBox() {
    const { bounds, margin, scale, style, value } = this
    if (!bounds || !margin || !style || this.getTextRotation() !== 0) {
      super.updateBoundingBox()
      return
    }
    const size = measureText(String(value), style)
    const [width, height] = [size.width * scale, size.height * scale]
    const [x, y] = [bounds.x + margin.x * width, bounds.y + margin.y * height]
    this.boundingBox = new Rectangle(x, y, width, height)
  }
}

export class MeasuringRenderer extends CellRenderer {
  override defaultTextShape = MeasuredTextShape

  override createShape(state: CellState) {
    const shape = super.createShape(state)
    if (shape && state.cell.isVertex()) shape.useSvgBoundingBox = false
    return shape
  }
}
