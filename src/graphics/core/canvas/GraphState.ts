import { i18nInstance } from '@/runtime/messages/i18n'
import type { RuleValue } from '@/unit/graphics/model/Conditions'
import type { CellAction } from '@/unit/graphics/model/Mappings'
import { styleEntryOf } from './cellStyles'
import type { CanvasCell, GraphCanvas } from './GraphCanvas'

export type ActionCall = [action: CellAction, argument: RuleValue]

const NO_BLINK = 'unset_blink'
const BLINK_COLOR = '#f5f242'
const DEFAULT_BLINK_MS = 500

/** The actions that rules have applied to one cell, and how to take each back. */
export class GraphState {
  private readonly backups: Record<CellAction, RuleValue>
  private appliedActions: CellAction[] = []
  private isBlinking = false

  constructor(
    private readonly cell: CanvasCell,
    private readonly canvas: GraphCanvas,
  ) {
    this.backups = {
      change_text: cell.value ?? '',
      shape_hide: cell.isVisible(),
      change_color: styleEntryOf(cell, 'fillColor') ?? '',
      shape_blink: NO_BLINK,
      link_action: null,
    }
  }

  /** Of two calls of one action the later holds. */
  setState(calls: readonly ActionCall[]) {
    const running = new Map(calls)
    // Undone first: an ending link empties the label, which must not wipe a text that is still due.
    for (const action of this.appliedActions) {
      if (!running.has(action)) this.actionSwitcher(action, this.backups[action])
    }
    for (const [action, argument] of running) this.actionSwitcher(action, argument)
    this.appliedActions = [...running.keys()]
    return this
  }

  /** The cell as it was drawn. Unlike the end of a link's condition, this keeps its own text. */
  reset() {
    const hadLink = this.appliedActions.includes('link_action')
    this.setState([])
    if (hadLink) this.setTextLabel(this.backups.change_text)
  }

  private actionSwitcher(action: CellAction, argument: RuleValue) {
    switch (action) {
      case 'change_text':
        return this.setTextLabel(argument)
      case 'shape_hide':
        return this.hideMxCell(argument)
      case 'change_color':
        return this.fillMxCell(argument)
      case 'shape_blink':
        return this.blinkMxCell(argument)
      case 'link_action':
        return this.setMxCellLink(argument)
      default:
        console.debug(`GraphState actionSwitcher: can't find action: ${action}`)
    }
  }

  private setTextLabel(text: RuleValue) {
    const { canvas, cell } = this
    // Above a line, not across it.
    if (cell.isEdge()) canvas.graph.setStyleEntries(cell, { verticalAlign: 'bottom' })
    canvas.setLabelCell(cell, String(text ?? ''))
  }

  /** Any text hides, and a live value is a text. */
  private hideMxCell(argument: RuleValue) {
    const isVisible = typeof argument !== 'string' && Boolean(argument)
    this.canvas.graph.model.setVisible(this.cell, isVisible)
  }

  private fillMxCell(color: RuleValue) {
    if (color != null) this.canvas.graph.setStyleEntries(this.cell, { fillColor: String(color) })
  }

  /** A running blink keeps its period. */
  private blinkMxCell(argument: RuleValue) {
    const { canvas, cell } = this
    const key = `blink-action_${cell.id}`
    if (argument === NO_BLINK) {
      canvas.timers.stopKeyedTimeout(key)
      canvas.unHighlightMxCell(cell)
      this.isBlinking = false
    } else if (!this.isBlinking) {
      this.isBlinking = true
      const period = /^[1-9]\d*$/.test(String(argument)) ? Number(argument) : DEFAULT_BLINK_MS
      const turn = (isOn: boolean) => {
        if (isOn) canvas.highlightMxCell(cell, BLINK_COLOR)
        else canvas.unHighlightMxCell(cell)
        canvas.timers.startKeyedTimeout(key, period, () => turn(!isOn))
      }
      turn(true)
    }
  }

  /** A link keeps its first address. */
  private setMxCellLink(address: RuleValue) {
    const { canvas, cell } = this
    const { links } = canvas.pointer
    if (address === null) {
      links.delete(cell)
      canvas.setLabelCell(cell, '')
    } else if (!links.has(cell)) {
      links.set(cell, String(address))
      canvas.setLabelCell(cell, i18nInstance.t('t4756'))
    }
  }
}
