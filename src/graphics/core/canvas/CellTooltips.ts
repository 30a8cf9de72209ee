import { type CellState, constants, TooltipHandler } from '@maxgraph/core'
import DOMPurify from 'dompurify'
import { wrapperAttributesOf } from './drawingCells'

const NOT_LISTED = new Set(['id', 'label', 'tooltip', 'placeholders', 'placeholder', 'link'])
const POINTER_GAP = 20

/** Only a cell with a wrapped value has a tooltip: its own text, then its further attributes. */
export class CellTooltips extends TooltipHandler {
  override delay = 200

  override init() {
    super.init()
    if (this.div) this.div.className = 'graph-tooltip'
  }

  override show(tip: HTMLElement | string | null, x: number, y: number) {
    // The library adds its own offset to y.
    super.show(tip, x + POINTER_GAP, y - constants.TOOLTIP_VERTICAL_OFFSET)
  }

  override getTooltip({ cell }: CellState): HTMLElement | string {
    const attributes = wrapperAttributesOf(cell)
    const content = document.createElement('div')
    if (attributes.tooltip) content.append(drawText(attributes.tooltip, attributes))

    const listed = Object.entries(attributes)
      .filter(([name, value]) => value && !NOT_LISTED.has(name))
      .sort(([one], [other]) => one.localeCompare(other))
    for (const [name, value] of listed) {
      const line = content.appendChild(document.createElement('div'))
      line.appendChild(document.createElement('b')).textContent = `${name}:`
      line.append(` ${value}`)
    }
    return content.hasChildNodes() ? content : ''
  }
}

function drawText(text: string, attributes: Record<string, string | undefined>) {
  const filled =
    attributes.placeholders === '1'
      ? text.replace(/%([\w-]+)%/g, (placeholder, name: string) => attributes[name] ?? placeholder)
      : text
  const block = document.createElement('div')
  block.className = 'tooltip-text'
  // A drawing may be imported from anywhere: it may neither restyle the page nor ask for input.
  const limits = { FORBID_TAGS: ['style', 'form'] }
  block.innerHTML = DOMPurify.sanitize(filled.replaceAll('\n', '<br>'), limits)
  return block
}
