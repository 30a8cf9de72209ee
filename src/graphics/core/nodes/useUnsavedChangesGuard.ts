import { useMemo } from 'react'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import type { GraphNode } from '@/unit/graphics/model/graphNode'
import type { Rule } from '@/unit/graphics/model/Rules'
import { getNodesSignature } from '@/unit/graphics/nodes/buildNodes'

interface EditedNodes {
  /** The nodes as loaded or last saved, and a copy of the rules as they were then. */
  initialData: readonly GraphNode[] | null | undefined
  initialRules: readonly Rule[]
  currentData: readonly GraphNode[] | null | undefined
  rules: readonly Rule[]
  isEditMode: boolean
  /** For a view that stores the size of its labels. */
  countsSize?: boolean
}

/** Tells whether there are unsaved changes, and meanwhile asks before the screen is left. */
export function useUnsavedChangesGuard(edited: EditedNodes): boolean {
  const { initialData, initialRules, currentData, rules, isEditMode, countsSize = false } = edited
  const saved = useMemo(
    () => getNodesSignature(initialData ?? [], initialRules, countsSize),
    [initialData, initialRules, countsSize],
  )
  // With every render, since rules change in place.
  const hasChanges = isEditMode && getNodesSignature(currentData ?? [], rules, countsSize) !== saved
  useLeaveGuard(hasChanges && 'ask')
  return hasChanges
}
