/*
 * Lays out the point tree, the canvas and the property panel in the same way for each kind of
 * storage. The nodes are derived from the caller's `copy`, and edits to the rules stay in that
 * object, so the caller must keep one copy for as long as the editor lives. How a node is added,
 * how the view is saved and which controls appear is left to the caller.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { SIDEWAYS_PULL } from '@/design/foundation/styling/touch'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import type { Rule, Rules } from '@/unit/graphics/model/Rules'
import { useFlowNodesFromView } from '../../core/nodes/useFlowNodesFromView'
import { useParameterTree } from '../../core/nodes/useParameterTree'
import { type AttachDrag, ParameterTreePanel } from '../editing/ParameterTreePanel'
import {
  type CanvasControlsProps,
  type NodeGraphCanvasProps,
  PARAMETER_DRAG_TYPE,
} from '../node-graph/canvasProps'
import { NodeGraphEditorCanvas } from '../node-graph/NodeGraphEditorCanvas'
import { NodePropertyPanel, type StoredAs } from './NodePropertyPanel'

interface NodeGraphEditorProps
  extends Pick<
    NodeGraphCanvasProps,
    'title' | 'viewSource' | 'isLocalView' | 'onNodeAdded' | 'onSave'
  > {
  /** The editor's own: its rules are changed in place. */
  copy: { id: string; xml: string; rules: Rules }
  storedAs: StoredAs
  renderControls: (props: CanvasControlsProps) => ReactNode
}

/** The canvas between the point tree and the property panel, wherever the view is stored. */
export function NodeGraphEditor({
  copy,
  storedAs,
  renderControls,
  ...canvas
}: NodeGraphEditorProps) {
  const { t } = useTranslation()
  const { data, hasError, isPartlyShown } = useFlowNodesFromView(copy)
  const tree = useParameterTree({ isLoginUnitOnly: canvas.isLocalView })

  function removeRules(rules: Rule[]) {
    // Nodes and rules are kept apart, so deleting nodes on the canvas must also take their rules
    // out of the copy. Otherwise a save, which reads the rules from there, would still find them.
    for (const { id } of rules) copy.rules.removeRule(id)
  }

  return (
    <Div display="flex" flexDirection="column" height="100%">
      {tree.pollers}
      {isPartlyShown && <StaleWarning>{t('t5265')}</StaleWarning>}
      <Div position="relative" flex={1} minHeight={0}>
        <NodeGraphEditorCanvas
          {...canvas}
          isEditMode
          testId="node-graph-editor"
          id={copy.id}
          data={data}
          ruleCollection={copy.rules}
          parameters={tree.parameters}
          isError={hasError}
          onNodesDeleted={removeRules}
          renderLeftPanel={({ closePanel }) => (
            <ParameterTreePanel {...{ tree, closePanel, attachDrag }} />
          )}
          renderRightPanel={(panel) => <NodePropertyPanel {...panel} storedAs={storedAs} />}
          renderCustomControls={renderControls}
        />
      </Div>
    </Div>
  )
}

/**
 * Defined outside the component, so it is the same function on each render. A new one each time
 * would make the rows detach and attach their listeners again.
 */
const attachDrag: AttachDrag = (row, point) => {
  function start({ dataTransfer }: DragEvent) {
    if (!dataTransfer) return
    // `setData` takes text, so the point travels as JSON. Whatever reads the drop must ask for the
    // same type and parse it.
    dataTransfer.setData(PARAMETER_DRAG_TYPE, JSON.stringify(point))
    dataTransfer.effectAllowed = 'move'
  }
  row.draggable = true
  row.style.touchAction = SIDEWAYS_PULL
  row.addEventListener('dragstart', start)
  // Closes over the same `start` that was added, since a listener is removed by its identity.
  return () => {
    row.draggable = false
    row.removeEventListener('dragstart', start)
  }
}
