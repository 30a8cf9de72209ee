import type { Conditions, RuleValue } from '@/unit/graphics/model/Conditions'
import type { DataSource } from '@/unit/graphics/model/DataSource'
import type { Mapping } from '@/unit/graphics/model/Mappings'
import type { Rule } from '@/unit/graphics/model/Rules'
import type { CanvasCell, GraphCanvas } from './GraphCanvas'
import { type ActionCall, GraphState } from './GraphState'

interface LiveValue {
  id?: string
  value?: RuleValue
}

/** Turns live values into the actions of a view's rules. Make a new one for each drawing that is loaded. */
export class GraphStates {
  private readonly states = new Map<CanvasCell, GraphState>()

  constructor(private readonly canvas: GraphCanvas) {
    this.init()
  }

  /** Takes each cell's present look as the one to go back to. */
  init() {
    this.states.clear()
    for (const cell of Object.values(this.canvas.getMxCells())) this.addState(cell)
    return this
  }

  addState(cell: CanvasCell) {
    this.states.set(cell, new GraphState(cell, this.canvas))
  }

  /** Runs the actions of all rules together, and undoes those that none runs any more. */
  setStates(rules: readonly Rule[], values: readonly LiveValue[]) {
    const calls = new Map<string | null | undefined, ActionCall[]>()
    for (const rule of rules.filter((rule) => !rule.hidden)) {
      const value = this.getDataSourceMetricValue(rule.dataSource, values)
      for (const mapping of rule.mappings.getMappings()) {
        const { shapeIdentifier: id, action } = mapping
        if (!action || !isActionWillRun(mapping, rule.conditions, value)) continue
        calls.set(id, [...(calls.get(id) ?? []), [action, mapping.value || value]])
      }
    }
    this.canvas.history.unrecorded(() => {
      for (const [cell, state] of this.states) state.setState(calls.get(cell.id) ?? [])
    })
  }

  /** Takes every action back, until the next `setStates`: for a drawing that is about to be stored. */
  reset() {
    this.canvas.history.unrecorded(() => {
      for (const state of this.states.values()) state.reset()
    })
  }

  getDataSourceMetricValue({ sourceId }: DataSource, values: readonly LiveValue[]): RuleValue {
    return values.find(({ id }) => id === sourceId)?.value ?? ''
  }
}

function isActionWillRun(mapping: Mapping, conditions: Conditions, value: RuleValue) {
  const { hidden, shapeBy, shapeIdentifier, state } = mapping
  if (hidden || shapeBy !== 'id' || !shapeIdentifier || !state) return false
  return conditions.getConditionById(state.id)?.isFulfilled(value)
}
