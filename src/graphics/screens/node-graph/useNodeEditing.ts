/*
 * Gives the canvas its handlers for dropping points, dragging labels and moving them by keys, and
 * listens for the Delete key itself. A drop is turned into a place in the drawing, then into a
 * rule by way of `onNodeAdded`, and last into a node with that rule's id. In a local view, drops
 * and finished moves are clamped onto the background picture.
 */
import { useReactFlow } from '@xyflow/react'
import type { Dispatch, DragEvent, KeyboardEvent, RefObject, SetStateAction } from 'react'
import { useTranslation } from 'react-i18next'
import { useKeyPress } from '@/design/foundation/hooks/useKeyPress'
import { useModal } from '@/runtime/modals/useModal'
import { ViewSource } from '@/unit/graphics/constants'
import type { Rule } from '@/unit/graphics/model/Rules'
import { buildGraphNode } from '@/unit/graphics/nodes/buildNodes'
import type { DroppedPoint } from '@/unit/graphics/points/pointRules'
import { isKeyForCanvas } from '../../core/canvas/keys'
import { UnitChangeConfirmModal } from '../save/UnitChangeConfirmModal'
import {
  type CanvasNode,
  clampIntoBackground,
  DEFAULT_NODE_SIZE,
  findBackground,
  sizeOf,
  touchesBackground,
} from './canvasNodes'
import { type NodeGraphCanvasProps, PARAMETER_DRAG_TYPE } from './canvasProps'

interface Canvas {
  ref: RefObject<Element | null>
  nodes: readonly CanvasNode[]
  setNodes: Dispatch<SetStateAction<CanvasNode[]>>
  ruleOf: (node: CanvasNode) => Rule | undefined
  markChanged: () => void
}

/** Adding and deleting labels. Those of a local view stay on its picture, which is the unit's screen. */
export function useNodeEditing(canvas: Canvas, props: NodeGraphCanvasProps) {
  const { ref, nodes, setNodes, ruleOf, markChanged } = canvas
  const { isEditMode = false, isLocalView, viewSource, onNodeAdded, onNodesDeleted } = props
  const { t } = useTranslation()
  const { screenToFlowPosition } = useReactFlow()
  const background = findBackground(nodes)

  // In these views a selected picture is left out of `chosen`, while labels selected along with it
  // can still be deleted.
  const keepsPicture = isLocalView || viewSource === ViewSource.SM_View
  const chosen = nodes.filter(
    ({ selected, data }) => selected && !(keepsPicture && data.isBackgroundImage),
  )
  const [askFirst] = useModal(UnitChangeConfirmModal, {
    question: t('t5280'),
    restartsUnit: false,
    onConfirm: deleteChosen,
  })

  // The ids are fixed first and then applied to the newest list. A chosen node without a rule is
  // deleted as well, but adds nothing to the rules passed on.
  function deleteChosen() {
    const ids = new Set(chosen.map(({ id }) => id))
    setNodes((nodes) => nodes.filter(({ id }) => !ids.has(id)))
    onNodesDeleted?.(chosen.flatMap((node) => ruleOf(node) ?? []))
  }

  useKeyPress('Delete', (event) => {
    if (!isEditMode || !ref.current || !isKeyForCanvas(event, ref.current)) return
    // This editor has no undo, and the picture may be nowhere else.
    if (findBackground(chosen)) askFirst()
    else if (chosen.length > 0) deleteChosen()
  })

  /** Nothing where the point cannot be dropped. */
  function placeFor({ clientX: x, clientY: y, dataTransfer }: DragEvent) {
    // While a drag is under way the browser reveals only the types of its data, not the content,
    // so this check must do for both dragging over and dropping.
    if (!dataTransfer.types.includes(PARAMETER_DRAG_TYPE)) return undefined
    const place = screenToFlowPosition({ x, y })
    if (!isLocalView) return place
    if (!background || !touchesBackground(place, DEFAULT_NODE_SIZE, background)) return undefined
    // On a picture of 800 by 480 at the origin, a drop at (790, 470) touches it and lands at (729,
    // 399), where the whole box fits.
    return clampIntoBackground(place, DEFAULT_NODE_SIZE, background)
  }

  function onDragOver(event: DragEvent) {
    // Without this the browser would refuse the drop.
    event.preventDefault()
    event.dataTransfer.dropEffect = placeFor(event) ? 'move' : 'none'
  }

  function onDrop(event: DragEvent) {
    event.preventDefault()
    const place = placeFor(event)
    const point = parseDraggedPoint(event.dataTransfer.getData(PARAMETER_DRAG_TYPE))
    // Everything is checked before `onNodeAdded`, which adds a rule to the collection; a later
    // exit would leave a rule without a node.
    if (!place || !point || !onNodeAdded) return
    const { id, rule } = onNodeAdded(point)
    const cell = { id, value: point.name, mxGeometry: place, isNewlyAdded: true }
    const node = buildGraphNode({ cell, rule, isEditMode, t })
    setNodes((nodes) => [...nodes, node])
    markChanged()
  }

  // Only the ids are taken from `moved`; the positions come from the newest list. Unlike a drop,
  // which assumes the default size, this uses each label's own size.
  function keepOnPicture(moved: readonly CanvasNode[]) {
    if (!isLocalView || !background) return
    const ids = new Set(moved.filter(({ data }) => !data.isBackgroundImage).map(({ id }) => id))
    const clamp = (node: CanvasNode) => clampIntoBackground(node.position, sizeOf(node), background)
    setNodes((nodes) =>
      nodes.map((node) => (ids.has(node.id) ? { ...node, position: clamp(node) } : node)),
    )
  }

  const onNodeDragStop = (_: unknown, __: unknown, dragged: CanvasNode[]) => keepOnPicture(dragged)

  // The arrow keys move the selection too.
  function onKeyUp({ key }: KeyboardEvent) {
    // On release, when the key has already moved the labels, so they may pass the edge until then.
    if (key.startsWith('Arrow')) keepOnPicture(nodes.filter(({ selected }) => selected))
  }

  // Outside edit mode there are no handlers, and the Delete listener above returns early.
  return isEditMode ? { onDragOver, onDrop, onNodeDragStop, onKeyUp } : {}
}

/**
 * An empty text becomes null and is turned down quietly; only malformed JSON gives a warning. Of
 * the entry itself, just `id` is checked.
 */
function parseDraggedPoint(text: string): DroppedPoint | undefined {
  try {
    const point = JSON.parse(text || 'null')
    return typeof point?.id === 'string' ? point : undefined
  } catch {
    console.warn('Invalid drag cell data')
    return undefined
  }
}
