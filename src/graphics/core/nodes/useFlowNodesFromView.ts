import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import type { Translate } from '@/lib/text'
import type { GraphNode } from '@/unit/graphics/model/graphNode'
import type { Rules } from '@/unit/graphics/model/Rules'
import { drawingToNodes } from '@/unit/graphics/nodes/buildNodes'
import { readPartlyShown } from '@/unit/graphics/nodes/storeNodes'

/** A `View`, or an editor's working copy of one. */
interface DrawnView {
  id: string
  xml?: string
  _xml?: string
  rules?: Rules
}

interface FlowNodes {
  /** Null without a view. */
  data: GraphNode[] | null
  /** The drawing cannot be read, and `data` is empty for that reason. */
  hasError: boolean
  /** To an editor: the drawing has parts that are not among the nodes. */
  isPartlyShown?: boolean
}

/** Built once for each id: a save writes the nodes into the view, and must not reset the canvas. */
export function useFlowNodesFromView(
  view: DrawnView | null | undefined,
  isEditMode = true,
): FlowNodes {
  const { t } = useTranslation()
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each id
  return useMemo(() => buildNodes(view, isEditMode, t), [view?.id, isEditMode])
}

function buildNodes(view: DrawnView | null | undefined, isEditMode: boolean, t: Translate) {
  if (!view) return { data: null, hasError: false }
  try {
    const drawing = view.xml || view._xml || ''
    const rules = view.rules?.getRules() ?? []
    const data = drawingToNodes(drawing, rules, isEditMode, t)
    const isPartlyShown = isEditMode && Boolean(readPartlyShown(drawing, rules))
    return { data, hasError: false, isPartlyShown }
  } catch (error) {
    console.error('The drawing of the view could not be turned into nodes', error)
    return { data: [], hasError: true }
  }
}
