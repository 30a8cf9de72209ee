import type { ReactNode } from 'react'
import type { ViewSource } from '@/unit/graphics/constants'
import type { GraphNode } from '@/unit/graphics/model/graphNode'
import type { Rule, Rules } from '@/unit/graphics/model/Rules'
import type { PointPlace } from '@/unit/graphics/nodes/liveNodes'
import type { DroppedPoint } from '@/unit/graphics/points/pointRules'
import type { LivePointState } from '@/unit/graphics/values/pointStates'

/** The type under which a dragged point travels, as the JSON text of its entry in the point tree. */
export const PARAMETER_DRAG_TYPE = 'application/x-quillary-parameter'

export interface CanvasControlsProps {
  fit: () => void
  panelOpen: boolean
  /** Starts a save, unless one is `pending`. */
  execute: () => void
  pending: boolean
  hasChanges: boolean
  selectFirstRule: () => void
  changeFont: (isLarger: boolean) => void
  /** In the form in which they are stored. */
  getNodes: () => GraphNode[]
  setNodes: (nodes: GraphNode[]) => void
  onBackgroundImageChange: () => void
}

export interface CanvasPanelProps {
  selectedRules: Rule[]
  selectedNodes: Pick<GraphNode, 'id' | 'data'>[]
  parametersData: LivePointState[]
  /** Those whose entry is the last one read, from a unit that does not answer now. */
  staleIds: ReadonlySet<string>
  /** Rules change in place: either of these two draws the labels and the panel again. */
  updateNodeStyles: () => void
  updateNodeContent: () => void
  zoomToNodeByRule: (rule: Rule, zoom?: number) => void
}

export interface NodeGraphCanvasProps {
  /** The nodes to begin with. Another list, or another `id`, begins anew. */
  data?: GraphNode[] | null
  id?: string
  ruleCollection?: Rules
  /** Where the points' devices are, each under its data-point id. */
  parameters?: readonly PointPlace[]
  title?: string
  viewSource?: ViewSource
  isEditMode?: boolean
  isLocalView?: boolean
  isLoading?: boolean
  isError?: boolean
  testId?: string
  /** Adds the point's rule to the collection, and gives the id that its node is to have. */
  onNodeAdded?: (point: DroppedPoint) => { id: string; rule: Rule }
  onNodesDeleted?: (rules: Rule[]) => void
  /** Gives true once the nodes are stored. It tells the user of a failure itself. */
  onSave?: (nodes: GraphNode[]) => Promise<boolean>
  renderLeftPanel?: (props: { closePanel: () => void }) => ReactNode
  renderRightPanel?: (props: CanvasPanelProps) => ReactNode
  renderCustomControls?: (props: CanvasControlsProps) => ReactNode
  /** Floats in the top left corner, over the parameter list too. */
  cornerControls?: ReactNode
}
