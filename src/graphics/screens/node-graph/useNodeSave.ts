import { useRef, useState } from 'react'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { ViewSource } from '@/unit/graphics/constants'
import type { GraphNode } from '@/unit/graphics/model/graphNode'
import { buildRules } from '@/unit/graphics/points/pointRules'
import { useUnsavedChangesGuard } from '../../core/nodes/useUnsavedChangesGuard'
import type { NodeGraphCanvasProps } from './canvasProps'

/** Saves the nodes, knows whether they differ from the saved ones, and asks before they are lost. */
export function useNodeSave(nodes: GraphNode[], props: NodeGraphCanvasProps) {
  const { isEditMode = false, isLocalView, viewSource, ruleCollection, onSave } = props
  const { showError } = useNotices()
  // Counted, so that a change during a save is not taken for saved.
  const [marks, setMarks] = useState(0)
  const rules = ruleCollection?.getRules() ?? []
  // With a copy of the rules, which change in place, also while a save is under way.
  const snapshot = () => ({ nodes, marks, rules: isEditMode ? buildRules(rules).getRules() : [] })
  const [saved, setSaved] = useState(snapshot)
  const [pending, setPending] = useState(false)
  const isSaving = useRef(false)

  const differs = useUnsavedChangesGuard({
    initialData: saved.nodes,
    initialRules: saved.rules,
    currentData: nodes,
    rules,
    isEditMode,
    countsSize: !isLocalView && viewSource !== ViewSource.SM_View,
  })
  const isMarked = marks !== saved.marks
  useLeaveGuard(isMarked && 'ask')

  async function save() {
    if (isSaving.current) return
    isSaving.current = true
    setPending(true)
    try {
      const sent = snapshot()
      if (await onSave?.(nodes)) setSaved(sent)
    } catch (error) {
      console.error('The view could not be saved', error)
      showError('t3819', { title: 't17', seconds: 3 })
    } finally {
      isSaving.current = false
      setPending(false)
    }
  }

  return {
    execute: () => void save(),
    pending,
    hasChanges: differs || isMarked,
    /** For what a comparison of places and looks would miss: another picture, another point. */
    markChanged: () => setMarks((count) => count + 1),
  }
}
