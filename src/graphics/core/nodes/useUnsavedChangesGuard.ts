import { useMemo } from 'react'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import type { GraphNode } from '@/unit/graphics/model/graphNode'
import type { Rule } from '@/unit/graphics/model/Rules'
import { getNodesSignature } from '@/unit/graphics/nodes/buildNodes'

interface EditedNodes {
  /** The nodes as loaded or last saved. A new list takes the rules' present look as saved too. */
  initialData: readonly GraphNode[] | null | undefined
  currentData: readonly GraphNode[] | null | undefined
  rules: readonly Rule[]
  isEditMode: boolean
  /** For a view that stores the size of its labels. */
  countsSize?: boolean
}

/** Tells whether there are unsaved changes, and meanwhile asks before the screen is left. */
export function useUnsavedChangesGuard(edited: EditedNodes): boolean {
  const { initialData, currentData, rules, isEditMode, countsSize = false } = edited
  const signatureOf = (nodes: EditedNodes['initialData']) =>
    isEditMode ? getNodesSignature(nodes ?? [], rules, countsSize) : ''

  // biome-ignore lint/correctness/useExhaustiveDependencies: the rules as they were with these nodes
  const saved = useMemo(() => signatureOf(initialData), [initialData, isEditMode, countsSize])
  // With every render, since rules change in place.
  const hasChanges = signatureOf(currentData) !== saved
  useLeaveGuard(hasChanges && 'ask')
  return hasChanges
}
