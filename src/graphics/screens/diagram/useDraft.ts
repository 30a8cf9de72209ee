import { useCallback, useEffect, useRef, useState } from 'react'
import { isDeepEqual } from '@/lib/equality'
import type { Rule, Rules } from '@/unit/graphics/model/Rules'
import {
  addPointRule,
  type DroppedPoint,
  findRuleByShapeId,
  getRuleShapeId,
  type Look,
} from '@/unit/graphics/points/pointRules'
import { isIconCell, styleTextOf } from '../../core/canvas/cellStyles'
import type { GraphCanvas } from '../../core/canvas/GraphCanvas'

export type Draft = ReturnType<typeof useDraft>

/**
 * An editor's own copy of a view's rules, and whether they or the drawing differ from what is saved.
 * A rule counts while its label is in the drawing, so delete, cut, undo and redo need no handling.
 */
export function useDraft(graph: GraphCanvas | null, copyOpened: () => Rules) {
  const [allRules] = useState(copyOpened)
  const [state, setState] = useState({ rules: [...allRules.getRules()], hasChanges: false })
  const saved = useRef<unknown>(undefined)
  /** They came without a label, so the user has not deleted them. */
  const unplaced = useRef(new Set<Rule>())
  const [looks] = useState(() => ({ latest: takeLooks(allRules) }))

  const refresh = useCallback(() => {
    if (!graph) return
    looks.latest = takeLooks(allRules)
    const rules = allRules
      .getRules()
      .filter((rule) => hasLabel(graph, rule) || unplaced.current.has(rule))
    setState({ rules, hasChanges: !isDeepEqual(takeSnapshot(graph, rules), saved.current) })
  }, [graph, allRules, looks])

  useEffect(() => {
    if (!graph) return
    unplaced.current = new Set(allRules.getRules().filter((rule) => !hasLabel(graph, rule)))
    saved.current = takeSnapshot(graph, allRules.getRules())
    graph.getGraph().labels = {
      isLabel: (cellId) => Boolean(findRuleByShapeId(allRules.getRules(), cellId)),
      onPaste: (originalId, copyId) => copyRuleOfLabel(allRules, originalId, copyId),
    }
    return graph.watch('edit', refresh)
  }, [graph, allRules, refresh])

  const addRule = useCallback(
    (point: DroppedPoint, look: Look, cellId: string) => {
      addPointRule({ rules: allRules }, point, look, cellId)
      refresh()
    },
    [allRules, refresh],
  )

  /** To be called after the look of rules was changed in place: makes it a step of the history. */
  const recordLooks = useCallback(() => {
    let [next, former] = [takeLooks(allRules), looks.latest]
    graph?.history.record(() => {
      for (const [rule, { flags, styles }] of next) {
        Object.assign(rule.display, flags)
        rule.styles = styles
      }
      ;[next, former] = [former, next]
    })
  }, [graph, allRules, looks])

  /** Gives the call for its success. What is edited while the save runs stays unsaved. */
  function beginSave() {
    const sent = graph && takeSnapshot(graph, state.rules)
    return () => {
      saved.current = sent
      refresh()
    }
  }

  return { ...state, addRule, recordLooks, beginSave }
}

/** The rule of a label that was cut is still among `rules`. */
function copyRuleOfLabel(rules: Rules, originalId: string, copyId: string) {
  const original = findRuleByShapeId(rules.getRules(), originalId)
  if (!original) return
  const { name, styles } = original
  const { ruleData: _, ...data } = original.getData()
  const copy = rules.addRule(name).import({ ...data, styles })
  for (const mapping of copy.mappings.getMappings()) {
    if (mapping.shapeIdentifier === originalId) mapping.setShapeIdentifier(copyId)
  }
}

function takeLooks(rules: Rules) {
  const lookOf = ({ display, styles }: Rule) => ({ flags: display.toJSON(), styles })
  return new Map(rules.getRules().map((rule) => [rule, lookOf(rule)]))
}

function hasLabel(graph: GraphCanvas, rule: Rule) {
  return Boolean(graph.getCell(getRuleShapeId(rule) ?? ''))
}

/** Text, size and colours of a cell that a rule drives follow the polls, and are left out. */
function takeSnapshot({ graph }: GraphCanvas, rules: readonly Rule[]) {
  const mappings = rules.flatMap((rule) => rule.mappings.getMappings())
  const driven = new Set<unknown>(mappings.map(({ shapeIdentifier }) => shapeIdentifier))
  const labels = new Set<unknown>(rules.map(getRuleShapeId))

  const cells = graph.allCells
    .filter((cell) => !isIconCell(cell))
    .map((cell) => {
      const { x, y, width, height, sourcePoint, targetPoint, points } = cell.geometry ?? {}
      const shape = JSON.stringify([width, height, sourcePoint, targetPoint, points])
      return {
        place: [cell.id, x, y, cell.source?.id, cell.target?.id],
        shape: !labels.has(cell.id) && shape,
        look: !driven.has(cell.id) && [cell.value, styleTextOf(cell)],
      }
    })
  return [cells, JSON.stringify(rules.map(({ id, display, styles }) => [id, display, styles]))]
}
